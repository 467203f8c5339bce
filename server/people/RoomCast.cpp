// What the server's own people do in rooms: they come when they are invited, talk, and invite players themselves.
#include <algorithm>
#include <random>

#include "protocol/Message.h"
#include "server/Client.h"
#include "server/ServerCore.h"
#include "server/Tier.h"
#include "server/match/Rounds.h"
#include "server/people/Cast.h"
#include "server/people/Friends.h"
#include "server/people/Rooms.h"

using golf::req;
using golf::room_status_changed;

namespace {

double Between(std::mt19937& random, double shortest, double longest) {
    return std::uniform_real_distribution(shortest, longest)(random);
}

/// The last land that is open to the player.
int TierFor(const ServerCore& server, const Player& player) {
    int chosen = 1;
    for (const Tier& tier : Tier::All(server.sheets))
        if (tier.levelNeeded <= player.state.user_level && tier.isForRooms) chosen = tier.id;
    return chosen;
}

}  // namespace

bool Rooms::IsCast(const std::string& userId) const {
    return Cast::Find(server.sheets, userId).has_value();
}

/// Who is here mostly comes; nobody says no.
void Rooms::ConsiderInvitation(const Room& room, const std::string& person) {
    constexpr int oneInSoManyStaysAway = 5;
    const bool comes = std::uniform_int_distribution(1, oneInSoManyStaysAway)(server.random) > 1;
    if (!comes || !friends.IsOnline(person)) return;
    server.Later(Between(server.random, 1.5, 4), [this, roomId = room.id, person] {
        Room* stillOpen = Find(roomId);
        const Member* member = stillOpen ? stillOpen->Find(person) : nullptr;
        if (member && !member->isHere && !RoomOf(person)) Join(*stillOpen, person);
    });
}

/// One answer to what players say, and never two at once.
void Rooms::Reply(const Room& room) {
    server.Later(Between(server.random, 1, 3), [this, roomId = room.id] {
        constexpr double pause = 4;  // seconds
        constexpr int phrases = 6, firstPhrase = 151, category = 44, firstOfHost = 161, categoryOfHost = 55;
        Room* stillOpen = Find(roomId);
        if (!stillOpen || server.Now() - stillOpen->lastLine < pause) return;
        std::vector<std::string> speakers = stillOpen->Here();
        std::erase_if(speakers, [&](const std::string& one) { return !IsCast(one) || std::ranges::count(stillOpen->playing, one) > 0; });
        if (speakers.empty()) return;
        stillOpen->lastLine = server.Now();
        const std::string& speaker = speakers[std::uniform_int_distribution<size_t>(0, speakers.size() - 1)(server.random)];
        const int phrase = std::uniform_int_distribution(0, phrases - 1)(server.random);
        const bool isHost = speaker == stillOpen->host;
        req message = golf::Message<req::room_chat_message>({.user_id = speaker,
                                                             .message_type = (isHost ? firstOfHost : firstPhrase) + phrase,
                                                             .message_category = isHost ? categoryOfHost : category});
        Tell(*stillOpen, message);
    });
}

/// As hosts they begin one match, when a player has come and looked around. Then they leave the room to the players.
void Rooms::LeadAsCast(Room& room) {
    constexpr double beforeMatch = 6, afterMatch = 15, patience = 30, lookAround = 240;  // seconds
    if (!IsCast(room.host) || room.status != room_status_changed::init) return;
    const double now = server.Now();
    double lastCame = 0;
    bool hasPlayers = false, isInviting = false;
    for (const Member& member : room.members) {
        if (IsCast(member.id)) continue;
        hasPlayers |= member.isHere;
        isInviting |= !member.isHere && now - member.since < patience;
        lastCame = std::max(lastCame, member.since);
    }
    if (hasPlayers && room.countdowns == 0 && now - lastCame > beforeMatch) return CountDown(room);
    const bool isWaiting = hasPlayers || isInviting || now - room.statusSince < (room.everInvited.empty() ? lookAround : patience);
    const bool saysGoodbye = room.countdowns > 0 && now - room.statusSince > afterMatch;
    if (isWaiting && !saysGoodbye) return;
    const bool isUnanswered = room.countdowns == 0 && !room.everInvited.empty();
    std::vector<std::string> cast = room.Here();
    std::erase_if(cast, [this](const std::string& one) { return !IsCast(one); });
    for (const std::string& one : cast) Remove(room, one);
    if (!isUnanswered || cast.empty()) return;
    // They go on elsewhere, where they can be found. The invitation stood on the player's screen until now.
    Room& next = Open(cast.front());
    next.tier = room.tier;
    for (const std::string& one : cast)
        if (one != next.host) Join(next, one);
}

void Rooms::Visit(const std::string& player, int turn) {
    constexpr double interval = 5 * 60, busyInterval = 30;  // seconds
    const Client* client = server.Find(player);
    if (!doesCastInvite || !client || !client->isSignedIn || visits[player] != turn) return;
    const bool isBusy = !client->IsConnected() || rounds.Of(*client) || RoomOf(player);
    std::vector<std::string> free;
    for (const std::string& one : Friends::IdsOf(server, client->player))
        if (IsCast(one) && friends.IsOnline(one) && !RoomOf(one)) free.push_back(one);
    constexpr size_t host = 0, companion = 1;
    const bool comes = !isBusy && free.size() > companion;
    if (comes) {
        std::ranges::shuffle(free, server.random);
        std::stable_partition(free.begin() + companion, free.end(),
                              [&](const std::string& one) { return Cast::FaceOf(one) != Cast::FaceOf(free[host]); });
        Room& room = Open(free[host]);
        room.tier = TierFor(server, client->player);
        Join(room, free[companion]);
        if (turn % 2 == 1) InviteInto(room, player, free[host]);  // else he finds them in his list
    }
    const int next = comes ? ++visits[player] : turn;
    server.Later(comes ? interval : busyInterval, [this, player, next] { Visit(player, next); });
}
