#include "server/people/Friends.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "protocol/Message.h"
#include "protocol/Settings.h"
#include "server/Client.h"
#include "server/Profile.h"
#include "server/SessionPart.h"
#include "server/people/Cast.h"
#include "server/people/SignIn.h"

using golf::req;

namespace {

/// Somebody of the cast whom all players know.
struct Acquaintance {
    int number = 0;
    enum { Comes, NeverComes, IsRecruit } habit = Comes;
};
constexpr std::array Acquaintances = {
    Acquaintance{3},
    Acquaintance{10},
    Acquaintance{29},
    Acquaintance{44},
    Acquaintance{63},
    Acquaintance{87},
    Acquaintance{402},
    Acquaintance{417},
    Acquaintance{438},
    Acquaintance{811},
    Acquaintance{21, Acquaintance::NeverComes},
    Acquaintance{SignIn::Recruit, Acquaintance::IsRecruit},
};

/// They come in turns, each for a third of the time, so that some are always here.
bool IsHere(const Acquaintance& one, double moment) {
    constexpr double turn = 30 * 60, stay = 10 * 60, shift = 9 * 60;  // seconds
    const auto place = static_cast<double>(&one - Acquaintances.data());
    return one.habit == Acquaintance::Comes && std::fmod(turn + moment + place * shift, turn) < stay + 17 * place;
}

const Acquaintance* Find(const ServerCore& server, const std::string& userId) {
    const std::optional<Cast::Person> person = Cast::Find(server.sheets, userId);
    const auto found = std::ranges::find(Acquaintances, person ? person->number : -1, &Acquaintance::number);
    return found == Acquaintances.end() ? nullptr : &*found;
}

bool HidesPresence(const Player& player) {
    return std::ranges::any_of(player.state.settings, [](const golf::setting& setting) {
        return setting.name == golf::setting::hide_online_status && setting.value.OrDefault().bool_value;
    });
}

}  // namespace

std::vector<Client*> Friends::SignedIn() const {
    std::vector<Client*> all = server.Clients();
    std::erase_if(all, [](const Client* client) { return !client->isSignedIn; });
    return all;
}

// The list

void Friends::OnSignedIn(Client& client) {
    if (!std::exchange(isWatching, true)) {
        online = EverybodyOnline();
        Watch();
    }
    // A newcomer's presence would mean nothing to those who don't have him in their list yet.
    const size_t members = SignIn::Everybody(server).size();
    if (std::exchange(membersTold, members) == members) return;
    for (Client* other : SignedIn())
        if (other != &client && other->IsConnected()) SendList(*other);
}

void Friends::SendList(Client& client) {
    client.Send(golf::Message<req::get_friend_response>(Of(client)));
}

void Friends::SendActivity(Client& client, std::vector<golf::friend_challenge> invitations) {
    constexpr double lately = 90;  // seconds
    req message = golf::Message(req::friends_activity);
    golf::friends_activity& activity = message.friends_activity_data.Make();
    activity.friend_challenge_activity_data = std::move(invitations);
    for (const golf::friend_info& one : Of(client))
        if (!one.is_online && IsOnline(one.user_id, lately))
            activity.friend_online_activity_data.push_back({.user_id = one.user_id, .display_name = one.display_name});
    client.Send(message);
}

std::vector<std::string> Friends::IdsOf(const ServerCore& server, const Player& player) {
    if (SignIn::NetworkId(player).empty()) return {};
    std::vector<std::string> ids = SignIn::Everybody(server);
    std::erase(ids, player.Id());
    for (const Acquaintance& acquaintance : Acquaintances)
        if (acquaintance.habit != Acquaintance::IsRecruit || SignIn::HasRecruited(player))
            ids.push_back(Cast::Get(server.sheets, acquaintance.number).Id());
    return ids;
}

bool Friends::AreFriends(const ServerCore& server, const Player& player, const std::string& userId) {
    return std::ranges::count(IdsOf(server, player), userId) > 0;
}

std::vector<golf::friend_info> Friends::Of(const Client& client) const {
    std::vector<golf::friend_info> friends;
    for (const std::string& id : IdsOf(server, client.player)) friends.push_back(Describe(id));
    if (!SignIn::HasRecruited(client.player)) {
        golf::friend_info& recruit = friends.emplace_back(Describe(Cast::Get(server.sheets, SignIn::Recruit).Id()));
        recruit.user_id.clear();
        recruit.challengeable = false;
    }
    return friends;
}

