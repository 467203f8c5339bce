#include "rewards/match/UIRewardPage.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/FeatureSwitches.h"
#include "config/handlers/BoxesConfigurationHandler.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "config/texts/LocalizationManager.h"
#include "content/CourseContent.h"
#include "content/PackPictures.h"
#include "core/gameevents/GolfGameEvents.h"
#include "core/text/Translation.h"
#include "engine/data/Numbers.h"
#include "engine/device/Screen.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/match/Match.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "menu/CollectCurrency.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "menu/doors/Notices.h"
#include "menu/doors/Promotions.h"
#include "menu/doors/Season.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/login/OnGetUserInfo.h"
#include "rewards/RoomsAbove.h"
#include "rewards/SecondsOrTap.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/match/MatchEarnings.h"
#include "ui/GameSounds.h"
#include "ui/popups/UIFeedbackPopup.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIRewardPage, UIPage) {
    FIELDS(OthersRanks, WinText, GamePlayModeText, BtPlayAgainText, XpText, GoldText, BoxText, FreeTicketCountText, TierLogo, BoxIcon,
           YouWin, Paper, TierLogoObj, TierModeObj, RushModeIcon, StandardModeIcon, XpReward, BoxReward, BoxFull, GoldReward,
           seasonPointsFeedbackPosition, freeTicketBadge, eligibleForLeaderboardBadge, BtBack, BtPlayAgain, BoxAnim, PromoDisplayGo,
           ChatButton, chatPanel);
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
    YouWin->SetActive(false);
    Paper->SetActive(false);
    UIPage::InvokeShowStart();
    rankItemsShowingPoints.Clear();
    OnGetUserInfo::SendPlayerInfoRequest();
    MatchEarnings::TakeIn(Results());
    SetupTexts();
    SetTierLogo();
    SetupBox();
    for (const Ref<UIRewardInfo>& row : OthersRanks) row->OnStopWatchClick.Once(this, &UIRewardPage::OnRankStopwatchClicked);
    Match::Instance()->ResultsChanged.Once(this, &UIRewardPage::UpdateRank);
    chatPanel->Init(*this);
    for (const Ref<UIRewardInfo>& row : OthersRanks) row->chat->ClearChat();
    if (ChatManager* chat = ChatManager::Instance()) chat->OnGameChatMessageReceived.Once(this, &UIRewardPage::OnChatMessageReceived);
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
    Match::Instance()->ResultsChanged.Remove(this, &UIRewardPage::UpdateRank);
    if (ChatManager* chat = ChatManager::Instance()) chat->OnGameChatMessageReceived.Remove(this, &UIRewardPage::OnChatMessageReceived);
    if (PromoDisplayGo) PromoDisplayGo->SetActive(false);
    IPromotions* promotions = RoomAbove<IPromotions>();
    if (std::exchange(exitFromBackButton, false) && promotions && !CanAffordNextMatchInSameTier()) promotions->OfferCoins();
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
    XpText->SetText("+" + std::to_string(results.XpEarned) + "xp");
    GoldText->SetText("+" + Numbers::Grouped(results.Winnings));

    const bool isRush = results.GamePlayType == GameplayTypes::rush;
    const char* mode = isRush ? "game_mode_title_rush" : "game_mode_title_standard";
    RushModeIcon->SetActive(isRush);
    StandardModeIcon->SetActive(!isRush);
    GamePlayModeText->SetKey(mode);

    UIHeader& header = *UIManager::Instance->Show<UIHeader>();
    header.SetupLayout(UIHeader::Layout::ShowPageName);
    const bool hasModes = isRush || RushGameplayTypeConfig::IsRushEnabled();
    header.SetPageDescriptionText(hasModes ? LocalizationManager::GetLocaleString(mode) : "");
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

void UIRewardPage::SetupBox() {
    const int boxId = Results().BoxEarned;
    const TimedBoxConfig* box = ConfigurationHandlers::Current().BoxesConfigs->GetTimedBoxConfig(boxId);
    if (!box) return;
    const bool isTutorial = box->Category == BoxCategory::tutorial;
    BoxIcon->SetSprite(isTutorial ? Sprite::Find("sp_BoxTimedCommon") : BoxesManager::GetBoxSpriteFromInt(boxId, false));
    BoxText->SetText(isTutorial ? LocalizationManager::GetLocaleString("timed_bag_tutorial")
                                : BoxesManager::GetChestStringNameFromInt(boxId));
}

void UIRewardPage::OnNotEligibleForLeaderboardsWinningsClicked() {
    const int most = Settings().GetIntValue("maxWinsPerDayForLeaderboardEligibility", -1);
    UIManager::Instance->Show<UIFeedbackPopup>()->SetupTexts(Translation::Text("leaderboard_limit_reached_title"),
                                                             Translation::Text("leaderboard_limit_reached", {{"$", std::to_string(most)}}),
                                                             Translation::Text("menu_ok"));
}

