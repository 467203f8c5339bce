#include "rewards/match/UIRewardPage.h"

#include "config/ConfigurationHandlers.h"
#include "config/FeatureSwitches.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "content/CourseContent.h"
#include "content/PackPictures.h"
#include "core/text/Translation.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/match/Match.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "menu/doors/Promotions.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/login/OnGetUserInfo.h"
#include "rewards/RoomsAbove.h"
#include "rewards/match/MatchEarnings.h"
#include "ui/popups/UIFeedbackPopup.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIRewardPage, UIPage) {
    FIELDS(ranking, prizes, GamePlayModeText, BtPlayAgainText, FreeTicketCountText, TierLogo, TierLogoObj, TierModeObj, AwayNote,
           RushModeIcon, StandardModeIcon, freeTicketBadge, eligibleForLeaderboardBadge, BtBack, BtPlayAgain, PromoDisplayGo, ChatButton,
           chatPanel);
    METHODS(Signal_OnBtExitRelease, Signal_OnBtPlayAgainClick, OnNotEligibleForLeaderboardsWinningsClicked);
}

namespace {

/// Of the match that was played last; never empty while the page shows.
MatchResultsData& Results() {
    return *Match::Instance()->LastMatchResults;
}

const GeneralConfigHandler& Settings() {
    return *ConfigurationHandlers::Current().GeneralConfigs;
}

}  // namespace

// Coming and going

void UIRewardPage::InvokeShowStart() {
    Expect(Match::Instance() && Match::Instance()->LastMatchResults, "the reward page is shown before a match");
    if (StageManager* stage = StageManager::Instance()) stage->TurnOffLastHole();
    prizes->Begin();
    UIPage::InvokeShowStart();
    rematch.Begin();
    ranking->Begin();
    OnGetUserInfo::SendPlayerInfoRequest();
    MatchEarnings::TakeIn(Results());
    SetupTexts();
    SetTierLogo();
    chatPanel->Init(*this);
    RewardAnimationRef = Start(RewardAnimation());

    const MatchResultsData& results = Results();
    if (results.IsLevellingUp) PlayerData::Instance()->TiersData->UnlockNewTiersForLevelIfPossible(results.NewLevel);
    if (results.WonGame) PodiumReached.Raise(results.IsLevellingUp ? results.NewLevel : PlayerData::Instance()->ActivityDetails->Level());
    eligibleForLeaderboardBadge->SetActive(Settings().GetBoolValue("maxWinsPerDayForLeaderboardEligibilityEnabled", false) &&
                                           !Match::Instance()->IsEligibleForLeaderboardWinnings && !GameStatus::Instance()->IsFriendMatch);
    AppStateManager::Change(StateManager::State::Reward_Page);
    if (PromoDisplayGo) PromoDisplayGo->SetActive(true);
}

void UIRewardPage::InvokeHideEnd() {
    RewardAnimationRef.Stop();
    MatchResultsData& results = Results();
    MatchEarnings::Credit(results);
    // When the page comes back after a box, it shows the ranking alone: the rest would look as if it were won again.
    results.WonGame = results.IsLevellingUp = false;
    results.LevelAwards.clear();
    results.XpEarned = results.SeasonPoint = 0;
    results.BoxEarned = -1;
    if (PromoDisplayGo) PromoDisplayGo->SetActive(false);
    IPromotions* promotions = RoomAbove<IPromotions>();
    if (std::exchange(exitFromBackButton, false) && promotions && !Rematch::IsAffordable()) promotions->OfferCoins();
    const GolfNetworkManager* link = GolfNetworkManager::Instance();
    if (!link || !link->IsInMatchmakingAndNotStartedPlaying()) UIManager::Instance->Get<UIHeader>()->EnableCurrencyButtons(true);
    UIPage::InvokeHideEnd();
}

