#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"

class Sprite;

// What the menus ask of the features, which stand above them; see core/services/RoomAbove.h.
// While nobody has registered one, the menus do without that feature.

/// A popup with a sum of coins or gems to collect.
class IPrizePopup {
public:
    struct Prize {
        std::string titleKey;
        int amount = 0;
        bool isHardCurrency = false;  // how the popup looks; the product says what is paid
        int productId = 0;
        std::function<void()> collected = {};
    };
    virtual ~IPrizePopup() = default;
    /// Collecting it adds the amount to the balance on this device.
    virtual void Show(const Prize& prize) = 0;
};

class IGifts {
public:
    virtual ~IGifts() = default;
    /// Gifts to collect, and requests that the player can fulfil.
    virtual int CountWaiting() const = 0;

    Event<> OnUiRefreshRequested;
};

class ILuckyShot {
public:
    virtual ~ILuckyShot() = default;
    /// Asks the server what the player may play now.
    virtual void RequestUpdate() = 0;
    virtual void StartGameLuckyShot() = 0;

    Event<> OnUpdateResponse;
};

class INewsfeed {
public:
    virtual ~INewsfeed() = default;
    virtual void ShowBoard() = 0;
    /// False when it isn't showing.
    virtual bool DismissBoard() = 0;
};

class IShop {
public:
    virtual ~IShop() = default;
    /// Where the shop begins the next time it opens (empty: as usual), and whether a button of the home page opens it.
    virtual void SetStart(const std::string& section, bool isFromMainButton) = 0;
    /// Moves there while it is open.
    virtual void AnimateToSection(const std::string& section) = 0;
    /// The popup form of the shop brings its own footer where there is none.
    virtual void ToggleAddedFooter(bool on) = 0;
    /// It is busy with something that a tap must not disturb.
    virtual bool HasTimedCallPending() const = 0;
};

class IFriendRooms {
public:
    virtual ~IFriendRooms() = default;
    /// The player invited friends to a match that hasn't begun: nobody leaves now.
    virtual bool IsHostAndWaitingForMatch() const = 0;
    /// The player is in a room with friends; the match that they began together runs.
    virtual bool HasRoom() const { return false; }
    virtual bool IsMatchPlaying() const { return false; }
};

/// What the player lets the game know of the social network.
class IFacebook {
public:
    virtual ~IFacebook() = default;
    virtual bool CheckPermission(const std::string& name) const = 0;
    /// Asks the player for it.
    virtual void RequestPermission(const std::string& name) = 0;
};

/// The player's clubs. After a change they call UIFooter::UpdateUpgradeCount.
class IClubUpgrades {
public:
    virtual ~IClubUpgrades() = default;
    virtual int GetPossibleClubsUpgradeCount() const = 0;
};

/// Offers. After a change of the badge they call UIFooter::OnRefreshBadgeState.
class IPromotions {
public:
    struct ShopBadge {
        enum State { Inactive, FullBadge, MiniBadge, NoBadge };
        State state = Inactive;
        int activePromotions = 0;
        bool hasEnteredShop = false;  // the player has seen the offers
        std::string shopSection;      // that the full badge leads to: "Pom", "Promo" or none
    };
    virtual ~IPromotions() = default;
    virtual ShopBadge GetShopBadge() const = 0;
    virtual bool IsOfferActive(const std::string& offer) const = 0;
    /// An offer waits for the place over the home page.
    virtual bool WantsStartPagePopup() const = 0;
    /// What the lobby's button shows: the name of a layout. Empty for nothing.
    virtual std::string LobbyButton() const = 0;
};

/// Rewards for coming back.
class IFreeCoins {
public:
    virtual ~IFreeCoins() = default;
    virtual bool IsFreeChestBonusReady() const = 0;
    virtual bool IsFreeCoinsBonusReady() const = 0;
    /// Seconds; -1 when it isn't known.
    virtual float TimeToNextFreeCoinsBonus() const = 0;

    Event<> OnRewardReady;
};

/// Rewards for watching one video after the other.
class IVideoRewards {
public:
    struct Next {
        bool isLeft = false;  // the player hasn't had them all
        int cooldown = 0;     // seconds
    };
    virtual ~IVideoRewards() = default;
    /// Nothing while there are no videos to watch.
    virtual std::optional<Next> NextReward() const = 0;
};

class IBoxes {
public:
    enum class Slot { Empty, Filled, Unlocking };

    virtual ~IBoxes() = default;
    /// Owned boxes of the common, premium and VIP kinds.
    virtual int GetBoxAmount() const = 0;
    /// The timed boxes, slot by slot; empty while they aren't known.
    virtual std::vector<Slot> TimedBoxesSlots() const = 0;
    /// The picture of a kind of box, such as "free"; null when there is none.
    virtual Sprite* IconOf(const std::string& kind) const = 0;

    Event<> OnTimedBoxStateChanged;
};

/// What stands in a slot of the boxes bar.
class IBoxItem {
public:
    virtual ~IBoxItem() = default;
    /// Shows the box of a slot.
    virtual void Setup(int slot, bool updatingForLanguage) = 0;
    virtual void StopAnimation() = 0;
    virtual void UpdateTextOnOpening() = 0;
};

/// The season and its pass.
class ISeason {
public:
    virtual ~ISeason() = default;
    virtual bool IsActive() const = 0;
    virtual bool IsPremiumUser() const = 0;
    virtual int Rank() const = 0;
};

/// Videos that players watch for something.
class IRewardedVideos {
public:
    virtual ~IRewardedVideos() = default;
    /// "bagcommoncard", "timedBagReduceTime"
    virtual bool IsReady(const std::string& placement) const = 0;
    /// The server's answer follows after the end; false when it was broken off.
    virtual void Request(const std::string& placement, std::function<void(bool watched)> ended) = 0;
};

/// The frame around a player's picture that his collections bring. A component in layouts: GetInChildren<ICollectionFrame>().
class ICollectionFrame {
public:
    virtual ~ICollectionFrame() = default;
    virtual void SetupWithMultiplier(float multiplier, int level) = 0;
};
