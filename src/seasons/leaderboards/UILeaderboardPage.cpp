#include "seasons/leaderboards/UILeaderboardPage.h"

#include <algorithm>

#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "core/time/TimeManager.h"
#include "engine/data/Numbers.h"
#include "menu/Menu.h"
#include "menu/UIFooter.h"
#include "menu/doors/Facebook.h"
#include "menu/doors/FriendRooms.h"
#include "net/GolfNetworkManager.h"
#include "rewards/boxes/BoxesManager.h"
#include "seasons/leaderboards/UILeaderboardInfoPopup.h"
#include "seasons/leaderboards/UILeaderboardLastWeekResultsPopup.h"
#include "social/friends/FriendsManager.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UILeaderboardInfoPrize) {
    FIELDS(TfAmount, TsPositions, icon);
}
REGISTER(UILeaderboardPage, UIPage) {
    FIELDS(TfTitle, TfCompetitionEnd, TfNoResults, tabs, Prizes, newScroller, emblem, LoadingFillScroller, NoResultsGo, BtInviteFriends,
           prizesRoot, btLastWeekResults, remainingTimeRoot);
    METHODS(Signal_OnTabRelease, Signal_OnInfoRelease, Signal_OnLastWeekResultsRelease, Signal_OnInviteFriendsRelease,
            Signal_OnBackRelease);
}

using Category = LeaderboardCategories;
using golf::leaderboard_entry;

// A prize

Sprite* UILeaderboardInfoPrize::PictureOf(const LeaderboardPrize& prize) {
    if (prize.IsBox()) return BoxesManager::GetBoxSpriteFromInt(prize.BoxId(), false);
    return Sprite::Find(prize.GetPrizeType() == CostData::HardCurrency ? "sp_HardCurrency_1" : "sp_SoftCurrency_1");
}

void UILeaderboardInfoPrize::Setup(const Board& board, int step, int league) {
    const LeaderboardPrize* prize = board.Prize(step, league);
    Object().SetActive(prize != nullptr);
    if (!prize) return;
    TfAmount->SetText(Numbers::Grouped(prize->prizeValue));
    TsPositions->SetText(board.Places(step, league));
    icon->SetSprite(PictureOf(*prize));
}

// Coming and going

static bool IsInRoom() {
    const IFriendRooms* rooms = RoomAbove<IFriendRooms>();
    return rooms && rooms->HasRoom();
}

void UILeaderboardPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    UIFooter::FramePage(UIFooter::FooterButtonIds::Leaderboard, "menu_leaderboards");
    FriendsManager::Instance()->FriendChanged.WhileActive(this, &UILeaderboardPage::OnFriendChanged);

    UserLeagueIdx = static_cast<int>(PlayerData::Instance()->ActivityDetails->League);
    timeShownAt = -1;
    for (size_t i = 0; i < tabs.size(); i++) tabs[i]->Setup(Board::Of(static_cast<Category>(i)).tab);
    isChoosingBest = leaderboardCategory == Category::NONE;
    if (isChoosingBest) leaderboardCategory = Category::World;
    if (leaderboardCategory == Category::Friends && !Menu::IsSignedInWithFacebook()) leaderboardCategory = Category::Country;
    ShowCategory(leaderboardCategory);
}

void UILeaderboardPage::InvokeShowEnd() {
    UIPage::InvokeShowEnd();
    if (LeaderboardsManager::Instance()->HasEndedMeanwhile() && !IsInRoom())
        return GolfNetworkManager::Instance()->RebootConnectionFromServer();
    const int league = std::exchange(LeaderboardsManager::Instance()->LeaguePromoIdx, -1);
    if (league >= 0) UIManager::Instance->Show<UILeaderboardInfoLeaguePopup>()->ShowPromotion(league);
}

void UILeaderboardPage::InvokeHideStart() {
    filling.Stop();
    leftAt = newScroller->Offset();
    UIPage::InvokeHideStart();
}

void UILeaderboardPage::InvokeHideEnd() {
    standings.reset();
    UIPage::InvokeHideEnd();
    UIManager::Instance->Hide<UISharedBackground>();
}

void UILeaderboardPage::Signal_OnBackRelease() {
    UIManager::Instance->Show(IsInRoom() ? "UIRoomPage" : "UIMain");
}

