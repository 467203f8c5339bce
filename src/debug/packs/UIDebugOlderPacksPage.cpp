#include "debug/packs/UIDebugOlderPacksPage.h"

#include "config/ConfigurationManager.h"
#include "content/downloads/ZOAssetBundlesManager.h"
#include "content/older/AssetBundleDownloadsManager.h"
#include "core/platform/DeviceUtils.h"
#include "engine/data/Text.h"

using AssetBundles::AssetBundleManager;

REGISTER(UIDebugOlderPacksPage, UIDebugPage) {}

static std::string FolderOf(const ZOAssetBundlesManager& category) {
    return AssetBundleUtility::GetBundleManagerSuffix(category.identifierName);
}

void UIDebugOlderPacksPage::Write() {
    Names categories;
    for (const Ref<ZOAssetBundlesManager>& one : ZOAssetBundlesControl::GetAllManagers())
        if (!one->GetDeclaredBundles().empty()) categories.push_back(one->identifierName);
    if (categories.empty()) return Line("No category has begun yet.");
    if (chosen.empty()) chosen = categories.front();
    Choice("Category", categories, chosen, [this](const std::string& name) { chosen = name; });
    const ZOAssetBundlesManager& category = *ZOAssetBundlesControl::GetManager(chosen);
    WriteOlder(category);
    WriteManager(category);
}

void UIDebugOlderPacksPage::InvokeHideEnd() {
    UIDebugPage::InvokeHideEnd();
    if (manager) manager->Object().Destroy();
}

void UIDebugOlderPacksPage::WriteOlder(const ZOAssetBundlesManager& category) {
    AssetBundleManager& loader = *AssetBundleManager::GetOrCreate(true);
    loader.BaseDownloadingURL = ConfigurationManager::Instance()->GetAssetBundlePath();
    const std::string folder = FolderOf(category);
    Heading("Older loader");
    Line(
        [&loader, folder, this] {
            if (loader.IsInitialized(folder))
                return Format("{} bytes fetched, {} on the disk", loader.BytesDownloaded(), loader.CacheSpaceOccupied());
            return manifest ? manifest->done ? manifest->error : std::string("on its way") : std::string("It knows no packs yet.");
        },
        {{"Look", [&loader, folder, this] { manifest = loader.Initialize(folder); }}});
    for (const std::string& name : category.GetDeclaredBundles())
        Line(
            [&loader, folder, name] {
                std::string error;
                const bool isOpen = loader.GetLoadedAssetBundle(folder, name, &error) != nullptr;
                return name + (isOpen ? ": open" : loader.IsAssetBundleDownloading(folder, name) ? ": on its way" : ": " + error);
            },
            {{{"Open", "Open " + name}, [&loader, folder, name] { loader.LoadAssetBundle(folder, name); }},
             {{"Close", "Close " + name}, [&loader, folder, name] { loader.UnloadAssetBundle(folder, name); }}});
}

void UIDebugOlderPacksPage::WriteManager(const ZOAssetBundlesManager& category) {
    Heading("Its manager");
    const Names packs = category.GetDeclaredBundles();
    Buttons({{"Fetch all", [this, folder = FolderOf(category), packs] {
                  if (manager) manager->Object().DestroyNow();
                  manager = &SceneObject::Create("Older packs").Add<AssetBundleDownloadsManager>();
                  manager->manifestName = folder;
                  manager->SynchDownloadedBundlesIdsWithServer = false;
                  manager->DeclareBundles(packs, false);
                  AssetBundleDownloadsManager::ResumeAssetBundles();
              }}});
    Line([this, packs] {
        if (!manager) return std::string("It rests.");
        std::string text = ::Name(manager->GetState());
        for (const std::string& pack : packs) text += "\n" + pack + ": " + ::Name(manager->GetRequestCurrentState(pack));
        return text;
    });
}
