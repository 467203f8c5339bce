// The piggy bank: how full it is, and what was in it.
#include "protocol/Message.h"
#include "server/Exchange.h"
#include "server/rewards/PiggyBanks.h"

EXCHANGE(get_piggy_status) {
    PiggyBanks bank(server, client.player);
    golf::req answer = golf::Message(golf::req::piggy_status_response);
    answer.piggy_status_response_data.Make();
    if (bank.IsOpen()) answer.piggy_status_response_data->piggy_bank = bank.Status();
    client.Send(answer);
}

EXCHANGE(claim_piggy) {
    PiggyBanks(server, client.player).Open(client);
}