// The ranking

int UIRewardPage::RowsToShow() const {
    const size_t all = Results().Ranks.size() + Match::Instance()->PlayerThatHaveLeft.size();
    return static_cast<int>(std::min(all, OthersRanks.size()));
}

void UIRewardPage::UpdateRankItems() {
    Match& match = *Match::Instance();
    MatchResultsData& results = Results();
    const bool isRush = results.GamePlayType == GameplayTypes::rush, withShootout = match.IsInMatchWithShootout();
    static const ShootoutInfo nobody;
    const ShootoutInfo* shootout = withShootout ? (match.ShootoutData ? &*match.ShootoutData : &nobody) : nullptr;
    const std::vector<RankRow> rows = MakeRankRows(results.Ranks, match.PlayerThatHaveLeft, OthersRanks.size(), shootout);
    for (size_t i = 0; i < rows.size(); i++) {
        const bool isPlayer = match.ThePlayer && rows[i].playerId == match.ThePlayer->ID();
        RankRow row = rows[i];
        if (isPlayer) row.name = PlayerData::Instance()->CoreDetails->DisplayName;
        OthersRanks[i]->Setup(row, isPlayer, isRush, withShootout);
        ShowAvatar(*OthersRanks[i]);
    }
    rankItemsShowingPoints.ShowAgain(OthersRanks);
}

void UIRewardPage::ShowAvatar(UIRewardInfo& row) {
    const std::string id = row.UserId();
    const auto received = [target = Ref<UIRewardInfo>(&row), id](Sprite* sprite, const std::string&) {
        if (target && target->UserId() == id) target->UpdateSprite(sprite);
    };
    Sprite* picture = UserAvatar::GetOrRequestUserAvatar(id, received, {}, UserAvatar::SizeTier::Small).sprite;
    row.UpdateSprite(picture ? picture : UserAvatar::DefaultSprite());
}

void UIRewardPage::OnRankStopwatchClicked(int score) {
    rankItemsShowingPoints.Toggle(OthersRanks, score);
}

void UIRewardPage::UpdateRank() {
    constexpr float untilRowsStand = 1;  // seconds
    if (Object().IsActive()) Start(UpdateRankAnimation(RewardAnimationRef ? untilRowsStand : 0));
}

Routine UIRewardPage::UpdateRankAnimation(float delay) {
    if (delay > 0) co_await Seconds(delay);
    UpdateRankItems();
    for (int i = 0; i < RowsToShow(); i++) OthersRanks[static_cast<size_t>(i)]->SetVisible(true);
}

// What the players say

void UIRewardPage::SendChat(ChatIDs id, ChatCategories category) {
    if (ChatManager* chat = ChatManager::Instance()) chat->SendGameChat(id, category);
}

ChatCategories UIRewardPage::GetDefaultChatCategory() const {
    return Results().GamePlayType == GameplayTypes::rush ? ChatCategories::chat_rush : ChatCategories::chat_classic;
}

/// Not of those who have left, or still run: nobody would see where it comes from.
void UIRewardPage::OnChatMessageReceived(const ChatManager::ChatMessageInfo& message) {
    const MatchResultsData& results = Results();
    for (size_t i = 0; i < std::min(results.Ranks.size(), OthersRanks.size()); i++) {
        const PlayerInRankData& rank = results.Ranks[i];
        const bool isHere = rank.Player && (results.GamePlayType != GameplayTypes::rush || rank.time > 0);
        if (isHere && static_cast<int>(rank.PlayerID) == message.indexId)
            OthersRanks[i]->chat->ReceivedChatMessage(message.messageId, true);
    }
}

// The show

