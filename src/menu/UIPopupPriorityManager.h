#pragma once

#include <array>
#include <memory>
#include <optional>

#include "core/scene/Manager.h"
#include "ui/popups/InputBlock.h"

namespace golf {
struct configuration_changed;
struct session_state;
}  // namespace golf
struct BoxItem;

/// What may open by itself over the home page, the most important first.
enum class AutomaticPopup {
    NewConfiguration,  // opens nothing
    LateGoods,         // bought earlier
    SeasonPrizes,      // of the last season, which nobody collected
    UpgradeInvite,
    UpgradePrize,
    LeaderboardPrize,
    WhatsNew,
    UrgentNews,
    FacebookInvitePrize,
    RateIt,
    FacebookInviteLogin,
    FirstPiggyBank,
    PiggyBank,
    CollectionPrizes,
};

/// A board or question of the platform's own, which covers the game.
class INativePopup {
public:
    virtual ~INativePopup() = default;
    virtual bool IsShowingNativePopup() const = 0;
};

/// Opens popups by itself while the player is on the home page and nothing else is: gifts, awards, news, questions. One at a time; what has
/// to wait is asked again in every frame. A feature brings its own:
///
///     UIPopupPriorityManager::GetOrCreate(true)->TurnOf(AutomaticPopup::WhatsNew).Once(this, &WhatsNewManager::ShowIfThereIsAny);
class UIPopupPriorityManager final : public Manager<UIPopupPriorityManager> {
public:
    /// Raised while the home page is clear. Who has a reason opens the popup; the others then wait until it has gone.
    Event<>& TurnOf(AutomaticPopup popup) { return turns.at(static_cast<size_t>(popup)); }
    /// The player is on the home page, but busy with something else: raised in each such frame.
    Event<> HomePageCovered;
    /// What follows the prize for signing in with the social network.
    Event<> FacebookLoginPrizeCollected;
    /// While it shows, the game takes no touches.
    void Watch(INativePopup& popup) { nativePopups.emplace_back(&popup); }

    void OnSessionStateReceived(const golf::session_state& data);
    void OnConfigurationChangedReceived(const golf::configuration_changed& data);
    /// There is a gift. It waits for the home page, also over the start of another session.
    void OnDailyBonusReceived();
    /// A won match is a good moment to ask for it.
    void ShowFacebookInviteLogin() { showFacebookInviteLogin = true; }

    /// Nothing else is there, and a popup may open by itself.
    bool IsHomePageClear() const;

    bool ConfigurationNeedUpdate() const;
    /// Coins or gems for having installed a new version; -1 for nothing.
    int UpgradeGamePrize() const { return session ? session->upgradePrize : -1; }
    bool IsUpgradeGamePrizeHardCurrency() const { return session && session->isUpgradePrizeHard; }
    /// There is a newer version to install.
    bool UpgradeGameInvite() const { return session && session->isClientUpdateAvailable; }

    void OnWake() override;
    void OnFrame() override;

private:
    struct Session {  // what the last session start told
        std::string player;
        int upgradePrize = -1;
        bool isUpgradePrizeHard = false, isClientUpdateAvailable = false;
        int dailyBonus = 0;
        bool isDailyBonusHard = false;
    };

    static bool IsHomePageActive();
    void RefreshNativePopups();

    // Before all others, also during the tutorial
    void CheckFacebookLoginPrize();
    void CheckFirstSessionGift();
    // In their turn
    void CheckUpdateConfigNeeded();
    void CheckUpgradeGameInvite();
    void CheckUpgradeGamePrize();
    void CheckFacebookInvitePrize();
    void CheckFacebookInviteLogin();

    std::array<Event<>, static_cast<size_t>(AutomaticPopup::CollectionPrizes) + 1> turns;
    std::vector<Ref<INativePopup>> nativePopups;
    std::optional<Session> session;
    std::optional<int> newConfigurationVersion;
    std::shared_ptr<BoxItem> gift;  // of the day, until the home page is clear
    bool canUpgradeGamePrize = false, showFacebookInviteLogin = false;
    bool areThereActiveNativePopups = false;
    InputBlock nativePopupIsUp;
};
