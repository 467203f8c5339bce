#include "social/rooms/UIRoomPage.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/FeatureSwitches.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "gameplay/match/Match.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "presentation/audio/GameAudioManager.h"
#include "social/friends/FriendsManager.h"
#include "social/rooms/UIInviteFriendsPopup.h"
#include "ui/GameSounds.h"
#include "ui/popups/UIFeedbackButtonsPopup.h"
#include "ui/screens/UIManager.h"

using golf::room_status_changed;
using Status = UIPlayerInfoItem::Status;

REGISTER(UIRoomPage, UIPage) {
    FIELDS(playerInfoItems, TiersScroller, BackButton, btPlayNow, matchInProgressGo, waitsForHost, modes, FakeBtClassic, FakeBtRush,
           roomAccessibilityRoot, BtPlayClassic, BtPlayRush, roomAccessibilityToggle, chatMenu, chatPanel);
    METHODS(Signal_OnBtExitRelease, Signal_OnBtPlayClassicRelease, Signal_OnBtPlayRushRelease, Signal_OnBtPlayRelease,
            Signal_OnEmptyUserReleased, ToggleRoomAccessibility, SendScrollerIndexChanged);
}

namespace {

FriendsChallenges& Rooms() {
    return *FriendsChallenges::Instance();
}

std::string FindPlayerName(const std::string& userId) {
    const CoreUserDetails* details = FriendsManager::DetailsOf(userId);
    return details ? details->DisplayName : "???????????";
}

}  // namespace

// Coming and going

void UIRoomPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    UIManager& screens = *UIManager::Instance;
    screens.Hide<UIFooter>();
    screens.Hide<UIHeader>();
    BackButton->SetActive(true);
    Listen();
    chatPanel->Init(*this);
    chatMenu->SetChatButtonActive(true);
    choices.Clear();
    mode = GameplayTypes::none;  // the cards are made anew
    ShowRoom();
    ShowTier(Rooms().GetCurrentTierInfo());
    if (Rooms().GetLastMatchResults()) Start(PlayResults());
}

void UIRoomPage::Listen() {
    FriendsChallenges& rooms = Rooms();
    rooms.RoomChanged.WhileActive(this, &UIRoomPage::ShowRoom);
    rooms.OnTierIdUpdated.WhileActive(this, &UIRoomPage::ShowTier);
    rooms.OnMatchStatusChanged.WhileActive(this, &UIRoomPage::ShowStatus);
    rooms.OnUserHasJoined.WhileActive(this, &UIRoomPage::OnUserHasJoined);
    ChatManager::Instance()->OnRoomChatMessageReceived.WhileActive(this, &UIRoomPage::ShowChat);
}

// Who is here

void UIRoomPage::ShowRoom() {
    const FriendsChallenges& rooms = Rooms();
    ShowRows();
    ShowMode();
    ShowStatus(rooms.GetCurrentMatchStatus());
    const bool isHost = rooms.PlayerIsHost();
    if (isHost && mode == GameplayTypes::rush && !RushGameplayTypeConfig::IsRushEnabled()) TakeMode(GameplayTypes::standard);
    roomAccessibilityRoot->SetActive(isHost && FriendsChallenges::ArePublicRoomsEnabled());
    roomAccessibilityToggle->ShowOn(!rooms.RoomIsPrivate());
    if (rooms.RoomIsPrivate() && !isHost) UIManager::Instance->Hide<UIInviteFriendsPopup>();
}