Routine UIRewardPage::RewardAnimation() {
    const MatchResultsData results = Results();
    UIManager::Instance->Hide<UIFooter>();
    for (const Ref<SceneObject>& later :
         {BtBack, BtPlayAgain, ChatButton->btShowChat, TierLogoObj, TierModeObj, XpReward, BoxReward, BoxFull, GoldReward})
        later->SetActive(false);
    for (const Ref<UIRewardInfo>& row : OthersRanks) row->SetVisible(false);

    if (results.WonGame) {
        constexpr const char* greetings[] = {"ingame_you_win", "ingame_you_win_2", "ingame_you_win_3"};
        if (results.PlayerRank >= 1 && results.PlayerRank <= 3) WinText->SetKey(greetings[results.PlayerRank - 1]);
        YouWin->SetActive(true);
        Paper->SetActive(true);
        GameSounds::Play("reward_you_win_in");
        co_await SecondsOrTap(0.8f);
    }
    TierLogoObj->SetActive(!results.WonGame);
    TierModeObj->SetActive(true);
    UpdateRankItems();
    for (int i = 0; i < RowsToShow(); i++) {
        OthersRanks[static_cast<size_t>(i)]->SetVisible(true);
        OthersRanks[static_cast<size_t>(i)]->PlayAnim();
        GameSounds::Play("menu_rew_players");
        co_await SecondsOrTap(0.15f);
    }
    if (ChatManager* chat = ChatManager::Instance())
        for (const ChatManager::ChatMessageInfo& message : chat->TakeHeardInMatch()) OnChatMessageReceived(message);
    if (results.Prize->IsOpen()) {
        GoldReward->SetActive(true);
        co_await Seconds(0.35f);
        CollectCurrency(*results.Prize, GoldReward->Position());
        co_await SecondsOrTap(1.5f);
        GoldReward->SetActive(false);
    }
    INotices::Pause(INotices::Kind::MissionProgress, false);
    if (ISeason* season = RoomAbove<ISeason>(); season && results.SeasonPoint > 0)
        co_await SecondsOrTap(season->ShowPoints(seasonPointsFeedbackPosition->Position(), results.SeasonPoint));
    if (results.XpEarned >= 1) {
        GameSounds::Play("menu_rew_xp");
        co_await Present(XpReward, 1.5f);
    }
    co_await ShowLevels();
    co_await ShowBox();

    RewardMoments::RewardSequenceEnded.Raise();
    co_await NextFrame();
    BtBack->SetActive(true);
    ChatButton->SetChatButtonActive(true);
    BtPlayAgain->SetActive(!GameStatus::Instance()->IsFriendMatch && !CourseContent::AreBundlesChanged());
    RewardAnimationRef = {};
}

Routine UIRewardPage::Present(Ref<SceneObject> reward, float seconds) {
    reward->SetActive(true);
    co_await SecondsOrTap(seconds);
    reward->SetActive(false);
}

Routine UIRewardPage::ShowLevels() {
    const MatchResultsData results = Results();
    if (results.LevelAwards.empty()) co_return;
    RewardMoments::LevelUpStarted.Raise();
    const Ref<UILevelUpPopup> popup = UIManager::Instance->Get<UILevelUpPopup>();
    for (size_t i = 0; i < results.LevelAwards.size(); i++) {
        UIManager::Instance->Show(*popup);
        popup->SetupReward(results.PrevLevel + 1 + static_cast<int>(i), results.LevelAwards[i]);
        GameSounds::Play("level_up");
        while (popup && popup->Object().IsActive()) co_await NextFrame();
    }
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<level_up_evt>(
        {{"step", results.NewLevel - results.PrevLevel}, {"level", results.NewLevel}});
}

Routine UIRewardPage::ShowBox() {
    const int box = Results().BoxEarned;
    if (box >= 1) {
        // 4:3 screens have their slots elsewhere.
        const float ratio = static_cast<float>(Screen::Height()) / static_cast<float>(Screen::Width());
        const bool isWide = std::abs(ratio - 4 / 3.0f) <= 0.05f;
        BoxReward->SetActive(true);
        BoxAnim->Restart("UIReward@BoxReward");
        GameSounds::Play("menu_rew_chest_arr");
        co_await SecondsOrTap(1.6f);
        BoxAnim->Restart(isWide ? "UIReward@BoxRewardGoAway43" : "UIReward@BoxRewardGoAway");
        co_await Seconds(0.5f);
        BoxReward->SetActive(false);
    } else if (box <= -2) {
        co_await Present(BoxFull, 1.5f);
    }
}

// The same again

bool UIRewardPage::CanAffordNextMatchInSameTier() const {
    const PlayerData& player = *PlayerData::Instance();
    const TierConfig* tier = Results().TierCfg;
    if (!tier) return false;
    return player.UserProducts->GetFreeTicketsAmount(tier->FreeTicketId) > 0 ||
           player.CurrenciesData->CanAfford(CostData::SoftCurrency, tier->GetFee());
}

void UIRewardPage::Signal_OnBtPlayAgainClick() {
    if (!CanAffordNextMatchInSameTier()) {
        IPromotions* promotions = RoomAbove<IPromotions>();
        if (promotions && promotions->OfferCoins()) return;
        GameSounds::Play("popup_in");
        return UIManager::Instance->Get<UIHeader>()->GoToShopSection("SoftCurrency");
    }
    const int tier = Results().TierCfg->ID;
    GameStatus::Instance()->QuitGameInstantly(true);
    TierChoice::isRematch = true;
    OnEnterGameQueue::Send(tier);
    UIManager::Instance->Show("UIMatchmaking");
}
