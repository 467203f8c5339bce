#include "protocol/Player.h"
#include "server/Exchange.h"

static golf::user_data ProfileOf(const golf::session_state& state) {
    return {
        .user_id = state.user_id,
        .display_name = state.user_display_name,
        .level = state.user_level,
        .games_played = state.games_won + state.loss_streak,
        .games_won = state.games_won,
        .country_code = state.country_code,
        .total_winnings = state.user_coins,
        .win_streak = state.win_streak,
        .loss_streak = state.loss_streak,
        .xp = state.user_xp,
        .equipped_items = state.equipped_items,
        .best_win_streak = state.best_win_streak,
    };
}

EXCHANGE(user_info_request) {
    golf::req answer;
    answer.type = golf::req::user_info_response;
    golf::user_info_result& result = answer.user_info_response_data.Make();
    result.result = golf::user_info_result::failure;
    const std::string& id = request.user_info_request_data;
    auto other = id == client.player.Id() ? std::optional(client.player) : client.server.players.FindById(id);
    if (other) {
        result.result = golf::user_info_result::success;
        result.user_data = ProfileOf(other->state);
    }
    client.Send(answer);
}
