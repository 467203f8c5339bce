#include "promotions/rules/GolfRuledActions.h"

#include "ads/GolfVideoAds.h"
#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/player/PlayerData.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"
#include "menu/Menu.h"
#include "menu/doors/Purchases.h"
#include "net/GolfNetworkManager.h"
#include "rewards/RoomsAbove.h"
#include "ui/RoomsAbove.h"
#include "ui/screens/UIManager.h"

REGISTER(GolfRuledActions) {}

void GolfRuledActions::OnWake() {
    Manager::OnWake();
    TakeRules();
    // A hole that is played alone has neither of the two.
    if (ConfigurationManager* sheets = ConfigurationManager::Instance())
        sheets->ConfigurationFileProcessed.Once(this, &GolfRuledActions::TakeRules);
    if (GolfNetworkManager* link = GolfNetworkManager::Instance()) link->OnConnectionEnded.Once(this, &GolfRuledActions::OnPlaytime);
    PlayerData::Instance()->LevelReported.Once(this, &GolfRuledActions::OnLevelUpdate);
    ClubsManager::Instance()->Upgraded.Once(this, &GolfRuledActions::OnClubUpgraded);
    Menu::HomePageShown.Once(this, &GolfRuledActions::OnPlaytime);
    RewardMoments::BoxPageShown.Once(this, &GolfRuledActions::OnChestOpened);
}

void GolfRuledActions::TakeRules() {
    const auto& rows = ConfigurationHandlers::Current().ruledActionConfigurationHandler->rules;
    for (const Orv_RuledActions::Utils::RuleConfiguration& row : rows)
        if (!Parse<RuleEvent>(row.EventName)) Log::Warning("Sheet ruledActions, row {}: nobody tells \"{}\"", row.Row, row.EventName);
    ruledActions.DefineRulesByEvent(rows);
}

void GolfRuledActions::OnSessionStarted() {
    RoomAbove<IPurchases>()->Settled.Once(this, &GolfRuledActions::OnPurchase);
    GolfVideoAds::GetOrCreate(true)->OnVideoAdsWatched.Once(this, &GolfRuledActions::OnVideoAdWatched);
    Data.OnSessionState(PlayerData::Instance()->Id());
    Run(RuleEvent::session_started);
}

void GolfRuledActions::OnPurchase(const std::string& product, bool isBought) {
    if (!isBought) return;
    const bool isShopOverAnother = UIManager::Instance->FindShown("UIShopPopup") && !UIManager::Instance->FindShown("UIShopPage");
    if (!isShopOverAnother) {  // what is bought there isn't meant
        Data.CurrentPurchasedProductID = product;
        Run(RuleEvent::purchase_completed);
    }
    const CurrenciesData& balances = *PlayerData::Instance()->CurrenciesData;
    if (balances.HardCurrency != balances.PrevHardCurrency) Run(RuleEvent::hard_currency_spent);
}

void GolfRuledActions::OnMatchEnded(int playerRank) {
    const IMatchState* match = RoomAbove<IMatchState>();
    Data.OnMatchEnded(playerRank == 1, match && match->IsInTutorial());
    Run(RuleEvent::match_ended);
}

void GolfRuledActions::OnClubUpgraded(Club& club) {
    Data.LastUpgradedClubID = club.ID();
    Run(RuleEvent::club_upgrade_done);
}

void GolfRuledActions::OnLevelUpdate(int) {
    Run(RuleEvent::level_updated);
}

/// Only those that bring something.
void GolfRuledActions::OnVideoAdWatched(const std::string& ad, const std::string& result) {
    if (result != "success" || ad == GolfVideoAds::interstitialAdId) return;
    Data.AddToCounter(RuleCounter::WatchedVideoAds, 1);
    Run(RuleEvent::video_ad_watched);
}

void GolfRuledActions::OnChestOpened(bool isTimedBox, bool isTutorialBox) {
    if (isTimedBox && !isTutorialBox) Data.AddToCounter(RuleCounter::OpenedTimedChests, 1);
    Run(RuleEvent::chest_opened);
}

void GolfRuledActions::OnPause(bool paused) {
    isPaused = paused;
    paused ? Data.UpdateSessionsSeconds() : Data.SkipPlaytime();
    if (paused) Run(RuleEvent::application_paused);
    Run(RuleEvent::playtime_updated);
}

/// The link may be given up as the game goes on, before this hears of it.
void GolfRuledActions::OnPlaytime() {
    isPaused ? Data.SkipPlaytime() : Data.UpdateSessionsSeconds();
    Run(RuleEvent::playtime_updated);
}
