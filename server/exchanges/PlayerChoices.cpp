// What the player's device tells and finds again at the next login. None of these requests has an answer.
#include "protocol/Player.h"
#include "protocol/Settings.h"
#include "server/Exchange.h"
#include "server/rewards/Clubs.h"

EXCHANGE(update_equipped_items) {
    const golf::customization_info worn = Clubs::Wearable(client.player, request.update_equipped_items_data.OrDefault(), server.sheets);
    if (!worn.clubs.empty()) client.player.state.equipped_items = worn;
}
EXCHANGE(tutorial_shown) {
    client.player.state.tutorial_data = request.tutorial_shown_data;
}
EXCHANGE(bundles_status) {
    client.player.Remember("content packs", request.bundles_status_data.OrDefault());
}
EXCHANGE(update_settings) {
    client.player.state.settings = request.update_settings_request_data.OrDefault().settings;
}

// Heard, and nothing to do: a round has a clock of its own, the server speaks to nobody in words, and it knows who brought whom.
EXCHANGE(game_timeout_event) {}
EXCHANGE(change_locale_request) {}
EXCHANGE(reward_facebook_referrals) {}
