#include "social/rooms/FriendsChallenges.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "core/platform/PluginsUtils.h"
#include "core/time/TimeManager.h"
#include "customization/equipment/CustomizationDataHolder.h"
#include "engine/storage/Settings.h"
#include "gameplay/match/Match.h"
#include "matchview/matchmaking/UIMatchmaking.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/heartbeat/Heartbeat.h"
#include "net/link/BaseCallbackHandler.h"
#include "net/login/GolfLoginFlow.h"
#include "net/login/OnDisconnect.h"
#include "net/session/ServerProperties.h"
#include "protocol/Message.h"
#include "social/friends/FriendNotices.h"
#include "social/friends/FriendsManager.h"
#include "social/profile/StrangerUsersManager.h"
#include "social/rooms/ChallengesNotifications.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/popups/WaitSign.h"
#include "ui/screens/UIManager.h"

using golf::req;
using golf::room_response;
using golf::room_status_changed;

REGISTER(FriendsChallenges) {}

namespace {

class OnRoom final : public BaseCallbackHandler {
public:
    OnRoom() {
        RegisterEvent<req::room_response>(&OnRoom::Responded);
        RegisterEvent<req::room_status_changed>(&OnRoom::Changed);
        RegisterEvent<req::room_start_match_request>(&OnRoom::StartRequested);
    }

private:
    void Responded(const golf::room_response& told) {
        if (FriendsChallenges* rooms = FriendsChallenges::Instance()) rooms->OnResponse(told);
    }
    void Changed(const golf::room_status_changed& told) {
        if (FriendsChallenges* rooms = FriendsChallenges::Instance()) rooms->OnStatus(told);
    }
    void StartRequested(const golf::room_start_match_request& asked) {
        const FriendsChallenges* rooms = FriendsChallenges::Instance();
        if (rooms && rooms->HasRoom() && rooms->RoomId() == asked.room_pid) rooms->OnStartRequested(asked.user_id);
    }
};
CALLBACK_HANDLER(OnRoom)

const std::string& OwnId() {
    return PlayerData::Instance()->Id();
}

/// What the player chose last for rooms of his own.
enum class Privacy { NotChosen, Public, Private };
std::string PrivacyKey() {
    return OwnId() + "_room_accessibility";
}

/// Out of a match that runs, if there is one. False when the player was in the menus.
bool QuitMatch() {
    if (GameStatus::Instance()->IsOffgame()) return false;
    GameStatus::Instance()->QuitGame(false, false);
    return true;
}

/// The player as the others will see him.
golf::golf_player Customization() {
    const PlayerData& player = *PlayerData::Instance();
    return {.display_name = player.CoreDetails->DisplayName,
            .level = player.ActivityDetails->Level(),
            .equipped_items = CustomizationDataHolder::AsMessage()};
}

int ClientVersion() {
    return ConfigurationManager::GetClientVersionId(GolfNetworkManager::CLIENT_VERSION);
}

}  // namespace

ChallengeTierInfo ChallengeTierInfo::Of(int tierId) {
    const TierConfig* tier = ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(tierId);
    if (!tier) return {.tierId = tierId};
    return {tierId, tier->GameplayType, tier->isComingSoonInChallenge, tier};
}

void FriendsChallenges::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IFriendRooms>(this);
}

static void TellWhoLeft(const std::string& userId, const char* textKey) {
    if (userId == OwnId()) return;
    if (auto* notices = GolfNotification::NotificationsManager::Instance())
        notices->EnqueueNotification(std::make_shared<SomebodyLeftNotifData>(userId, textKey));
}

/// Who looks for opponents sees no invitation any more: those that still wait are neither shown nor turned down.
static void ForgetWaitingNotices() {
    using enum GolfNotification::NotificationType;
    auto* notices = GolfNotification::NotificationsManager::Instance();
    if (notices) notices->RemoveWaiting([](const auto& notice) { return notice.Type == FriendOnline || notice.Type == FriendChallange; });
}

