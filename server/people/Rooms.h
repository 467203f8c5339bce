#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "protocol/Friends.h"
#include "protocol/Request.h"
#include "protocol/Rooms.h"

class Client;
class Friends;
class Rounds;
class ServerCore;

/// The rooms in which friends meet before a match. Several times a second each room looks at who is there and at its clock, and goes on:
/// nothing waits for a particular message.
class Rooms {
public:
    Rooms(ServerCore& server, Rounds& rounds, Friends& friends) : server(server), rounds(rounds), friends(friends) {}

    // What players ask for
    void Create(Client& client, const golf::room_create& wish);
    void Invite(Client& client, const golf::room_invite_request& invitation);
    void Answer(Client& client, const golf::room_invite_response& answer);
    void Leave(const Client& client, const std::string& roomId);
    void Change(const Client& client, const golf::room_status_changed& wish);
    void AskForMatch(Client& client, const golf::room_start_match_request& wish);
    void AnswerStart(const Client& client, const golf::room_start_match_response& answer);
    void Chat(Client& client, const golf::room_chat_message& line);

    /// The game starts in full, and knows of no room any more.
    void OnFullStart(Client& client);
    /// The game goes on after a lost link, and still shows the room where it was.
    void OnReturn(const Client& client);
    /// Invitations that came while the player was away.
    std::vector<golf::friend_challenge> WaitingFor(const Client& client) const;

    /// The server's own people invite players, too.
    bool doesCastInvite = true;

private:
    static constexpr double Countdown = 8;  // seconds, before a match

    struct Member {
        std::string id;
        bool isHere = false;  // or only invited
        double since = 0;     // when he came, or was invited
        std::optional<bool> playsAlong;
        bool knowsCountdown = false;
    };
    struct Room {
        std::string id, host;
        int tier = 1;
        bool isPrivate = false;
        std::vector<Member> members;
        std::vector<std::string> everInvited, playing;
        golf::room_status_changed::status_enum status = golf::room_status_changed::init;
        double statusSince = 0;
        bool hasNews = false;  // that the members must hear
        double quietUntil = 0;
        int countdowns = 0;     // so far, with a match or without
        double lastLine = -10;  // of the cast

        Member* Find(const std::string& userId);
        std::vector<std::string> Here() const;
    };

    // Rooms.cpp: who is in which room
    Room* Find(const std::string& roomId);
    Room* RoomOf(const std::string& userId);
    Room& Open(const std::string& host, const std::string& roomId = "");  // a new one
    void InviteInto(Room& room, const std::string& userId, const std::string& sender);
    void Join(Room& room, const std::string& userId);
    void Remove(Room& room, const std::string& userId);
    void Tick();
    void CheckMembers(Room& room);
    void TellStatus(Room& room);
    void TellFriends(const Room& room) const;
    void Tell(const Room& room, const golf::req& message, const std::string& butNot = "") const;
    static void Respond(Client& client, golf::room_response::response_to_enum request, golf::room_response::result_enum result,
                        const std::string& roomId);

    // RoomMatches.cpp: how they play together
    void SetStatus(Room& room, golf::room_status_changed::status_enum status);
    void CountDown(Room& room);
    void CheckMatch(Room& room);
    void Abort(Room& room);
    void Play(Room& room);

    // RoomCast.cpp: what the server's own people do there
    bool IsCast(const std::string& userId) const;
    void ConsiderInvitation(const Room& room, const std::string& person);
    void Reply(const Room& room);
    void LeadAsCast(Room& room);
    /// Challenges a player, or opens a room that he may enter, and does so again and again.
    void Visit(const std::string& player, int turn);

    ServerCore& server;
    Rounds& rounds;
    Friends& friends;
    std::vector<std::unique_ptr<Room>> rooms;
    bool isTicking = false;
    std::map<std::string, int> visits;             // by player: the turn that comes next
    std::map<std::string, std::string> lostSeats;  // by player: the room that he was away from for too long
};