void UILeaderboardPage::OnFrame() {
    LoadingFillScroller->SetActive(filling.IsRunning());
    constexpr double second = 1;
    if (timeShownAt >= 0 && TimeManager::time() <= timeShownAt + second) return;
    timeShownAt = TimeManager::time();
    const float left = LeaderboardsManager::Instance()->TimeToNextCompetition();
    remainingTimeRoot->SetActive(left >= 0 && !Board::Of(leaderboardCategory).IsPrizeless());
    TfCompetitionEnd->SetText(Translation::Text("ranking_season_ends_in", {{"$", UIUtils::SecondsToTimeStringFull(left, 2)}}));
}

// The board

void UILeaderboardPage::Signal_OnTabRelease(int tab) {
    const auto category = static_cast<Category>(tab);
    if (category == leaderboardCategory || IsHiding()) return;
    if (category == Category::Friends && !Menu::MayMeetFriends()) return;
    isChoosingBest = false;
    leftAt = 0;
    ShowCategory(category);
}

void UILeaderboardPage::ShowCategory(Category category) {
    leaderboardCategory = category;
    for (size_t i = 0; i < tabs.size(); i++) tabs[i]->SetSelected(static_cast<Category>(i) == category);
    TfTitle->SetKey(Board::Of(category).title);
    AppStateManager::Change(Board::Of(category).state);
    SetupBoard();
    filling.Stop();
    filling = Start(Fill());
}

void UILeaderboardPage::SetupBoard() {
    const Board& board = Board::Of(leaderboardCategory);
    const bool isPrizeless = board.IsPrizeless();
    for (const Ref<SceneObject>& aboutPrizes : {prizesRoot, btLastWeekResults}) aboutPrizes->SetActive(!isPrizeless);
    timeShownAt = -1;
    int step = 1;
    for (const Ref<UILeaderboardInfoPrize>& prize : Prizes) prize->Setup(board, step++, UserLeagueIdx);
    emblem->Show(leaderboardCategory, UserLeagueIdx, standings ? standings->country : PlayerData::Instance()->ActivityDetails->CountryCode);
}

Routine UILeaderboardPage::Fill() {
    NoResultsGo->SetActive(false);
    RectPlace::Of(newScroller->Object()).SetMargin({});
    newScroller->Clear();
    co_await NextFrame();
    LeaderboardsManager* boards = LeaderboardsManager::Instance();
    constexpr float nearlyOver = 2;  // seconds: the server may speak of the next week already
    if (const golf::leaderboard* known = boards->GetSavedLeaderboardData();
        !standings && known && boards->TimeToNextCompetition() < nearlyOver)
        standings = *known;
    if (!standings) {
        boards->OnLeaderboardDataReceived.Once(this, &UILeaderboardPage::LeaderboardDataResponse);
        const Question question = boards->RequestStandings();
        while (!standings && question.IsAwaited()) co_await NextFrame();
    }
    if (!standings) co_return;
    ShowStandings();
    newScroller->SetOffset(std::exchange(leftAt, 0));
}

void UILeaderboardPage::LeaderboardDataResponse(const golf::leaderboard& received) {
    if (!IsShown()) return;
    standings = received;
    UserLeagueIdx = static_cast<int>(received.league);
    SetupBoard();
    if (!std::exchange(isChoosingBest, false)) return;
    if (const Category best = BestCategory(received); best != leaderboardCategory) ShowCategory(best);
}

/// Where the player's place wins most. A gem is worth so many coins here.
Category UILeaderboardPage::BestCategory(const golf::leaderboard& of) const {
    constexpr std::int64_t coinsForGem = 10'000;
    const auto worth = [&](Category category) -> std::int64_t {
        const Board& board = Board::Of(category);
        const Board::Entries& own = of.*board.own;
        if (own.empty() || (category == Category::Friends && !Menu::IsSignedInWithFacebook())) return -1;
        const int league = static_cast<int>(own.front().league);
        const LeaderboardPrize* prize = board.Prize(board.StepOf(static_cast<int>(own.front().rank), league), league);
        if (!prize) return -1;
        return prize->prizeValue * (prize->GetPrizeType() == CostData::HardCurrency ? coinsForGem : 1);
    };
    Category best = Category::World;
    bool isTied = false;
    for (Category other : {Category::Country, Category::League, Category::Friends}) {
        if (worth(other) == worth(best)) isTied = true;
        if (worth(other) <= worth(best)) continue;
        best = other;
        isTied = false;
    }
    return isTied ? Category::World : best;
}

