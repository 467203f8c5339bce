// Missions, their big chest, and achievements.
#include "server/rewards/Missions.h"

#include "server/Exchange.h"
#include "server/rewards/Achievements.h"

EXCHANGE(get_missions_request) {
    golf::req answer = golf::Message(golf::req::get_missions_response);
    answer.get_missions_response_data = Missions(server, client.player).Status();  // a new player has none
    client.Send(answer);
}

EXCHANGE(score_mission_request) {
    const golf::score_mission_request& score = request.score_mission_request_data.OrDefault();
    client.Send(golf::Message<golf::req::score_mission_response>(Missions(server, client.player).Score(score.slot_id, score.value)));
}

EXCHANGE(replace_mission_request) {
    client.Send(golf::Message<golf::req::replace_mission_response>(
        Missions(server, client.player).Replace(request.replace_mission_request_data.OrDefault())));
}

EXCHANGE(claim_mission_request) {
    client.Send(golf::Message<golf::req::claim_mission_response>(
        Missions(server, client.player).Claim(request.claim_mission_request_data.OrDefault().slot_id)));
}

EXCHANGE(new_achievements) {
    client.Send(
        golf::Message<golf::req::new_achievement_response>(Achievements(client.player, server.sheets).Reach(request.achievement_id)));
}

EXCHANGE(achievement_reward_request) {
    client.Send(
        golf::Message<golf::req::achievement_reward_response>(Achievements(client.player, server.sheets).Collect(request.achievement_id)));
}
