#include "server/Exchange.h"

EXCHANGE(ping) {
    const golf::ping& ping = request.ping_data.OrDefault();
    client.ConfirmSeen(static_cast<std::uint32_t>(ping.last_server_msg));
    client.SendPang(ping.id);
}
