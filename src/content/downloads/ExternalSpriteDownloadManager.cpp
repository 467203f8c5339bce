#include "content/downloads/ExternalSpriteDownloadManager.h"

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "content/PackPictures.h"
#include "content/packs/Pack.h"
#include "engine/objects/TypeInfo.h"
#include "engine/picture/Texture.h"
#include "net/GameStatus.h"

REGISTER(TierFreeTicketsDownloadManager, ZOAssetBundlesManager) {}
REGISTER(TierImagesDownloadManager, ZOAssetBundlesManager) {}

namespace {

constexpr const char* ticketsPack = "tier_free_tickets";
constexpr const char* pictureEnding = ".png";
constexpr float pixelsPerUnit = 2;  // as in the game's own atlas

}  // namespace

void ExternalSpriteDownloadManager::OnStart() {
    ConfigurationManager* configuration = ConfigurationManager::Instance();
    if (!configuration) return;
    configuration->ConfigurationFileProcessed.Once(this, &ExternalSpriteDownloadManager::OnConfigurationFileProcessed);
    OnConfigurationFileProcessed();  // the first one was there before this scene
}

void ExternalSpriteDownloadManager::OnDestroy() {
    ZOAssetBundlesManager::OnDestroy();
    for (const auto& [bundle, sprites] : pictures)
        for (const auto& [name, sprite] : sprites)
            if (sprite) Assets::Unload(*sprite);
}

void ExternalSpriteDownloadManager::OnConfigurationFileProcessed() {
    bool isAnyNew = false;
    for (const std::string& bundle : NamedPacks()) isAnyNew |= declaredBundles.insert(bundle).second;
    if (isAnyNew) Component::Start(WaitForMenusAndLoadBundles());
}

Routine ExternalSpriteDownloadManager::WaitForMenusAndLoadBundles() {
    const auto isInMenus = [] {
        const GameStatus* game = GameStatus::Instance();
        return game && game->SessionStateArrived && game->CurrentGameState() == GameStateTypes::Menu;
    };
    while (!isInMenus()) co_await NextFrame();
    Begin();
    for (const std::string& bundle : declaredBundles) {
        DeclareBundle(bundle);
        SetBundleAsDownloadable(bundle, true);
        RequestLoadBundle(bundle, this);
    }
}

void ExternalSpriteDownloadManager::OnRequestedBundleLoaded(const std::string& bundle, const std::shared_ptr<const Pack>& pack) {
    const auto [place, isNew] = pictures.try_emplace(bundle);
    if (!isNew) return;
    for (const Pack::Entry& entry : pack->Entries()) {
        std::shared_ptr<Texture> texture = entry.name.ends_with(pictureEnding) ? Texture::FromBytes(entry.bytes) : nullptr;
        if (!texture) continue;
        const std::string name = entry.name.substr(0, entry.name.size() - std::string_view(pictureEnding).size());
        Sprite& sprite = Sprite::From(std::move(texture), bundle + "/" + name);
        sprite.size = sprite.size / pixelsPerUnit;
        place->second.emplace(name, Ref<Sprite>(&sprite));
    }
    PackPictures::Loaded.Raise(bundle);
}

Sprite* ExternalSpriteDownloadManager::Find(const std::string& bundle, const std::string& picture) const {
    const auto pack = pictures.find(bundle);
    if (pack == pictures.end()) return nullptr;
    const auto found = pack->second.find(picture);
    return found == pack->second.end() ? nullptr : found->second.Get();
}

ZOAssetBundlesManager::Names TierFreeTicketsDownloadManager::NamedPacks() const {
    return {ticketsPack};
}
Sprite* TierFreeTicketsDownloadManager::GetSprite(int ticketId) const {
    return Find(ticketsPack, std::to_string(ticketId));
}

ZOAssetBundlesManager::Names TierImagesDownloadManager::NamedPacks() const {
    Names names;
    for (const TierConfig& tier : ConfigurationHandlers::Current().TiersConfigs->TiersConfigByID)
        if (!tier.PackageName.empty()) names.push_back(tier.PackageName);
    return names;
}
