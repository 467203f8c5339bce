#pragma once

#include <functional>
#include <string>

#include "config/RoomsAbove.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Enumeration.h"
#include "engine/objects/Ref.h"

/// The picture of a player. Whatever goes wrong, there is one in the end: the player's, the usual one from the web, or the built-in one.
class UserAvatar final : public Tracked {
public:
    enum class SizeTier { Default, Small, Normal, Large };
    struct Address {
        std::string url;
        int textureSize;
    };

    /// Asks for the picture; `onSpriteReady` runs once there is one, perhaps at once.
    void Load(const std::string& userId, bool isGuest, std::function<void()> onSpriteReady);

    /// Null before `onSpriteReady`.
    Sprite* AvatarSprite() const { return sprite.Get(); }

    static Sprite* DefaultSprite() { return defaultSprite.Get(); }
    static void SetDefaultAvatarSprite(Ref<Sprite> builtIn) { defaultSprite = builtIn; }

    static Address GetAvatarUrl(const std::string& userId, SizeTier sizeTier = SizeTier::Default);
    static Address GetDefaultAvatarUrl();
    static int GetTextureSize(SizeTier sizeTier);

    struct Request {
        Sprite* sprite;         // the built-in one while the picture is on its way
        std::string avatarUrl;  // empty for the player's own picture: see PlayerData::PlayerAvatarReceived
    };
    /// For a row that shows any player.
    static Request GetOrRequestUserAvatar(const std::string& userId, ISpriteCache::Received onReceived, ISpriteCache::Failed onFailed,
                                          SizeTier spriteSize);
    /// The same for a picture that may be anywhere.
    static Request RequestFrom(const Address& address, const char* category, ISpriteCache::Received onReceived,
                               ISpriteCache::Failed onFailed);

private:
    void Ask(const Address& address);
    void OnSpriteReceived(Sprite* received);
    void OnSpriteReceivedFailed(const std::string& url);

    static inline Ref<Sprite> defaultSprite;

    Ref<Sprite> sprite;
    std::function<void()> onSpriteReadyAction;
};
VALUE_NAMES(UserAvatar::SizeTier, Default, Small, Normal, Large)