void FriendsChallenges::OnStart() {
    UIMatchmaking::Opened.Do(this, ForgetWaitingNotices);
    if (ChatManager* chat = ChatManager::Instance()) {
        chat->OnRoomChatMessageReceived.Add(this, &FriendsChallenges::OnChatMessage);
        UIMatchmaking::Opened.Add(chat, &ChatManager::OnMatchCreation);
    }
    if (Match* match = Match::Instance()) {
        match->ResultsChanged.Add(this, &FriendsChallenges::UpdateLastMatchResults);
        match->PlayerLeft.Do(this, [this](const PlayerLeftInfo& one) {
            if (HasRoom() && GameStatus::Instance()->IsPlayingMatches()) TellWhoLeft(one.longUserId, "friends_challenge_left_match");
        });
    }
    OnDisconnect::SessionEnded.Once(this, &FriendsChallenges::OnSessionEnded);
    if (GolfLoginFlow* login = GolfLoginFlow::Instance()) login->LoggedOut.Once(this, &FriendsChallenges::OnSessionEnded);
}

void FriendsChallenges::OnSessionEnded() {
    LeaveCurrentRoom(golf::room_leave::quit);
    Clear();
}

// The room

int FriendsChallenges::RoomOccupiedSeatsAmount() const {
    return static_cast<int>(std::ranges::count(seats, Seat::Occupied, &Seat::CurrentState));
}

bool FriendsChallenges::IsUserInRoom(const std::string& userId) const {
    return std::ranges::count(seats, userId, &Seat::UserId) > 0;
}

bool FriendsChallenges::HasJoined(const std::string& userId) const {
    return std::ranges::any_of(seats, [&](const Seat& seat) { return seat.CurrentState == Seat::Occupied && seat.UserId == userId; });
}

bool FriendsChallenges::PlayerIsHost() const {
    return !HasRoom() || hostId == OwnId();
}

bool FriendsChallenges::CanTryToJoinIntoFriendRoom(const FriendData& someone) const {
    return !HasRoom() && someone.StatusDetails.roomDetails.has_value();
}

bool FriendsChallenges::IsHostAndWaitingForMatch() const {
    return HasRoom() && PlayerIsHost() && matchStatus == room_status_changed::waiting_to_start;
}

void FriendsChallenges::Clear() {
    Wait(false);
    if (HasRoom()) UIManager::Instance->Hide<UIFeedbackMessage>();
    roomId.clear();
    hostId.clear();
    isPrivate = false;
    seats.clear();
    playingUsers.clear();
    chatMessages.clear();
    invitation = {};
    tierId = tierIdSentToServer = 1;
    matchTimeOut = -1;
    choseToPlayMatch = false;
    usersJoinedCount = 1;
    ClearLastMatchResults();
    matchStatus = room_status_changed::none;
    OnMatchStatusChanged.Raise(matchStatus);
}

bool FriendsChallenges::ArePublicRoomsEnabled() {
    return ServerProperties::publicRoomsAreEnabled.value_or(true);
}

// Inviting

void FriendsChallenges::Challenge(const std::vector<std::string>& userIds) {
    if (!userIds.empty()) Challenged.Raise();
    if (HasRoom()) return InviteUser(userIds);
    matchStatus = room_status_changed::init;
    toInvite = userIds;
    GolfNetworkManager::Send(golf::Message<req::room_create>({.friend_id = userIds.empty() ? "" : userIds.front()}));
}

void FriendsChallenges::ChallengeFriendsOnline(const std::vector<std::string>& userIds) {
    UIManager::Instance->HideAll<UIPopup>();
    Challenge(userIds);
    UIManager::Instance->Show("UIRoomPage");
}

