#pragma once

#include <memory>
#include <string>
#include <tuple>
#include <type_traits>
#include <vector>

#include "engine/objects/Ref.h"

namespace Corvalen::ZOAssetBundles {

class Pack;

/// Whoever wants a pack in memory: a component, or another Tracked, which withdraws by itself when it is destroyed.
/// May be called inside its own request, when the pack is there already.
class IBundleRequestor {
public:
    virtual ~IBundleRequestor() = default;
    virtual void OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) = 0;
    /// For good, until somebody asks again.
    virtual void OnRequestedBundleLoadingFailed(const std::string& bundle) = 0;
};

// Listeners hear of every pack of a category (ZOAssetBundlesWorker::AddListener). An object implements those that it needs.

class IBundleCacheStateListener {
public:
    virtual ~IBundleCacheStateListener() = default;
    virtual void OnBundleDownloaded(const std::string& bundle) = 0;
    virtual void OnBundleDownloadFailed(const std::string& bundle) = 0;  // for good
    virtual void OnBundleCleared(const std::string& bundle) = 0;
    virtual void OnBundleClearFailed(const std::string& bundle) = 0;
};

class ILoadBundleErrorListener {
public:
    virtual ~ILoadBundleErrorListener() = default;
    virtual void OnBundleLoadingError(const std::string& bundle) = 0;  // for good
};

class ILoadManagedContentBundleListener {
public:
    virtual ~ILoadManagedContentBundleListener() = default;
    virtual void OnManagedContentBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) = 0;
};

class ILoadSceneBundleListener {
public:
    virtual ~ILoadSceneBundleListener() = default;
    virtual void OnSceneBundleLoaded(const std::string& bundle, const std::vector<std::string>& sceneNames) = 0;
};

class ILoadUnmanagedBundleListener {
public:
    virtual ~ILoadUnmanagedBundleListener() = default;
    virtual void OnUnmanagedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) = 0;
};

class IUnloadBundleListener {
public:
    virtual ~IUnloadBundleListener() = default;
    /// Nobody wants it any more; it is about to leave memory.
    virtual void OnBundleUnloaded(const std::string& bundle) = 0;
};

/// One list for each kind of listener; an object stands in each of them at most once.
template <typename... Interfaces>
class ListenerLists {
public:
    template <typename T>
    void Add(T* object) {
        static_assert((std::is_base_of_v<Interfaces, T> || ...), "this object listens to nothing");
        Remove(object);
        (AddTo<Interfaces>(object), ...);
    }
    template <typename T>
    void Remove(T* object) {
        (RemoveFrom<Interfaces>(object), ...);
    }
    template <typename Interface, typename... Parameters, typename... Arguments>
    void Tell(void (Interface::*what)(Parameters...), const Arguments&... arguments) const {
        const std::vector<Ref<Interface>> now = std::get<std::vector<Ref<Interface>>>(lists);  // they may come and go meanwhile
        for (const Ref<Interface>& listener : now)
            if (listener) ((*listener).*what)(arguments...);
    }

private:
    template <typename Interface, typename T>
    void AddTo(T* object) {
        if constexpr (std::is_base_of_v<Interface, T>) std::get<std::vector<Ref<Interface>>>(lists).emplace_back(object);
    }
    template <typename Interface, typename T>
    void RemoveFrom(T* object) {
        if constexpr (std::is_base_of_v<Interface, T>)
            std::erase_if(std::get<std::vector<Ref<Interface>>>(lists), [object](const auto& one) { return !one || one == object; });
    }

    std::tuple<std::vector<Ref<Interfaces>>...> lists;
};

using BundleListeners = ListenerLists<IBundleCacheStateListener, ILoadBundleErrorListener, ILoadManagedContentBundleListener,
                                      ILoadSceneBundleListener, ILoadUnmanagedBundleListener, IUnloadBundleListener>;

}  // namespace Corvalen::ZOAssetBundles
