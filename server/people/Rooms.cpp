// Who is in which room, and what the others hear of it.
#include "server/people/Rooms.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "protocol/Message.h"
#include "server/Client.h"
#include "server/Profile.h"
#include "server/ServerCore.h"
#include "server/Tier.h"
#include "server/match/Rounds.h"
#include "server/people/Friends.h"

using golf::req;
using golf::room_response;
using golf::room_status_changed;

namespace {

constexpr size_t Seats = 6;
constexpr double TickLength = 0.25;   // seconds
constexpr double WaitForAnswer = 60;  // then an invited player's seat is free again
constexpr double WaitForCast = 20;
constexpr double WaitForReturn = 30;  // of a member whose link is gone

}  // namespace

Rooms::Member* Rooms::Room::Find(const std::string& userId) {
    const auto found = std::ranges::find(members, userId, &Member::id);
    return found == members.end() ? nullptr : &*found;
}

std::vector<std::string> Rooms::Room::Here() const {
    std::vector<std::string> here;
    for (const Member& member : members)
        if (member.isHere) here.push_back(member.id);
    return here;
}

Rooms::Room* Rooms::Find(const std::string& roomId) {
    const auto found = std::ranges::find_if(rooms, [&](const auto& room) { return room->id == roomId; });
    return found == rooms.end() ? nullptr : found->get();
}

Rooms::Room* Rooms::RoomOf(const std::string& userId) {
    const auto found = std::ranges::find_if(rooms, [&](const auto& room) {
        const Member* member = room->Find(userId);
        return member && member->isHere;
    });
    return found == rooms.end() ? nullptr : found->get();
}

Rooms::Room& Rooms::Open(const std::string& host, const std::string& roomId) {
    Room& room = *rooms.emplace_back(std::make_unique<Room>());
    room.id = roomId.empty() ? PlayerStore::RandomText(6) : roomId;
    room.host = host;
    room.statusSince = server.Now();
    Join(room, host);
    return room;
}

// What players ask for

void Rooms::Create(Client& client, const golf::room_create& wish) {
    const std::string& id = client.player.Id();
    if (!client.isSignedIn || (!wish.friend_id.empty() && !Friends::CanBeChallenged(server, client.player, wish.friend_id)))
        return Respond(client, room_response::room_create, room_response::invalid, "");
    if (Room* last = RoomOf(id)) Remove(*last, id);
    Room& room = Open(id);
    constexpr double forInvitations = 1;  // seconds: who is missing from a status loses the seat that the game has kept for him
    room.quietUntil = server.Now() + forInvitations;
    Respond(client, room_response::room_create, room_response::success, room.id);
}

void Rooms::Invite(Client& client, const golf::room_invite_request& invitation) {
    const std::string& sender = client.player.Id();
    Room* room = RoomOf(sender);
    const bool mayInvite = room && room->id == invitation.room_pid && (!room->isPrivate || room->host == sender);
    if (!mayInvite || room->members.size() >= Seats || !Friends::CanBeChallenged(server, client.player, invitation.friend_id))
        return Respond(client, room_response::room_invite_request, room_response::invalid, invitation.room_pid);
    if (!room->Find(invitation.friend_id)) InviteInto(*room, invitation.friend_id, sender);
}

void Rooms::InviteInto(Room& room, const std::string& userId, const std::string& sender) {
    room.members.push_back({.id = userId, .since = server.Now()});
    room.everInvited.push_back(userId);
    room.hasNews = true;
    if (IsCast(userId)) return ConsiderInvitation(room, userId);
    Client* here = server.Find(userId);
    if (!here || !here->IsConnected()) return;
    req message = golf::Message(req::room_invite_request);
    golf::room_invite_request& invitation = message.room_invite_request_data.Make();
    invitation.host_id = room.host;
    invitation.room_pid = room.id;
    invitation.friend_id = userId;
    invitation.sender_id = sender;
    invitation.type = sender == room.host ? golf::room_invite_request::challenge : golf::room_invite_request::invite_to_join;
    here->Send(message);
}

