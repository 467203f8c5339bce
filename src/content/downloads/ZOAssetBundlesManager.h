#pragma once

#include <string>
#include <vector>

#include "content/packs/ZOAssetBundlesWorker.h"
#include "engine/objects/Component.h"

/// One category of content packs. Lives in the main scene for the whole run.
class ZOAssetBundlesManager : public Component, public Corvalen::ZOAssetBundles::ZOAssetBundlesWorker {
public:
    using Pack = Corvalen::ZOAssetBundles::Pack;
    using PriorityLayer = Corvalen::ZOAssetBundles::PriorityLayer;
    using IBundleRequestor = Corvalen::ZOAssetBundles::IBundleRequestor;
    using SetupWebOperationCriteria = Corvalen::ZOAssetBundles::SetupWebOperationCriteria;

    std::string identifierName;  // names its folder on the server
    std::string categoryPath;    // of a category that begins as soon as it wakes; empty for those that are set up by their managers

    /// Begins with the category's folder on the server. Does nothing for an empty path, or the second time.
    void Setup(const std::string& path, const SetupWebOperationCriteria& criteria = {});

    /// Ends when the pack is in memory, where `requestor` keeps it, or is given up. At once for a name that nobody declared.
    Routine RequestAndWaitForLoadBundle(std::string name, IBundleRequestor* requestor, bool canTriggerDownloadIfNeeded);
    Routine RequestAndWaitForLoadBundles(Names names, IBundleRequestor* requestor, bool canTriggerDownloadIfNeeded);

    // Who overrides these calls them.
    void OnWake() override;
    void OnFrame() override;
    void OnDestroy() override;

protected:
    /// Sets it up where the configuration says that the game's packs are.
    void Begin();

private:
    void ApplicationOnLowMemory() { FreeMemoryImmediate(); }
};

/// All categories at once.
class ZOAssetBundlesControl {
public:
    using Managers = std::vector<Ref<ZOAssetBundlesManager>>;

    /// In the order in which they woke.
    static const Managers& GetAllManagers();
    static ZOAssetBundlesManager* GetManager(const std::string& identifierName);
    static Managers GetManagerByCategory(const std::string& category);

    /// Also those that wake later. What is under way waits, too.
    static void PauseAllAssetBundleManagers(bool pause);

    /// Asks the server anew what there is; `cleanInUseBundles` lets go what is in memory and has changed. The last flag: only when some
    /// category works with what an earlier run has left.
    static void SynchRemoteAssetBundles(bool cleanInUseBundles, bool onlyIfLocalBundlesAreLoadedForOfflineMode);
    static void SynchRemoteAssetBundlesForCategory(const std::string& category, bool cleanInUseBundles);

    /// Whether a category without a server works with what an earlier run has left.
    static void EnableOfflineMode();
    static void DisableOfflineMode();

    /// False, and a warning, once packs may be in use.
    static bool ClearCache();

private:
    friend class ZOAssetBundlesManager;
    static void RegisterManager(ZOAssetBundlesManager& manager);
    static void UnregisterManager(ZOAssetBundlesManager& manager);
};