void UIRewardPage::OnBackButton() {
    if (chatPanel->Object().IsActive()) return chatPanel->Hide();
    if (!RewardAnimationRef && UIManager::InputsEnabled()) Signal_OnBtExitRelease();
}

void UIRewardPage::Signal_OnBtExitRelease() {
    exitFromBackButton = true;
    GameStatus::Instance()->QuitGame(false, true);
}

// What it says

void UIRewardPage::SetupTexts() {
    const MatchResultsData& results = Results();
    const int tickets = results.TierCfg ? PlayerData::Instance()->UserProducts->GetFreeTicketsAmount(results.TierCfg->FreeTicketId) : 0;
    BtPlayAgainText->SetKey(tickets > 0 ? "play_free" : "reward_play_again");
    freeTicketBadge->SetActive(tickets > 0);
    FreeTicketCountText->SetText(std::to_string(tickets));

    const bool isRush = results.GamePlayType == GameplayTypes::rush;
    const char* mode = isRush ? "game_mode_title_rush" : "game_mode_title_standard";
    RushModeIcon->SetActive(isRush);
    StandardModeIcon->SetActive(!isRush);
    GamePlayModeText->SetKey(mode);

    UIHeader& header = *UIManager::Instance->Show<UIHeader>();
    header.SetupLayout(UIHeader::Layout::ShowPageName);
    const bool hasModes = isRush || RushGameplayTypeConfig::IsRushEnabled();
    header.SetPageDescriptionText(hasModes ? Translation::Text(mode) : "");
    header.EnableCurrencyButtons(false);
    header.UpdateCurrency();
}

void UIRewardPage::SetTierLogo() {
    const TierConfig* tier = Results().TierCfg;
    Sprite* logo = !tier                       ? nullptr
                   : tier->PackageName.empty() ? Sprite::Find(tier->InternalTierLogoSpriteName)
                                               : PackPictures::TierLogo(tier->PackageName);
    TierLogo->SetSprite(logo);
    TierLogo->Object().SetActive(logo != nullptr);
}

void UIRewardPage::OnNotEligibleForLeaderboardsWinningsClicked() {
    const int most = Settings().GetIntValue("maxWinsPerDayForLeaderboardEligibility", -1);
    UIManager::Instance->Show<UIFeedbackPopup>()->SetupTexts(Translation::Text("leaderboard_limit_reached_title"),
                                                             Translation::Text("leaderboard_limit_reached", {{"$", std::to_string(most)}}),
                                                             Translation::Text("menu_ok"));
}

// What the players say

void UIRewardPage::SendChat(ChatIDs id, ChatCategories category) {
    if (ChatManager* chat = ChatManager::Instance()) chat->SendGameChat(id, category);
}

ChatCategories UIRewardPage::GetDefaultChatCategory() const {
    return Results().GamePlayType == GameplayTypes::rush ? ChatCategories::chat_rush : ChatCategories::chat_classic;
}

// The show

Routine UIRewardPage::RewardAnimation() {
    UIManager::Instance->Hide<UIFooter>();
    for (const Ref<SceneObject>& later : {BtBack, BtPlayAgain, ChatButton->btShowChat, TierLogoObj, TierModeObj, AwayNote})
        later->SetActive(false);
    const bool isWon = Results().WonGame, wasAway = Results().WasAwayTooLong;
    if (isWon) co_await prizes->Congratulate();
    TierLogoObj->SetActive(!isWon && !wasAway);
    AwayNote->SetActive(wasAway);
    TierModeObj->SetActive(true);
    co_await ranking->Appear();
    co_await prizes->Show();

    RewardMoments::RewardSequenceEnded.Raise();
    co_await NextFrame();
    BtBack->SetActive(true);
    ChatButton->SetChatButtonActive(true);
    BtPlayAgain->SetActive(!GameStatus::Instance()->IsFriendMatch && !CourseContent::AreBundlesChanged());
    RewardAnimationRef = {};
}
