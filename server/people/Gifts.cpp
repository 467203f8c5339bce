#include "server/people/Gifts.h"

#include <algorithm>
#include <random>
#include <vector>

#include "protocol/Message.h"
#include "server/Client.h"
#include "server/Profile.h"
#include "server/SessionPart.h"
#include "server/people/Cast.h"
#include "server/people/Friends.h"
#include "server/people/SignIn.h"
#include "server/rewards/Moments.h"

using golf::gift_action_result;
using golf::gifting_exchange;

namespace {

using Exchanges = std::vector<gifting_exchange>;

std::int64_t Cooldown(const Sheets& sheets) {
    constexpr int day = 24 * 60 * 60;
    return sheets.First("socialConfig").Number("giftCooldown", day);
}

Exchanges::iterator Find(Exchanges& list, const std::string& userId) {
    return std::ranges::find_if(list, [&](const gifting_exchange& one) { return one.other_party.OrDefault().user_id == userId; });
}

/// What was sent is kept with the moment until which no more may go to the same friend. False when that moment hasn't come.
bool Send(Exchanges& sent, const std::string& userId, std::int64_t now, std::int64_t cooldown) {
    const auto last = Find(sent, userId);
    if (last != sent.end() && last->ttl_next > now) return false;
    if (last != sent.end()) sent.erase(last);
    sent.push_back(
        {.other_party = golf::gifting_exchange_party{.user_id = userId}, .ttl_next = static_cast<std::uint32_t>(now + cooldown)});
    return true;
}

void TellWhatIsLeft(Exchanges& sent, std::int64_t now) {
    std::erase_if(sent, [&](const gifting_exchange& one) { return one.ttl_next <= now; });
    for (gifting_exchange& one : sent) one.ttl_next -= static_cast<std::uint32_t>(now);
}

}  // namespace

std::uint32_t Gifts::AmountFor(const Player& player) {
    constexpr int coinsPerLevel = 20, most = 200;
    return static_cast<std::uint32_t>(std::min(coinsPerLevel * player.state.user_level, most));
}

gift_action_result::status_type Gifts::Do(Client& client, const golf::gift_action& action) {
    const std::string& other = action.other_party.OrDefault().user_id;
    golf::session_state& state = client.player.state;
    const bool isGift = action.type == golf::send_gift, isReceived = action.type == golf::consume_gift;
    if (isGift || action.type == golf::send_gift_request) {
        if (!Friends::AreFriends(server, client.player, other)) return gift_action_result::internal_error;
        Exchanges& sent = isGift ? state.last_sent_gifts : state.last_sent_gift_requests;
        if (!Send(sent, other, server.WallClock(), Cooldown(server.sheets))) return gift_action_result::too_soon;
        if (Cast::Find(server.sheets, other))
            GiveAsCast(other, client.player.Id());
        else
            Bring(action.type, client.player.Id(), other);
        return gift_action_result::success;
    }
    Exchanges& received = isReceived ? state.last_received_gifts : state.last_received_gift_requests;
    const auto found = Find(received, other);
    if (found == received.end()) return gift_action_result::already_consumed;
    if (isReceived) client.player.Give(Player::Coins, static_cast<std::int32_t>(found->amount));
    received.erase(found);
    return gift_action_result::success;
}

void Gifts::Bring(golf::gift_action_type type, const std::string& from, const std::string& to) {
    golf::gift_action action{.type = type, .other_party = golf::gifting_exchange_party{.user_id = from}};
    if (const std::optional<golf::user_data> sender = Profile::Find(server, from)) action.other_party->display_name = sender->display_name;
    server.Change(to, [&](Player& player) {
        const bool isGift = type == golf::send_gift;
        if (isGift) action.amount = AmountFor(player);
        Exchanges& received = isGift ? player.state.last_received_gifts : player.state.last_received_gift_requests;
        const auto last = Find(received, from);
        if (!isGift && last != received.end()) received.erase(last);  // to ask once is enough, while coins wait until they are taken
        received.push_back({.other_party = action.other_party, .amount = action.amount});
    });
    Client* here = server.Find(to);
    if (!here || !here->IsConnected()) return;
    golf::req message = golf::Message<golf::req::gift_action_request>(action);
    here->Send(message);
}

/// They give one back, and fulfil what they are asked for.
void Gifts::GiveAsCast(const std::string& person, const std::string& player) {
    const double soon = std::uniform_real_distribution(20.0, 60.0)(server.random);
    server.Later(soon, [this, person, player] {
        Client* client = server.Find(player);
        const std::string lastGift = "gift of " + person;
        if (!client || Moments::Of(client->player, lastGift) + Cooldown(server.sheets) > server.WallClock()) return;
        Moments::Set(client->player, lastGift, server.WallClock());
        Bring(golf::send_gift, person, player);
    });
}

void Gifts::OnSignedIn(Client& client) {
    constexpr double afterLogin = 90;  // seconds
    server.Later(afterLogin, [this, player = client.player.Id()] { Ask(player); });
}

void Gifts::Ask(const std::string& player) {
    constexpr std::int64_t interval = 4 * 60 * 60;
    constexpr const char* lastRequest = "asked for a gift";
    Client* client = server.Find(player);
    if (!client || !client->isSignedIn || !client->IsConnected()) return;
    if (Moments::Of(client->player, lastRequest) + interval > server.WallClock()) return;
    std::vector<std::string> here;
    for (const golf::friend_info& one : friends.Of(*client))
        if (one.is_online && Cast::Find(server.sheets, one.user_id)) here.push_back(one.user_id);
    if (here.empty()) return;
    Moments::Set(client->player, lastRequest, server.WallClock());
    Bring(golf::send_gift_request, here[std::uniform_int_distribution<size_t>(0, here.size() - 1)(server.random)], player);
}

/// The club has a small present each day.
BEFORE_SESSION(gifts) {
    constexpr std::int64_t day = 24 * 60 * 60;
    constexpr const char* lastPresent = "present of the club";
    const Sheets::Row& rules = server.sheets.First("socialConfig");
    if (SignIn::NetworkId(player).empty() || Moments::Of(player, lastPresent) + day > server.WallClock()) return;
    Moments::Set(player, lastPresent, server.WallClock());
    const std::string club = rules.Text("freeGiftUserIdDevelopment");
    Exchanges& received = player.state.last_received_gifts;
    if (Find(received, club) != received.end()) return;
    received.push_back({.other_party = golf::gifting_exchange_party{.user_id = club, .display_name = rules.Text("freeGiftDisplayName")},
                        .amount = Gifts::AmountFor(player)});
}

IN_SESSION_STATE(gifts) {
    TellWhatIsLeft(state.last_sent_gifts, server.WallClock());
    TellWhatIsLeft(state.last_sent_gift_requests, server.WallClock());
}