/// Until the server has made the room, the player sits in it alone.
void UIRoomPage::ShowRows() {
    const FriendsChallenges& rooms = Rooms();
    const std::string& ownId = PlayerData::Instance()->Id();
    const std::vector<Seat> seats = rooms.HasRoom() ? rooms.RoomSeats() : std::vector<Seat>{{Seat::Occupied, ownId}};

    std::optional<MatchResultsData> results;
    std::vector<RankRow> ranks;
    if (rooms.GetLastMatchResults()) {
        results = *rooms.GetLastMatchResults();
        const Match& match = *Match::Instance();
        const ShootoutInfo* shootout = match.IsInMatchWithShootout() && match.ShootoutData ? &*match.ShootoutData : nullptr;
        ranks = MakeRankRows(results->Ranks, {}, playerInfoItems.size(), shootout);
    }

    std::vector<UIPlayerInfoItem::Data> rows;
    for (const Seat& seat : seats) {
        UIPlayerInfoItem::Data& row = rows.emplace_back();
        row.UserId = seat.UserId;
        row.UserName = FindPlayerName(seat.UserId);
        row.State = seat.CurrentState == Seat::Occupied ? Status::Default : Status::Invited;
        row.IsThePlayer = seat.UserId == ownId;
        row.IsHost = rooms.HasRoom() ? seat.UserId == rooms.RoomHostId() : true;
        const auto rank = std::ranges::find(ranks, seat.UserId, &RankRow::userId);
        if (row.State != Status::Default || rank == ranks.end()) continue;
        row.State = Status::Reward;
        row.Result = *rank;
        row.Result.name = row.UserName;
        row.Result.place += rank->rank->rank - static_cast<int>(rank - ranks.begin()) - 1;  // those who have left the room had theirs, too
    }
    std::ranges::stable_sort(rows, &UIPlayerInfoItem::Data::CompareDataSorting);
    rows.resize(playerInfoItems.size());
    const bool mayInviteMore = rooms.HasRoom() && !rooms.RoomIsPrivate() && rooms.PlayerIsHost();
    if (rows.back().State == Status::Invited && mayInviteMore) rows.back() = {};  // he may never come

    const std::vector<std::string>& playing = rooms.GetPlayingUsers();
    for (size_t i = 0; i < playerInfoItems.size(); i++) {
        UIPlayerInfoItem& item = *playerInfoItems[i];
        item.Setup(static_cast<int>(i) + 1, rows[i], rooms.PlayerIsHost() && !rooms.IsHostAndWaitingForMatch());
        item.ToggleMatchInProgress(std::ranges::count(playing, rows[i].UserId) > 0);
        item.result->OnStopWatchClick.Once(this, &UIRoomPage::OnRankStopwatchClicked);
        for (const ChatManager::ChatMessageInfo& message : rooms.GetChatMessages())
            if (message.userId == rows[i].UserId) item.chatRoot->ReceivedChatMessage(message.messageId, false);
    }
    choices.ShowAgain(ResultRows());
}

void UIRoomPage::OnRankStopwatchClicked(int score) {
    choices.Toggle(ResultRows(), score);
}

std::vector<Ref<UIRewardInfo>> UIRoomPage::ResultRows() const {
    std::vector<Ref<UIRewardInfo>> rows;
    for (const Ref<UIPlayerInfoItem>& item : playerInfoItems)
        if (item->UserData().State == Status::Reward) rows.push_back(item->result);
    return rows;
}

void UIRoomPage::OnUserHasJoined(int before, int now) {
    const GameAudioManager* sounds = GameAudioManager::Instance.Get();
    if (now > before && sounds && !sounds->IsPlayingSound("opponent_counter")) GameSounds::Play("opponent_counter");
}

Routine UIRoomPage::PlayResults() {
    for (const Ref<UIPlayerInfoItem>& item : playerInfoItems) item->ToggleVisibility(false);
    co_await NextFrame();
    for (const Ref<UIPlayerInfoItem>& item : playerInfoItems) {
        item->ToggleVisibility(true);
        item->PlayRewardAnim();
        GameSounds::Play("menu_rew_players");
        co_await Seconds(0.15f);
    }
}

// Where they play

void UIRoomPage::ShowTier(const ChallengeTierInfo& tier) {
    isInitializingScroller = true;
    if (tier.gameMode != mode) {
        mode = tier.gameMode;
        TiersScroller->InitForRoom(ConfigurationHandlers::Current().TiersConfigs->TiersConfigByID, mode, tier.tierId);
        ShowMode();
    } else {
        TiersScroller->MoveTo(tier.tierId);
    }
    isInitializingScroller = false;
}

/// The host has buttons; the others read what he chose.
void UIRoomPage::ShowMode() {
    const bool isRush = mode == GameplayTypes::rush, mayChoose = Rooms().PlayerIsHost() && RushGameplayTypeConfig::IsRushEnabled();
    modes->SetActive(mayChoose);
    FakeBtClassic->SetActive(!mayChoose && !isRush);
    FakeBtRush->SetActive(!mayChoose && isRush);
    for (const auto& [button, isChosen] : {std::pair(BtPlayClassic, !isRush), std::pair(BtPlayRush, isRush)}) {
        button->SetInteractable(!isChosen);
        button->Get<ButtonLook>()->SetLook(isChosen ? "yellow" : "blue");
    }
}

void UIRoomPage::ChooseMode(GameplayTypes chosen) {
    if (!UIManager::IsInputValid() || Rooms().IsHostAndWaitingForMatch() || chosen == mode) return;
    GameSounds::Play("click");
    TakeMode(chosen);
}

void UIRoomPage::TakeMode(GameplayTypes chosen) {
    const size_t place = static_cast<size_t>(std::max(0, TiersScroller->scrollerController->GetActualItemIdx()));
    ShowTier({.gameMode = chosen});
    const std::vector<int>& tiers = TiersScroller->tierEntries();  // the same land, if it has this mode
    if (tiers.empty()) return;
    const size_t same = std::min(place, tiers.size() - 1);
    TiersScroller->MoveTo(tiers[same]);
    SendScrollerIndexChanged(static_cast<int>(same));
}

