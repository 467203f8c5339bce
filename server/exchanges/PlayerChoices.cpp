// What the player chose on the device and finds again at the next login. None of these requests has an answer.
#include "protocol/Player.h"
#include "protocol/Settings.h"
#include "server/Exchange.h"

EXCHANGE(update_equipped_items) {
    client.player.state.equipped_items = request.update_equipped_items_data;
}
EXCHANGE(tutorial_shown) {
    client.player.state.tutorial_data = request.tutorial_shown_data;
}
EXCHANGE(update_settings) {
    client.player.state.settings = request.update_settings_request_data.OrDefault().settings;
}
