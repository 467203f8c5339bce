#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/services/RoomAbove.h"
#include "engine/math/Vector.h"
#include "engine/objects/Event.h"

class Sprite;

// What the menus and features ask of the features above them; see core/services/RoomAbove.h. While nobody has registered one, they do
// without that feature. Three stand beside this file, with what belongs to them: Purchases.h, VideoLadder.h, Notices.h.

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
    /// The results of a match are there. True when the room's page shows them, and not the reward page.
    virtual bool ShowResults() { return false; }
    virtual void ForgetResults() {}
};

/// What the player lets friends see and hear. Each change goes to the server.
class IPresence {
public:
    virtual ~IPresence() = default;
    virtual bool ShouldReceiveFriendsStatus() const = 0;
    virtual bool ShouldSendMyStatus() const = 0;
    virtual void SetReceiveFriendsStatus(bool on) = 0;
    virtual void SetSendMyStatus(bool on) = 0;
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

    /// The player can't pay the next match. True when an offer is on the screen now; otherwise the shop helps.
    virtual bool OfferCoins() { return false; }
    /// The box of the prize promotion is being opened. Its contents come like those of any box.
    virtual void ClaimFinalPrize() {}

    /// An offer stands in the shop's section "Promo".
    virtual bool HasShopOffer() const { return false; }
    /// The prize promotion that runs, which has the section "Pom"; empty for none.
    virtual std::string PrizePromotion() const { return {}; }

    /// All campaigns are there, or can't be had. Daily deals wait for it, and step back for offers with a bubble.
    virtual bool AreLoaded() const { return true; }
    virtual std::vector<std::string> ActiveWithBubble() const { return {}; }
    Event<const std::string&> OfferWithBubbleBegan, OfferEnded;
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
    /// Of a match. False when they don't count any more; nobody shows them then.
    virtual bool TakePoints(int points) = 0;
    /// They fly in from this place. Seconds that it takes.
    virtual float ShowPoints(const Vector3& from, int points) = 0;
    /// The offer of the pass, dressed for how far the player is.
    virtual void OfferPass() = 0;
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

/// Ads, as far as others must know of them.
class IAds {
public:
    virtual ~IAds() = default;
    virtual bool HasRewardedVideos() const = 0;
    virtual bool HasInterstitials() const = 0;
    /// One came after the last match.
    virtual bool HasShownAfterMatch() const = 0;
};

/// The frame around a player's picture that his collections bring. A component in layouts: GetInChildren<ICollectionFrame>().
class ICollectionFrame {
public:
    virtual ~ICollectionFrame() = default;
    virtual void SetupWithMultiplier(float multiplier, int level) = 0;
    virtual void SetupForPlayer() = 0;
    virtual void SetupDefault() = 0;
};