void UIRoomPage::SendScrollerIndexChanged(int idx) {
    const std::vector<int>& tiers = TiersScroller->tierEntries();
    if (!Rooms().HasRoom() || !Rooms().PlayerIsHost() || isInitializingScroller) return;
    if (idx < 0 || idx >= static_cast<int>(tiers.size())) return;
    Rooms().SendChangeTier(tiers[static_cast<size_t>(idx)]);
    ShowStatus(Rooms().GetCurrentMatchStatus());
}

// The match

bool UIRoomPage::CanPlay() const {
    const FriendsChallenges& rooms = Rooms();
    return rooms.HasRoom() && rooms.PlayerIsHost() && rooms.RoomOccupiedSeatsAmount() > 1 && !rooms.GetCurrentTierInfo().isComingSoon;
}

void UIRoomPage::ShowStatus(FriendsChallenges::MatchStatus status) {
    const bool isWaiting = status == room_status_changed::waiting_to_start, isPlaying = status == room_status_changed::playing;
    const bool isHost = Rooms().PlayerIsHost();
    btPlayNow->SetActive(!isWaiting && !isPlaying && CanPlay());
    matchInProgressGo->SetActive(isPlaying);
    waitsForHost->SetActive(!isHost && !isWaiting && !isPlaying);
    BackButton->SetActive(!(isWaiting && isHost));
    const bool mayTurn = isHost && !isWaiting;
    for (const Ref<SceneObject>& arrow : {TiersScroller->btScrollLeft, TiersScroller->btScrollRight})
        if (arrow) arrow->Get<Button>()->SetInteractable(mayTurn);
    TiersScroller->scrollerController->SetEnabled(mayTurn);
    if (isWaiting) UIManager::Instance->Hide<UIInviteFriendsPopup>();
}

void UIRoomPage::Signal_OnBtPlayRelease() {
    if (!UIManager::IsInputValid() || Rooms().IsHostAndWaitingForMatch() || !Rooms().PlayerIsHost()) return;
    GameSounds::Play("click");
    Rooms().RequestRoomMatchStart();
    btPlayNow->SetActive(false);
}

void UIRoomPage::Signal_OnEmptyUserReleased() {
    if (!UIManager::IsInputValid() || Rooms().GetCurrentMatchStatus() == room_status_changed::waiting_to_start) return;
    GameSounds::Play("click");
    UIManager::Instance->Show<UIInviteFriendsPopup>();
}

void UIRoomPage::ToggleRoomAccessibility(bool isPublic) {
    GameSounds::Play("click");
    Rooms().ChangeAccessibility(!isPublic);
}

// Chat

void UIRoomPage::SendChat(ChatIDs id, ChatCategories category) {
    ChatManager::Instance()->SendRoomChat(id, category);
}

ChatCategories UIRoomPage::GetDefaultChatCategory() const {
    return Rooms().PlayerIsHost() ? ChatCategories::chat_host_room : ChatCategories::chat_room;
}

void UIRoomPage::ShowChat(const ChatManager::ChatMessageInfo& message) {
    for (const Ref<UIPlayerInfoItem>& item : playerInfoItems)
        if (item->UserData().UserId == message.userId) item->chatRoot->ReceivedChatMessage(message.messageId, true);
}

// Leaving

void UIRoomPage::Signal_OnBtExitRelease() {
    if (Rooms().IsHostAndWaitingForMatch()) return;
    const auto quit = [self = Ref<UIRoomPage>(this)] {
        if (self) self->QuitRoom();
    };
    // To stay is the main answer, as whenever the game asks whether to leave.
    UIFeedbackButtonsPopup::SetupAndShow("friends_challenge_leave_room_sure", "menu_no", "menu_yes", {}, quit, true);
}

void UIRoomPage::QuitRoom() {
    if (!BackButton->IsActive()) return;
    BackButton->SetActive(false);
    GameStatus::Instance()->IsStartedPlaying = false;
    Rooms().LeaveCurrentRoom(golf::room_leave::quit);
    Start(LeaveSoon());
}

/// A match that the server has just begun would still come.
Routine UIRoomPage::LeaveSoon() {
    const float longest = ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue("maxExitTierTime", 0.5f);
    co_await Seconds(std::min(longest, GolfNetworkManager::Instance()->GetRawRTTinSecond()));
    if (GameStatus::Instance()->IsStartedPlaying) co_return;
    if (GameStatus::Instance()->IsInReward()) {
        Rooms().HasLeftResults = true;
        GameStatus::Instance()->QuitGameInstantly(true);
    } else {
        UIManager::Instance->Show("UISocialPage");
    }
    UIManager::Instance->Show<UIFooter>();
}
