// Links the player's account with a social identity.
#include "protocol/Message.h"
#include "protocol/Session.h"
#include "server/Exchange.h"
#include "server/people/SignIn.h"

EXCHANGE(upgrade_guest_request) {
    const golf::upgrade_guest& asked = request.upgrade_guest_request_data.OrDefault();
    const std::string& identity = asked.facebook_token.empty() ? asked.apple_grant_code : asked.facebook_token;
    PlayerStore& players = server.players;
    const std::optional<Player> owner = identity.empty() ? std::nullopt : players.FindByToken(identity);
    const std::string account = owner ? owner->Id() : client.player.Id();

    golf::req answer = golf::Message(golf::req::upgrade_guest_response);
    golf::upgrade_guest_result& result = answer.upgrade_guest_response_data.Make();
    result.result = golf::upgrade_guest_result::not_eligible;
    if (owner) {
        result.result_details = account == client.player.Id() ? "same_domain_account_linked" : "domain_account_linked";
    } else if (!identity.empty()) {
        result.result = golf::upgrade_guest_result::success;
        players.AddToken(identity, account);
        if (!asked.facebook_token.empty()) SignIn::Introduce(server, client.player, identity);
    }
    if (!identity.empty()) players.AddToken(result.alternate_token = PlayerStore::RandomText(16), account);
    client.Send(answer);
}
