#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/services/RoomAbove.h"
#include "core/visual/SpritesCacheController.h"

struct BoxItem;
namespace golf {
struct item_won;
}

// What this room needs done by rooms that stand above it; see core/services/RoomAbove.h.

/// The popup that keeps the player waiting.
class IWaitingPopup {
public:
    virtual ~IWaitingPopup() = default;
    virtual void Show(const std::string& message) = 0;
    virtual void Hide() = 0;  // also when it isn't showing
};

/// The content packs on this device.
class IContentPackCache {
public:
    virtual ~IContentPackCache() = default;
    /// False when something is left.
    virtual bool Clear() = 0;
};

/// Owned boxes.
class IBoxOwner {
public:
    virtual ~IBoxOwner() = default;
    virtual void ResetBoxes() = 0;
    virtual void AddBoxes(int id, int quantity) = 0;
    virtual bool ChestSpeedUpActive() const = 0;
    /// A gift that the session's state tells of: the player's products hold it already.
    virtual std::vector<std::shared_ptr<BoxItem>> ParseItemsWon(const std::vector<golf::item_won>& items) = 0;
};

/// The player's clubs.
class IClubOwner {
public:
    struct Club {
        int id = 0;
        int cardsId = 0;  // the product id of its cards; 0 when there is no such club at all
        int level = 0;
    };
    virtual ~IClubOwner() = default;
    virtual Club FindClub(int clubId) const = 0;
    virtual Club FindClubByCards(int cardsId) const = 0;
    virtual void UpdateClubQuantity(int clubId, int level, int cards) = 0;
    virtual void EquipClub(int clubId) = 0;
};

class IBallPowerOwner {
public:
    virtual ~IBallPowerOwner() = default;
    virtual void SetBallPowerQuantity(int id, int quantity) = 0;
};

/// The player's profile badges.
class IBadgeOwner {
public:
    virtual ~IBadgeOwner() = default;
    virtual void AddBadge(int id) = 0;
    virtual const std::vector<int>& GetUserBadges() const = 0;
};

/// Ball skins, trails and hole effects.
class IItemOwner {
public:
    virtual ~IItemOwner() = default;
    virtual void UpdateFoundOrderOfItem(int productId, int foundOrder) = 0;
    /// Equips it among the ball items and tells the server.
    virtual void EquipBallItem(int productId) = 0;
};

/// The balances at the top of the screen.
class IBalanceBar {
public:
    virtual ~IBalanceBar() = default;
    /// Counts the number down while it shows.
    virtual void RemoveSoftCurrency(uint64_t initialValue, uint64_t finalValue) = 0;
    virtual void RemoveHardCurrency(uint64_t initialValue, uint64_t finalValue) = 0;
};

/// The badge that counts what the player hasn't looked at yet.
class INewItemsBadge {
public:
    virtual ~INewItemsBadge() = default;
    virtual void UpdateUpgradeCount() = 0;
};

/// Pictures from the web, kept on the device.
class ISpriteCache {
public:
    static constexpr const char* PERMANENT_CATEGORY = "p";
    static constexpr const char* TEMPORARY_CATEGORY = "t";
    using Received = SpritesCacheController::Received;
    using Failed = SpritesCacheController::Failed;

    virtual ~ISpriteCache() = default;
    /// Null while the picture is on its way. One that is there already is answered at once, through `onReceived` too.
    virtual Sprite* GetSpriteFromCache(const std::string& url, const char* category, int textureSize, Received onReceived,
                                       Failed onFailed) = 0;
};