void Rooms::Answer(Client& client, const golf::room_invite_response& answer) {
    const std::string& id = client.player.Id();
    const auto respond = [&](room_response::result_enum result) {
        Respond(client, room_response::room_invite_response, result, answer.room_pid);
    };
    Room* room = Find(answer.room_pid);
    if (!answer.accept) {
        if (const Member* member = room ? room->Find(id) : nullptr; member && !member->isHere) Remove(*room, id);
        return;
    }
    if (!room || room->Here().empty()) {
        if (Room* own = RoomOf(id)) TellStatus(*own);  // whoever asked may have come here meanwhile
        return respond(room_response::non_existing);
    }
    const Member* member = room->Find(id);
    const bool isInvited = std::ranges::count(room->everInvited, id) > 0;
    const bool hasFriends =
        std::ranges::any_of(room->Here(), [&](const std::string& one) { return Friends::AreFriends(server, client.player, one); });
    if (!isInvited && (room->isPrivate || !hasFriends)) return respond(room_response::not_accessible);
    if (!member && room->members.size() >= Seats) return respond(room_response::room_full);
    if (Room* last = RoomOf(id); last && last != room) Remove(*last, id);
    respond(room_response::success);
    Join(*room, id);
}

void Rooms::Leave(const Client& client, const std::string& roomId) {
    if (Room* room = Find(roomId); room && room->Find(client.player.Id())) Remove(*room, client.player.Id());
}

void Rooms::OnFullStart(Client& client) {
    constexpr double beforeVisit = 60;  // seconds
    const std::string& id = client.player.Id();
    if (Room* room = RoomOf(id)) Remove(*room, id);
    lostSeats.erase(id);
    server.Later(beforeVisit, [this, id, turn = ++visits[id]] { Visit(id, turn); });
}

void Rooms::OnReturn(const Client& client) {
    const auto lost = lostSeats.extract(client.player.Id());
    if (lost.empty() || RoomOf(lost.key())) return;
    Room* room = Find(lost.mapped());
    if (!room)
        Open(lost.key(), lost.mapped());  // everybody has gone meanwhile
    else if (room->Here().size() < Seats)
        Join(*room, lost.key());
}

void Rooms::Change(const Client& client, const room_status_changed& wish) {
    Room* room = Find(wish.room_pid);
    if (!room || room->host != client.player.Id()) return;
    if (wish.accessibility != room_status_changed::not_changed) {
        room->isPrivate = wish.accessibility == room_status_changed::private_room;
        TellFriends(*room);
    } else if (Tier::Find(server.sheets, wish.tier_id)) {
        room->tier = wish.tier_id;
    }
    room->hasNews = true;
}

void Rooms::Chat(Client& client, const golf::room_chat_message& line) {
    const Room* room = RoomOf(client.player.Id());
    if (!room || !client.MayTalk()) return;
    req message = golf::Message<req::room_chat_message>(line);
    message.room_chat_message_data->user_id = client.player.Id();
    Tell(*room, message, client.player.Id());  // who says it has shown it already
    Reply(*room);
}

std::vector<golf::friend_challenge> Rooms::WaitingFor(const Client& client) const {
    std::vector<golf::friend_challenge> waiting;
    for (const auto& room : rooms) {
        const Member* member = room->Find(client.player.Id());
        if (!member || member->isHere) continue;
        const std::optional<golf::user_data> host = Profile::Find(server, room->host);
        waiting.push_back({.user_id = room->host,
                           .display_name = host ? host->display_name : "",
                           .room_pid = room->id,
                           .host_id = room->host,
                           .type = golf::friend_challenge::challenge});
    }
    return waiting;
}

// Coming and going

void Rooms::Join(Room& room, const std::string& userId) {
    Member* member = room.Find(userId);
    if (!member) member = &room.members.emplace_back(Member{.id = userId});
    member->isHere = true;
    member->since = server.Now();
    if (IsCast(userId)) member->playsAlong = true;
    room.hasNews = true;
    TellFriends(room);
    if (!std::exchange(isTicking, true))
        server.Later(TickLength, [this] { Tick(); });  // not now: it closes rooms that are still being opened
}