void FriendsChallenges::OnCreated(bool success, const std::string& room) {
    if (HasRoom()) return;
    const auto friends = std::exchange(toInvite, std::nullopt);
    if (!success) {
        if (UIManager::Instance->FindShown("UIRoomPage")) UIManager::Instance->Show("UISocialPage");
        return UIFeedbackMessage::Say("friend_not_challengeable_title");
    }
    roomId = room;
    if (!friends) return LeaveCurrentRoom(golf::room_leave::quit);  // as the player has done meanwhile
    hostId = OwnId();
    const bool wasPrivate = Settings::Player().GetInt(PrivacyKey()) == static_cast<int>(Privacy::Private);
    seats = {{Seat::Occupied, hostId}};
    InviteUser(*friends);
    if (wasPrivate || !ArePublicRoomsEnabled() || !ServerProperties::publicRoomAsDefault.value_or(true)) SendChangeRoomAccessibility(true);
}

void FriendsChallenges::InviteUser(const std::vector<std::string>& userIds) {
    if (!HasRoom() || (isPrivate && !PlayerIsHost())) return;
    for (const std::string& userId : userIds) {
        if (userId.empty() || IsUserInRoom(userId)) continue;
        seats.push_back({Seat::Reserved, userId});
        GolfNetworkManager::Send(golf::Message<req::room_invite_request>(
            {.host_id = hostId,
             .room_pid = roomId,
             .friend_id = userId,
             .sender_id = OwnId(),
             .type = PlayerIsHost() ? golf::room_invite_request::challenge : golf::room_invite_request::invite_to_join}));
    }
    NotifyUsersStatusUpdated();
}

void FriendsChallenges::ChangeAccessibility(bool makePrivate) {
    if (!HasRoom() || !PlayerIsHost()) return;
    Settings::Player().SetInt(PrivacyKey(), static_cast<int>(makePrivate ? Privacy::Private : Privacy::Public));
    SendChangeRoomAccessibility(makePrivate);
}

void FriendsChallenges::SendChangeRoomAccessibility(bool makePrivate) {
    isPrivate = makePrivate;
    GolfNetworkManager::Send(golf::Message<req::room_status_changed>(
        {.room_pid = roomId, .accessibility = makePrivate ? room_status_changed::private_room : room_status_changed::public_room}));
    RoomChanged.Raise();
}

// Joining

void FriendsChallenges::TryToJoinIntoFriendRoom(const FriendData& someone) {
    const std::optional<RoomDetails>& room = someone.StatusDetails.roomDetails;
    if (!room) return;
    const RoomInviteData* shown = ChallengesNotifications::Instance() ? ChallengesNotifications::Instance()->ShownInvite() : nullptr;
    const bool wasChallenged = shown && shown->InviteType == RoomInviteData::CHALLENGE && shown->SenderId == someone.CoreDetails.Id;
    RespondToRoomInvite({room->RoomId, room->HostId, OwnId(), someone.CoreDetails.Id,
                         wasChallenged ? RoomInviteData::CHALLENGE : RoomInviteData::FRIEND_JOINED},
                        true, 1);
}

void FriendsChallenges::RespondToRoomInvite(const RoomInviteData& invite, bool accept, int tier) {
    GolfNetworkManager::Send(
        golf::Message<req::room_invite_response>({.accept = accept,
                                                  .room_pid = invite.RoomId,
                                                  .user_id = OwnId(),
                                                  .type = static_cast<golf::room_invite_response::type_enum>(invite.InviteType + 1)}));
    if (!accept) return;
    invitation = invite;
    tierOfInvitation = tier;
    Wait(true);
    if (ChallengesNotifications* notices = ChallengesNotifications::Instance()) {
        notices->ClearChallengesForRoom(invite.RoomId);
        notices->ClearChallengesForFriend(invite.SenderId);
    }
}

/// Seconds that the player waits for an answer.
static float Patience() {
    constexpr float longest = 10;
    const GeneralConfigHandler& values = *ConfigurationHandlers::Current().GeneralConfigs;
    return values.GetBoolValue("roomInviteResponseTimeOutEnabled", false) ? values.GetFloatValue("roomInviteResponseTimeOutSeconds", 5)
                                                                          : longest;
}