bool Friends::CanBeChallenged(const ServerCore& server, const Player& player, const std::string& userId) {
    const Acquaintance* acquaintance = Find(server, userId);
    return AreFriends(server, player, userId) && (!acquaintance || acquaintance->habit == Acquaintance::Comes);
}

golf::friend_info Friends::Describe(const std::string& userId) const {
    const golf::user_data profile = Profile::Find(server, userId).value_or(golf::user_data{});
    const Acquaintance* acquaintance = Find(server, userId);
    const std::optional<Player> player = acquaintance ? std::nullopt : server.players.FindById(userId);
    const auto room = publicRooms.find(userId);
    return {.user_id = userId,
            .facebook_id = player ? SignIn::NetworkId(*player) : "network-" + userId,
            .display_name = profile.display_name,
            .level = profile.level,
            .total_winnings = profile.total_winnings,
            .challengeable = !acquaintance || acquaintance->habit == Acquaintance::Comes,
            .is_online = IsOnline(userId),
            .country_code = profile.country_code,
            .public_room_details = room == publicRooms.end() ? golf::Optional<golf::friend_public_room_details>() : room->second,
            .collections_multiplier = profile.collections_multiplier};
}

// Who is here

bool Friends::IsOnline(const std::string& userId, double secondsAgo) const {
    const double moment = server.Now() - secondsAgo;
    if (Cast::Find(server.sheets, userId)) {
        const Acquaintance* one = Find(server, userId);
        return one && (IsHere(*one, moment) || publicRooms.contains(userId));  // nobody leaves company
    }
    constexpr double patience = 30;  // seconds: who comes back over a new link was never away
    const Client* client = server.Find(userId);
    return client && client->isSignedIn && !HidesPresence(client->player) &&
           (client->IsConnected() || moment < client->LostAt() + patience);
}

std::set<std::string> Friends::EverybodyOnline() const {
    std::set<std::string> here;
    for (const Client* client : SignedIn())
        if (IsOnline(client->player.Id())) here.insert(client->player.Id());
    for (const Acquaintance& one : Acquaintances)
        if (const std::string id = Cast::Get(server.sheets, one.number).Id(); IsOnline(id)) here.insert(id);
    return here;
}

void Friends::Watch() {
    constexpr double interval = 1;  // second
    const std::set<std::string> before = std::exchange(online, EverybodyOnline());
    for (const std::string& id : online)
        if (!before.contains(id)) TellPresence(id, true);
    for (const std::string& id : before)
        if (!online.contains(id)) TellPresence(id, false);
    server.Later(interval, [this] { Watch(); });
}

/// To those who are connected: everybody else gets a new list when he comes.
void Friends::TellPresence(const std::string& userId, bool isOnline) {
    const std::optional<golf::user_data> profile = Profile::Find(server, userId);
    if (!profile) return;
    req message;
    message.type = isOnline ? req::friend_online : req::friend_offline;
    if (isOnline)
        message.friend_online_data = golf::friend_online{.user_id = userId, .display_name = profile->display_name};
    else
        message.friend_offline_data = golf::friend_offline{.user_id = userId, .display_name = profile->display_name};
    Tell(userId, message);
}

void Friends::SetPublicRoom(const std::string& userId, const golf::Optional<golf::friend_public_room_details>& room) {
    const auto known = publicRooms.find(userId);
    if (known == publicRooms.end() ? !room : room && known->second == *room) return;
    if (room)
        publicRooms[userId] = *room;
    else
        publicRooms.erase(known);
    req message = golf::Message<req::friend_update_room_details>({.user_id = userId, .public_room_details = room});
    Tell(userId, message);
}

void Friends::Tell(const std::string& about, const req& message) {
    for (Client* client : SignedIn())
        if (client->IsConnected() && client->player.Id() != about) client->Send(message);
}

/// The game takes a choice that is missing for "no".
BEFORE_SESSION(presence) {
    for (const auto choice : {golf::setting::hide_online_status, golf::setting::disable_online_notifications})
        if (std::ranges::count(player.state.settings, choice, &golf::setting::name) == 0)
            player.state.settings.push_back({.name = choice, .value = golf::setting_value{}});
}
