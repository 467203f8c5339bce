#pragma once

#include <memory>

#include "engine/data/Log.h"
#include "engine/objects/Asset.h"
#include "engine/objects/World.h"

namespace Corvalen::Core {

/// An implementation that wants to know when it becomes or stops being the current one.
class IServiceImplementation {
public:
    virtual ~IServiceImplementation() = default;
    virtual void SetSelfAsImplementation() = 0;
    virtual void OnSetAsImplementation(Tracked* /*previousImplementation*/) {}
    virtual void OnRemovedAsImplementation() {}
};

/// The current implementation of one service of the running game. Main thread only.
template <typename ServiceT>
class ServiceImplementationHolder {
public:
    static ServiceT* Implementation() { return Current().Get(); }

    /// Null, and the one that is current already, change nothing.
    static void SetImplementation(ServiceT* value) {
        Ref<ServiceT> previous = Current();
        if (!value || previous == value) return;
        Current() = Ref<ServiceT>(value);
        if (auto* old = dynamic_cast<IServiceImplementation*>(previous.Get())) old->OnRemovedAsImplementation();
        if (auto* added = dynamic_cast<IServiceImplementation*>(value))
            added->OnSetAsImplementation(dynamic_cast<Tracked*>(previous.Get()));
    }

private:
    struct Slot final : System {
        Ref<ServiceT> implementation;
    };
    static Ref<ServiceT>& Current() { return World::Current().Get<Slot>().implementation; }
};

/// Hands out the implementation of a service that was registered last, or a default one that is made on first use.
/// Implementations are designer assets, so that they can be registered by data.
template <typename ServiceT, typename DefaultImplT>
class ServiceProvider {
public:
    static ServiceT& Implementation() {
        Initialize();
        return *Holder::Implementation();
    }
    /// Null brings the default back.
    static void SetImplementation(ServiceT* value) {
        Initialize();
        Holder::SetImplementation(value ? value : DefaultImplementation());
    }
    /// Null when another implementation was there before the provider was first used.
    static DefaultImplT* DefaultImplementation() {
        Initialize();
        return World::Current().Get<Slot>().defaultImplementation.get();
    }

private:
    using Holder = ServiceImplementationHolder<ServiceT>;
    struct Slot final : System {
        bool isInitialized = false;
        std::unique_ptr<DefaultImplT> defaultImplementation;
    };

    static void Initialize() {
        Slot& slot = World::Current().Get<Slot>();
        if (slot.isInitialized) return;
        slot.isInitialized = true;
        if (Holder::Implementation()) {
            Log::Warning("ServiceProvider - Duplicate initialization of the service {}!", TypeOf<ServiceT>().name);
            return;
        }
        slot.defaultImplementation = std::make_unique<DefaultImplT>();
        Holder::SetImplementation(slot.defaultImplementation.get());
    }
};

}  // namespace Corvalen::Core