/// Input is blocked until the answer comes, but never for long.
void FriendsChallenges::Wait(bool on) {
    if (on == (waitsUntil >= 0)) return;
    waitsUntil = on ? TimeManager::time() + Patience() : -1;
    waiting = on ? InputBlock::Hold() : InputBlock();
    if (on) WaitSign::Show();
}

void FriendsChallenges::OnFrame() {
    if (waitsUntil >= 0 && TimeManager::time() >= waitsUntil) Wait(false);
}

void FriendsChallenges::OnInviteAnswered(room_response::result_enum result) {
    Wait(false);
    const RoomInviteData asked = std::exchange(invitation, {});
    if (asked.RoomId.empty()) return;
    if (result == room_response::success) return Enter(asked, tierOfInvitation);

    const std::shared_ptr<FriendData> sender = FriendsManager::Instance() ? FriendsManager::Instance()->GetFriend(asked.SenderId) : nullptr;
    if (sender && sender->StatusDetails.roomDetails && sender->StatusDetails.roomDetails->RoomId == asked.RoomId) {
        sender->StatusDetails.roomDetails.reset();
        FriendsManager::Instance()->FriendChanged.Raise(*sender);
    }
    if (result == room_response::not_accessible || result == room_response::room_full)
        return UIFeedbackMessage::Say("friends_challenge_room_full");

    // That room is gone. When both had asked each other, he has come here; else the player opens another one for him.
    if (HasJoined(asked.HostId)) return;
    QuitMatch();
    LeaveCurrentRoom(golf::room_leave::quit);
    Challenge({asked.HostId});
    UIManager::Instance->Show("UIRoomPage");
    GolfNotification::NotificationsManager::Instance()->EnqueueNotification(std::make_shared<ChallengeSentNotifData>(asked.HostId));
}

void FriendsChallenges::Enter(const RoomInviteData& invite, int tier) {
    const bool comesFromMatch = QuitMatch();
    LeaveCurrentRoom(golf::room_leave::quit_for_another_room);
    roomId = invite.RoomId;
    hostId = invite.HostId;
    tierId = tierIdSentToServer = std::max(1, tier);
    RoomChanged.Raise();
    if (!comesFromMatch) UIManager::Instance->Show("UIRoomPage");  // otherwise the menus open with it
}

void FriendsChallenges::LeaveCurrentRoom(golf::room_leave::reason_enum reason) {
    toInvite.reset();
    if (!HasRoom()) return;
    GolfNetworkManager::Send(golf::Message<req::room_leave>({.room_pid = roomId, .user_id = OwnId(), .reason = reason}));
    Clear();
}

// What the server says

void FriendsChallenges::OnResponse(const room_response& response) {
    switch (response.type) {
        case room_response::room_create: return OnCreated(response.result == room_response::success, response.room_pid);
        case room_response::room_invite_response: return OnInviteAnswered(response.result);
        case room_response::room_invite_request:
            if (response.result == room_response::invalid && UIManager::Instance->FindShown("UIRoomPage"))
                UIFeedbackMessage::Say("friend_not_challengeable_title");
            return;
        case room_response::room_start_match_request:
            if (response.result == room_response::match_aborted) OnRoomStartMatchAborted();
            return;
        default: return;
    }
}

void FriendsChallenges::OnStatus(const room_status_changed& status) {
    if (!HasRoom() || status.room_pid != roomId) return;
    if (status.room_status != room_status_changed::none) UpdateMatchStatus(status.room_status);
    if (!status.host_id.empty() && status.host_id != hostId) {
        const std::string last = std::exchange(hostId, status.host_id);
        std::erase_if(seats, [&](const Seat& seat) { return seat.UserId == last; });
        TellWhoLeft(last, PlayerIsHost() ? "friends_challenge_you_are_host" : "friends_challenge_host_left");
    }
    if (status.tier_id >= 0) {
        tierId = tierIdSentToServer = status.tier_id;
        OnTierIdUpdated.Raise(GetCurrentTierInfo());
    }
    if (status.countdown > 0) {
        const double late = GolfNetworkManager::Instance()->GetRawRTT();
        matchTimeOut = PluginsUtils::GetNativeRealtimeSinceStartup() + (status.countdown - late) / 1000;
        OnStartRequested(hostId);
    }
    if (status.accessibility != room_status_changed::not_changed) isPrivate = status.accessibility == room_status_changed::private_room;
    playingUsers = status.playing_users;
    if (!status.joined_users.empty() || !status.invited_users.empty()) UpdateUsersStatus(status.joined_users, status.invited_users);
    FilterChatMessages();
    RoomChanged.Raise();
}

