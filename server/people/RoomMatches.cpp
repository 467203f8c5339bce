// How the members of a room begin a match, and come back from it.
#include <algorithm>

#include "server/Client.h"
#include "server/ServerCore.h"
#include "server/Tier.h"
#include "server/match/Round.h"
#include "server/match/Rounds.h"
#include "server/people/Cast.h"
#include "server/people/Rooms.h"

using golf::req;
using golf::room_response;
using golf::room_status_changed;

namespace {

constexpr double LateAnswers = 2;  // seconds

}  // namespace

void Rooms::SetStatus(Room& room, room_status_changed::status_enum status) {
    room.status = status;
    room.statusSince = server.Now();
    room.hasNews = true;
}

/// The host's game waits for an answer in any case.
void Rooms::AskForMatch(Client& client, const golf::room_start_match_request& wish) {
    Room* room = Find(wish.room_pid);
    const bool mayStart = room && room->host == client.player.Id() && room->status == room_status_changed::init && room->playing.empty() &&
                          room->Here().size() > 1 && Tier::Find(server.sheets, room->tier)->isForRooms;
    if (mayStart) return CountDown(*room);
    Respond(client, room_response::room_start_match_request, room_response::match_aborted, wish.room_pid);
    if (room) room->hasNews = true;
}

void Rooms::CountDown(Room& room) {
    SetStatus(room, room_status_changed::waiting_to_start);
    room.countdowns++;
    for (Member& member : room.members) {
        member.playsAlong = IsCast(member.id) ? std::optional(true) : std::nullopt;
        member.knowsCountdown = false;
    }
}

void Rooms::AnswerStart(const Client& client, const golf::room_start_match_response& answer) {
    Room* room = RoomOf(client.player.Id());
    if (room && room->status == room_status_changed::waiting_to_start) room->Find(client.player.Id())->playsAlong = answer.accept;
}

void Rooms::CheckMatch(Room& room) {
    if (room.status == room_status_changed::waiting_to_start) {
        const auto mayCome = [](const Member& member) { return member.isHere && member.playsAlong.value_or(true); };
        if (std::ranges::count_if(room.members, mayCome) < 2) return Abort(room);
        const bool haveAllAnswered =
            std::ranges::all_of(room.members, [](const Member& member) { return !member.isHere || member.playsAlong.has_value(); });
        if (haveAllAnswered || server.Now() - room.statusSince >= Countdown + LateAnswers) Play(room);
        return;
    }
    if (room.status != room_status_changed::playing) return;
    const auto hasFinished = [&](const std::string& one) { return !rounds.IsPlaying(one); };
    if (std::erase_if(room.playing, hasFinished) > 0) room.hasNews = true;
    if (!room.playing.empty()) return;
    SetStatus(room, room_status_changed::init);
}

void Rooms::Abort(Room& room) {
    for (const std::string& one : room.Here())
        if (Client* client = server.Find(one))
            Respond(*client, room_response::room_start_match_request, room_response::match_aborted, room.id);
    SetStatus(room, room_status_changed::init);
}

void Rooms::Play(Room& room) {
    std::vector<Client*> players;
    std::vector<std::string> cast;
    for (const Member& member : room.members) {
        if (!member.isHere || !member.playsAlong.value_or(false)) continue;
        Client* client = server.Find(member.id);
        if (!client)
            cast.push_back(member.id);
        else if (client->IsConnected())
            players.push_back(client);
    }
    if (players.empty() || players.size() + cast.size() < 2) return Abort(room);
    SetStatus(room, room_status_changed::playing);
    room.playing = cast;
    for (const Client* client : players) room.playing.push_back(client->player.Id());
    TellStatus(room);  // the games wait for their match from now on
    rounds.BeginAmongFriends(*Tier::Find(server.sheets, room.tier), players, cast, room.id);
}