/// The next real player is the host, else somebody of the cast. Without any real player a room of theirs is over.
void Rooms::Remove(Room& room, const std::string& userId) {
    std::erase_if(room.members, [&](const Member& member) { return member.id == userId; });
    std::erase(room.playing, userId);
    friends.SetPublicRoom(userId, {});
    room.hasNews = true;
    if (room.host != userId) return;
    std::vector<std::string> here = room.Here();
    std::ranges::stable_partition(here, [&](const std::string& one) { return !IsCast(one); });
    room.host = here.empty() ? "" : here.front();
    TellFriends(room);
}

void Rooms::Tick() {
    for (size_t i = 0; i < rooms.size(); i++) {
        Room& room = *rooms[i];
        CheckMembers(room);
        CheckMatch(room);
        LeadAsCast(room);
        if (room.hasNews && server.Now() >= room.quietUntil) TellStatus(room);
    }
    std::erase_if(rooms, [&](const auto& room) {
        const std::vector<std::string> here = room->Here();
        const bool isOver =
            here.empty() || (!IsCast(room->host) && std::ranges::all_of(here, [&](const auto& one) { return IsCast(one); }));
        if (isOver)
            for (const std::string& one : here) friends.SetPublicRoom(one, {});
        return isOver;
    });
    isTicking = !rooms.empty();
    if (isTicking) server.Later(TickLength, [this] { Tick(); });
}

void Rooms::CheckMembers(Room& room) {
    const double now = server.Now();
    std::vector<std::string> gone;
    for (const Member& member : room.members) {
        const Client* client = server.Find(member.id);
        if (!member.isHere && now - member.since > (IsCast(member.id) ? WaitForCast : WaitForAnswer)) gone.push_back(member.id);
        const bool isAway = client && !client->IsConnected() && now - client->LostAt() > WaitForReturn && !rounds.Of(*client);
        if (!member.isHere || !isAway) continue;
        gone.push_back(member.id);
        lostSeats[member.id] = room.id;
    }
    for (const std::string& one : gone) Remove(room, one);
}

// What is told

/// The game takes what is missing for a change, so everything is said each time; but each countdown once only, also to those who come
/// while it runs.
void Rooms::TellStatus(Room& room) {
    room.hasNews = false;
    req message = golf::Message(req::room_status_changed);
    room_status_changed& status = message.room_status_changed_data.Make();
    status.room_pid = room.id;
    status.room_status = room.status;
    status.host_id = room.host;
    status.tier_id = room.tier;
    for (const Member& member : room.members) (member.isHere ? status.joined_users : status.invited_users).push_back(member.id);
    status.playing_users = room.playing;
    status.accessibility = room.isPrivate ? room_status_changed::private_room : room_status_changed::public_room;
    const double left = room.status == room_status_changed::waiting_to_start ? room.statusSince + Countdown - server.Now() : 0;
    for (Member& member : room.members) {
        Client* client = member.isHere ? server.Find(member.id) : nullptr;
        if (!client) continue;
        status.countdown = left > 0 && !std::exchange(member.knowsCountdown, true) ? static_cast<int>(left * 1000) : 0;
        client->Send(message);
    }
}

void Rooms::TellFriends(const Room& room) const {
    for (const std::string& one : room.Here()) {
        if (room.isPrivate)
            friends.SetPublicRoom(one, {});
        else
            friends.SetPublicRoom(one, golf::friend_public_room_details{.room_pid = room.id, .host_id = room.host});
    }
}

void Rooms::Tell(const Room& room, const req& message, const std::string& butNot) const {
    for (const std::string& one : room.Here())
        if (Client* client = one == butNot ? nullptr : server.Find(one)) client->Send(message);
}

void Rooms::Respond(Client& client, room_response::response_to_enum request, room_response::result_enum result, const std::string& roomId) {
    client.Send(golf::Message<req::room_response>({.type = request, .result = result, .room_pid = roomId}));
}