void FriendsChallenges::UpdateMatchStatus(MatchStatus status) {
    if (status == matchStatus) return;
    matchStatus = status;
    OnMatchStatusChanged.Raise(status);
    if (status == room_status_changed::waiting_to_start && GameStatus::Instance()->IsInReward())
        GameStatus::Instance()->QuitGameInstantly(true);
    if (status == room_status_changed::playing && std::exchange(choseToPlayMatch, false)) StartMatch();
}

/// Those who are invited again keep their place, but aren't here.
void FriendsChallenges::UpdateUsersStatus(const std::vector<std::string>& joined, const std::vector<std::string>& invited) {
    const auto put = [&](const std::string& userId, Seat::State state) {
        const auto seat = std::ranges::find(seats, userId, &Seat::UserId);
        if (seat == seats.end())
            seats.push_back({state, userId});
        else
            seat->CurrentState = state;
    };
    for (const std::string& userId : joined) put(userId, Seat::Occupied);
    for (const std::string& userId : invited) put(userId, Seat::Reserved);
    std::erase_if(seats, [&](const Seat& seat) {
        if (std::ranges::count(joined, seat.UserId) > 0 || std::ranges::count(invited, seat.UserId) > 0) return false;
        TellWhoLeft(seat.UserId, seat.CurrentState == Seat::Occupied ? "friends_challenge_left_room" : "friends_challenge_declined");
        return true;
    });
    FilterLastMatchResults();
    NotifyUsersStatusUpdated();
    AskForNames();
}

/// Friends of friends may sit here, too.
void FriendsChallenges::AskForNames() {
    StrangerUsersManager* strangers = StrangerUsersManager::Instance();
    std::vector<std::string> ids;
    for (const Seat& seat : seats) ids.push_back(seat.UserId);
    const std::vector<std::string> unknown = strangers ? strangers->GetUsersWithMissingDetails(ids) : std::vector<std::string>();
    if (unknown.empty()) return;
    strangers->RequestDetailsForUsers(unknown, [self = Ref<FriendsChallenges>(this)] {
        if (self) self->RoomChanged.Raise();
    });
}

/// The player sits beside him.
static void ForgetNoticesOf(const std::string& userId) {
    if (ChallengesNotifications* challenges = ChallengesNotifications::Instance()) challenges->ClearChallengesForFriend(userId);
    if (FriendsManager* friends = FriendsManager::Instance()) friends->FriendsNotifs().ClearFriendOnlineForFriend(userId);
}

void FriendsChallenges::NotifyUsersStatusUpdated() {
    const int joined = RoomOccupiedSeatsAmount(), before = std::exchange(usersJoinedCount, joined);
    OnUserHasJoined.Raise(before, joined);
    if (joined > before)
        for (const Seat& seat : seats)
            if (seat.CurrentState == Seat::Occupied && seat.UserId != OwnId()) ForgetNoticesOf(seat.UserId);
    RoomChanged.Raise();
}

// The match

void FriendsChallenges::SendChangeTier(int tier) {
    if (tier == tierId || !HasRoom()) return;
    tierId = tier;
    if (ChallengeTierInfo::Of(tier).isComingSoon) return;
    tierIdSentToServer = tier;
    GolfNetworkManager::Send(golf::Message<req::room_status_changed>({.room_pid = roomId, .tier_id = tier}));
}

