#include "protocol/Message.h"
#include "server/Exchange.h"
#include "server/rewards/Deals.h"
#include "server/rewards/FreeBonus.h"

/// The day has changed under the player, or while the link was down: a game that goes on with its match reads no deals in the session's
/// state.
static void SendNewDeals(ServerCore& server, Client& client) {
    Deals deals(server, client.player);
    if (!client.MayHaveMissed(golf::req::update_shop_cards)) deals.OnHeard();
    deals.Renew();
    if (!deals.BeginToTell()) return;
    golf::req cards = golf::Message(golf::req::shop_cards);
    cards.shop_card_data = deals.ClubDeals();
    client.Send(cards);
    golf::req offers = golf::Message(golf::req::update_shop_cards);
    offers.shop_deal_status_data = deals.DailyDeals();
    client.Send(offers);
}

static void SendDailyBonus(ServerCore& server, Client& client) {
    if (!FreeBonus(server, client.player).GiveOfDay()) return;
    client.Send(golf::Message(golf::req::trigger_daily_bonus));
}

EXCHANGE(ping) {
    const golf::ping& ping = request.ping_data.OrDefault();
    client.ConfirmSeen(static_cast<std::uint32_t>(ping.last_server_msg));
    if (ping.player_rtt > 0 && ping.player_rtt < 10000) client.roundTrip = ping.player_rtt;
    client.SendPang(ping.id);
    SendNewDeals(server, client);
    SendDailyBonus(server, client);
}