BoardRow::ScoreType UILeaderboardPage::ScoreType() const {
    return LeaderboardsManager::Instance()->GetScoreTypeByLeaderboardCategory(leaderboardCategory);
}

void UILeaderboardPage::ShowStandings() {
    const Board& board = Board::Of(leaderboardCategory);
    Board::Entries entries = (*standings).*board.top;
    const Board::Entries& own = (*standings).*board.own;
    std::optional<leaderboard_entry> player = own.empty() ? std::nullopt : std::optional(own.front());
    if (leaderboardCategory == Category::Friends) return ShowFriends(std::move(entries), std::move(player));
    if (entries.empty()) ShowNoResults("ranking_no_results");
    newScroller->Show({entries.begin(), entries.end()}, player, ScoreType());
}

/// Friends who have won nothing this week stand below the others, without a place: they can be challenged.
void UILeaderboardPage::ShowFriends(Board::Entries entries, std::optional<leaderboard_entry> player) {
    const std::string& ownId = PlayerData::Instance()->Id();
    const auto isOwn = [&](const leaderboard_entry& entry) { return entry.user_id == ownId; };
    if (const auto own = std::ranges::find_if(entries, isOwn); !player && own != entries.end()) player = *own;
    const bool hasScored = player && player->winnings > 0;
    const bool havePlayed =
        std::ranges::any_of(entries, [&](const leaderboard_entry& entry) { return !isOwn(entry) && entry.winnings > 0; });
    const UserFriends::Friends& friends = FriendsManager::Instance()->Friends().AllFriends();
    for (const std::shared_ptr<FriendData>& someone : friends)
        if (std::ranges::find(entries, someone->CoreDetails.Id, &leaderboard_entry::user_id) == entries.end())
            entries.push_back({.user_id = someone->CoreDetails.Id,
                               .display_name = someone->CoreDetails.DisplayNameRaw,
                               .level = someone->Level,
                               .country_code = someone->CountryCode});
    const bool isPrizeless = Board::Of(Category::Friends).IsPrizeless();
    if (friends.empty())
        ShowNoResults(isPrizeless ? "ranking_no_results_invite_friends_no_prizes"
                      : hasScored ? "ranking_no_results_invite_friends"
                                  : "ranking_no_results_invite_friends_not_won",
                      true);
    else if (!isPrizeless && !hasScored)
        ShowNoResults("ranking_no_results_challenge_friends_not_won");
    else if (!isPrizeless && !havePlayed)
        ShowNoResults("ranking_no_results_challenge_friends");
    const bool isRanked = !friends.empty() && hasScored && havePlayed;
    if (!isRanked) std::erase_if(entries, isOwn);
    std::vector<BoardRow> rows;
    for (leaderboard_entry& entry : entries) {
        std::shared_ptr<FriendData> someone = FriendsManager::Instance()->GetFriend(entry.user_id);
        rows.push_back({std::move(entry), std::move(someone)});
    }
    newScroller->Show(std::move(rows), isRanked ? player : std::nullopt, ScoreType());
}

/// Above the rows, if there are any.
void UILeaderboardPage::ShowNoResults(const std::string& key, bool withInvitation) {
    NoResultsGo->SetActive(true);
    TfNoResults->SetKey(key);
    BtInviteFriends->SetActive(withInvitation);
    constexpr float gap = 8;
    RectPlace::Of(newScroller->Object()).SetMargin({.top = RectPlace::Of(*NoResultsGo).PreferredHeight() + gap});
}

void UILeaderboardPage::OnFriendChanged(const FriendData& someone) {
    if (filling || leaderboardCategory != Category::Friends) return;
    for (const Ref<UILeaderboardItem>& row : newScroller->VisibleRows())
        if (row->UserId() == someone.CoreDetails.Id) row->ShowFriend();
}

// Buttons

void UILeaderboardPage::Signal_OnInfoRelease() {
    if (leaderboardCategory == Category::League)
        UIManager::Instance->Show<UILeaderboardInfoLeaguePopup>();
    else
        UIManager::Instance->Show<UILeaderboardInfoPopup>()->Setup(leaderboardCategory);
}

void UILeaderboardPage::Signal_OnLastWeekResultsRelease() {
    if (!filling) UILeaderboardLastWeekResultsPopup::Open(leaderboardCategory);
}

void UILeaderboardPage::Signal_OnInviteFriendsRelease() {
    GameSounds::Play("click");
    if (IFacebook* network = RoomAbove<IFacebook>()) network->InviteFriends();
}
