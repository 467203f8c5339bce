#include "server/Exchange.h"

EXCHANGE(ping) {
    const golf::ping& ping = request.ping_data.OrDefault();
    client.ConfirmSeen(static_cast<std::uint32_t>(ping.last_server_msg));
    if (ping.player_rtt > 0 && ping.player_rtt < 10000) client.roundTrip = ping.player_rtt;
    client.SendPang(ping.id);
}
