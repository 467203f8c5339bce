#pragma once

#include <optional>
#include <string>
#include <vector>

#include "chat/ChatManager.h"
#include "config/GameplayTypes.h"
#include "config/player/FriendData.h"
#include "core/scene/Manager.h"
#include "gameplay/match/MatchResults.h"
#include "menu/doors/FriendRooms.h"
#include "protocol/Rooms.h"
#include "ui/popups/InputBlock.h"

struct TierConfig;

/// An invitation into a room. On the wire its type is one higher.
struct RoomInviteData {
    enum InviteTypes { CHALLENGE, INVITE_TO_JOIN, FRIEND_JOINED };

    std::string RoomId, HostId, UserId;  // who is invited
    std::string SenderId;                // the host, or a member of a public room
    InviteTypes InviteType = CHALLENGE;
};

struct Seat {
    enum State { Reserved, Occupied };  // invited, joined

    State CurrentState = Reserved;
    std::string UserId;
};

struct ChallengeTierInfo {
    int tierId = 1;
    GameplayTypes gameMode = GameplayTypes::standard;
    bool isComingSoon = false;
    const TierConfig* tierData = nullptr;

    static ChallengeTierInfo Of(int tierId);
};

/// The room in which the player meets friends before a match. The server leads it; this mirrors what it told last.
class FriendsChallenges final : public Manager<FriendsChallenges>, public IFriendRooms {
public:
    static constexpr size_t NUM_SEATS_PER_ROOM = 6;
    using MatchStatus = golf::room_status_changed::status_enum;

    // The room. Empty texts and lists without one.
    bool HasRoom() const override { return !roomId.empty(); }
    const std::string& RoomId() const { return roomId; }
    const std::string& RoomHostId() const { return hostId; }
    bool RoomIsPrivate() const { return isPrivate; }
    static bool ArePublicRoomsEnabled();
    const std::vector<Seat>& RoomSeats() const { return seats; }
    int RoomOccupiedSeatsAmount() const;
    /// Invited or joined.
    bool IsUserInRoom(const std::string& userId) const;
    bool HasJoined(const std::string& userId) const;
    MatchStatus GetCurrentMatchStatus() const { return matchStatus; }
    ChallengeTierInfo GetCurrentTierInfo() const { return ChallengeTierInfo::Of(tierId); }
    const std::vector<std::string>& GetPlayingUsers() const { return playingUsers; }
    /// The last one of each member.
    const std::vector<ChatManager::ChatMessageInfo>& GetChatMessages() const { return chatMessages; }
    /// Of the last match of this room; only those who are still here.
    const MatchResultsData* GetLastMatchResults() const { return lastMatchResults ? &*lastMatchResults : nullptr; }
    /// When the match begins, on the clock that runs since the device was switched on; -1 while none is about to.
    double GetMatchRequestTimeOut() const { return HasRoom() ? matchTimeOut : -1; }

    // What the player may do. True without a room, unless said otherwise.
    bool PlayerIsHost() const;
    bool CanInteractWithFriend(const std::string& userId) const { return !IsUserInRoom(userId); }
    /// False inside a room, and for a friend who isn't in one.
    bool CanTryToJoinIntoFriendRoom(const FriendData& someone) const;
    bool IsHostAndWaitingForMatch() const override;
    bool IsMatchPlaying() const override { return HasRoom() && matchStatus == golf::room_status_changed::playing; }

    // What the player does
    /// Into the player's room, which is made if need be. Show UIRoomPage after it.
    void Challenge(const std::vector<std::string>& userIds);
    /// The same from anywhere: what is open closes, and the room shows.
    void ChallengeFriendsOnline(const std::vector<std::string>& userIds);
    void TryToJoinIntoFriendRoom(const FriendData& someone);
    void RespondToRoomInvite(const RoomInviteData& invite, bool accept, int tier);
    void RequestRoomMatchStart() const;
    void RespondToRoomMatchStart(bool accept);
    void SendChangeTier(int tier);
    void ChangeAccessibility(bool makePrivate);
    void LeaveCurrentRoom(golf::room_leave::reason_enum reason);
    /// At a session's start, too: the server has let the player go.
    void Clear();

    // The results of a match
    bool ShowResults() override;
    void ClearLastMatchResults() override;
    bool HasLeftResults = false;  // and with them the match: the menus open with the friends

    /// Asked to join, and the server hasn't answered yet: its invitations mean nothing new.
    const std::string& LastRoomId() const { return invitation.RoomId; }

    Event<> Challenged;   // friends were asked into the player's room
    Event<> RoomChanged;  // seats, host, privacy, names, who is playing
    Event<const ChallengeTierInfo&> OnTierIdUpdated;
    Event<MatchStatus> OnMatchStatusChanged;
    Event<bool> OnStartMatchAborted;  // whether the player is the host
    Event<int, int> OnUserHasJoined;  // how many there were, and are

    // From the server
    void OnResponse(const golf::room_response& response);
    void OnStatus(const golf::room_status_changed& status);
    void OnStartRequested(const std::string& userId) const;

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void OnSessionEnded();
    void InviteUser(const std::vector<std::string>& userIds);
    void OnCreated(bool success, const std::string& room);
    void OnInviteAnswered(golf::room_response::result_enum result);
    void Enter(const RoomInviteData& invite, int tier);
    void UpdateMatchStatus(MatchStatus status);
    void UpdateUsersStatus(const std::vector<std::string>& joined, const std::vector<std::string>& invited);
    void NotifyUsersStatusUpdated();
    void AskForNames();
    void SendChangeRoomAccessibility(bool makePrivate);
    void StartMatch();
    void OnRoomStartMatchAborted();
    void OnChatMessage(const ChatManager::ChatMessageInfo& message);
    void UpdateLastMatchResults();
    void FilterLastMatchResults();
    void FilterChatMessages();
    void Wait(bool on);

    std::string roomId, hostId;
    bool isPrivate = false;
    std::vector<Seat> seats;
    std::vector<std::string> playingUsers;
    std::vector<ChatManager::ChatMessageInfo> chatMessages;
    int tierId = 1, tierIdSentToServer = 1;  // a tier that comes later is shown, and not told
    MatchStatus matchStatus = golf::room_status_changed::none;
    double matchTimeOut = -1;
    bool choseToPlayMatch = false;
    int usersJoinedCount = 1;
    std::optional<MatchResultsData> lastMatchResults;
    std::vector<std::string> quittedPlayers;

    // What the player waits for
    std::optional<std::vector<std::string>> toInvite;  // as soon as the room is made; none when the player waits for no room
    RoomInviteData invitation;                         // that was accepted
    int tierOfInvitation = 1;
    double waitsUntil = -1;  // of the game's time
    InputBlock waiting;
};
