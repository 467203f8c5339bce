#include "config/player/UserAvatar.h"

#include "config/build/BuildConfigurationHandling.h"
#include "config/build/ServerData.h"
#include "config/player/CoreUserDetails.h"
#include "config/player/PlayerData.h"
#include "engine/web/UrlText.h"

namespace {

/// These servers of single developers have no certificate.
bool HasPlainWebServer(const ServerData& server) {
    switch (server.Category) {
        case ServerCategory::Custom: return server.LocalPort > 0;
        case ServerCategory::Tarnwick:
        case ServerCategory::Ollaver:
        case ServerCategory::Fennimar:
        case ServerCategory::Drossel:
        case ServerCategory::Kelvaro:
        case ServerCategory::Mubrey: return true;
        default: return false;
    }
}

}  // namespace

void UserAvatar::Load(const std::string& userId, bool isGuest, std::function<void()> onSpriteReady) {
    onSpriteReadyAction = std::move(onSpriteReady);
    Ask(isGuest ? GetDefaultAvatarUrl() : GetAvatarUrl(userId));
}

void UserAvatar::Ask(const Address& address) {
    ISpriteCache* cache = RoomAbove<ISpriteCache>();
    if (!cache) return OnSpriteReceived(DefaultSprite());
    // The session may be over, and this object gone, before the picture comes.
    cache->GetSpriteFromCache(
        address.url, ISpriteCache::PERMANENT_CATEGORY, address.textureSize,
        [self = Ref<UserAvatar>(this)](Sprite* received, const std::string&) {
            if (self) self->OnSpriteReceived(received);
        },
        [self = Ref<UserAvatar>(this)](const std::string& url) {
            if (self) self->OnSpriteReceivedFailed(url);
        });
}

void UserAvatar::OnSpriteReceived(Sprite* received) {
    sprite = received;
    if (onSpriteReadyAction) onSpriteReadyAction();
}

void UserAvatar::OnSpriteReceivedFailed(const std::string& url) {
    const Address usual = GetDefaultAvatarUrl();
    if (url == usual.url)
        OnSpriteReceived(DefaultSprite());
    else
        Ask(usual);
}

UserAvatar::Address UserAvatar::GetAvatarUrl(const std::string& userId, SizeTier sizeTier) {
    const ServerData& server = ServerData::Current();
    const bool plain = HasPlainWebServer(server);
    const int size = GetTextureSize(sizeTier);
    return {(plain ? "http://" : "https://") + server.Url + ":" + std::to_string(plain ? server.LocalPort : 443) + "/v1/user/avatar/" +
                UrlEscaped(userId) + "/size/" + std::to_string(size),
            size};
}

UserAvatar::Address UserAvatar::GetDefaultAvatarUrl() {
    const auto& base = BuildConfigurationHandling::ConfigurationData;
    return {(base ? base->GetCurrentValue() : "") + "/gfx/Match_Screen_Default_Image.png", GetTextureSize(SizeTier::Default)};
}

int UserAvatar::GetTextureSize(SizeTier sizeTier) {
    switch (sizeTier) {
        case SizeTier::Normal: return 320;
        case SizeTier::Large: return 480;
        default: return 128;
    }
}

UserAvatar::Request UserAvatar::GetOrRequestUserAvatar(const std::string& userId, ISpriteCache::Received onReceived,
                                                       ISpriteCache::Failed onFailed, SizeTier spriteSize) {
    const PlayerData* player = PlayerData::Instance();
    if (player && !userId.empty() && userId == player->Id()) return {player->AvatarSprite(), ""};

    const bool isGuest = userId.empty() || CoreUserDetails::IsGuest(userId);
    const Address address = isGuest ? GetDefaultAvatarUrl() : GetAvatarUrl(userId, spriteSize);
    return RequestFrom(address, isGuest ? ISpriteCache::PERMANENT_CATEGORY : ISpriteCache::TEMPORARY_CATEGORY, std::move(onReceived),
                       std::move(onFailed));
}

UserAvatar::Request UserAvatar::RequestFrom(const Address& address, const char* category, ISpriteCache::Received onReceived,
                                            ISpriteCache::Failed onFailed) {
    ISpriteCache* cache = RoomAbove<ISpriteCache>();
    Sprite* found =
        cache ? cache->GetSpriteFromCache(address.url, category, address.textureSize, std::move(onReceived), std::move(onFailed)) : nullptr;
    return {found ? found : DefaultSprite(), address.url};
}
