#include "content/downloads/ExternalSpriteDownloadManager.h"

#include "config/ConfigurationManager.h"
#include "config/player/PlayerData.h"
#include "content/PackPictures.h"
#include "net/GameStatus.h"

namespace {

/// The practice hole of a new player comes before everything else.
bool IsPastFirstTutorial() {
    const GameStatus* game = GameStatus::Instance();
    const PlayerData* player = PlayerData::Instance();
    if (!game || !game->SessionStateArrived || !player) return false;
    return !game->IsInFirstTutorial() || game->CurrentGameState() == GameStateTypes::PlayingTutorial ||
           player->ActivityDetails->Level() > 1;
}

}  // namespace

void ExternalSpriteDownloadManager::OnStart() {
    ConfigurationManager* configuration = ConfigurationManager::Instance();
    if (!configuration) return;
    configuration->ConfigurationFileProcessed.Once(this, &ExternalSpriteDownloadManager::OnConfigurationFileProcessed);
    OnConfigurationFileProcessed();  // the first one was there before this scene
}

void ExternalSpriteDownloadManager::OnDestroy() {
    ZOAssetBundlesManager::OnDestroy();
    loaded->clear();
}

void ExternalSpriteDownloadManager::OnConfigurationFileProcessed() {
    DeclareNew(NamedPacks());
    if (AreWantedAtOnce() && !declaredBundles.empty()) Component::Start(WaitFirstTutorialAndLoadBundles());
}

void ExternalSpriteDownloadManager::DeclareNew(const Names& bundles) {
    for (const std::string& bundle : bundles)
        if (!bundle.empty() && declaredBundles.insert(bundle).second) DeclareBundle(bundle);
}

Routine ExternalSpriteDownloadManager::WaitFirstTutorialAndLoadBundles() {
    while (!IsPastFirstTutorial()) co_await NextFrame();
    SetAllBundlesAsDownloadable(true);
    RequestLoadBundles({declaredBundles.begin(), declaredBundles.end()}, this);
}

void ExternalSpriteDownloadManager::OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) {
    const auto [assets, isNew] = loaded->try_emplace(bundle, Category() + "/" + bundle, pack);
    if (!isNew) return;
    OnRequestedBundleLoadedSuccessfully(bundle, assets->second);
    PackPictures::Loaded.Raise(bundle);
}