void FriendsChallenges::RequestRoomMatchStart() const {
    if (!HasRoom() || !PlayerIsHost()) return;
    GolfNetworkManager::Send(golf::Message<req::room_start_match_request>({.room_pid = roomId,
                                                                           .user_id = OwnId(),
                                                                           .player_customization = Customization(),
                                                                           .session_id = PlayerData::Instance()->SessionId,
                                                                           .client_version = ClientVersion()}));
}

void FriendsChallenges::OnStartRequested(const std::string& userId) const {
    if (ChallengesNotifications* notices = ChallengesNotifications::Instance()) notices->OnRoomStartMatchReceived(roomId, userId);
}

void FriendsChallenges::RespondToRoomMatchStart(bool accept) {
    matchTimeOut = -1;
    choseToPlayMatch = accept;
    GolfNetworkManager::Send(golf::Message<req::room_start_match_response>({.accept = accept,
                                                                            .player_customization = Customization(),
                                                                            .session_id = PlayerData::Instance()->SessionId,
                                                                            .client_version = ClientVersion()}));
}

void FriendsChallenges::OnRoomStartMatchAborted() {
    const bool hasDeclinedToo = !PlayerIsHost() && !choseToPlayMatch && matchTimeOut < 0;
    // The countdown answers for the player when it ends: nobody was here to see it.
    const bool wasAway = matchTimeOut >= 0 && PluginsUtils::GetNativeRealtimeSinceStartup() > matchTimeOut;
    matchTimeOut = -1;
    choseToPlayMatch = false;
    if (!HasRoom()) return;
    if (!hasDeclinedToo) UIFeedbackMessage::Say(wasAway ? "friends_challenge_missed" : "friends_challenge_everybody_declined");
    OnStartMatchAborted.Raise(PlayerIsHost());
}

void FriendsChallenges::StartMatch() {
    const ChallengeTierInfo tier = ChallengeTierInfo::Of(tierIdSentToServer);
    Match& match = *Match::Instance();
    match.LastMatchRoomId = roomId;
    match.CurrentSelectedTierId = tier.tierId;
    GameStatus::Instance()->SelectedGameplayType = tier.gameMode;
    GameStatus::Instance()->IsMatchWithAllBots = false;
    UIManager::Instance->Show<UIMatchmaking>();
}

// Its results

bool FriendsChallenges::ShowResults() {
    if (!HasRoom()) return false;
    const Match& match = *Match::Instance();
    if (match.LastMatchRoomId == roomId && match.LastMatchResults) {
        lastMatchResults = match.LastMatchResults;
        FilterLastMatchResults();
    }
    UIManager::Instance->Show("UIRoomPage");
    return true;
}

void FriendsChallenges::ClearLastMatchResults() {
    lastMatchResults.reset();
    quittedPlayers.clear();
}

/// Others have finished, or a shootout is decided.
void FriendsChallenges::UpdateLastMatchResults() {
    if (!lastMatchResults) return;
    lastMatchResults = Match::Instance()->LastMatchResults;
    FilterLastMatchResults();
    RoomChanged.Raise();
}

/// Whoever has left the room doesn't come back into them.
void FriendsChallenges::FilterLastMatchResults() {
    if (!lastMatchResults) return;
    std::erase_if(lastMatchResults->Ranks, [&](const PlayerInRankData& rank) {
        const std::string& userId = rank.PlayerLongUserId;
        const bool hasLeft = std::ranges::count(quittedPlayers, userId) > 0 || !rank.Player || !IsUserInRoom(userId);
        if (hasLeft) quittedPlayers.push_back(userId);
        return hasLeft;
    });
}

// Chat

void FriendsChallenges::OnChatMessage(const ChatManager::ChatMessageInfo& message) {
    const auto last = std::ranges::find(chatMessages, message.userId, &ChatManager::ChatMessageInfo::userId);
    if (last == chatMessages.end())
        chatMessages.push_back(message);
    else
        *last = message;
}

void FriendsChallenges::FilterChatMessages() {
    std::erase_if(chatMessages, [&](const ChatManager::ChatMessageInfo& message) {
        return !HasJoined(message.userId) || std::ranges::count(playingUsers, message.userId) > 0;
    });
}
