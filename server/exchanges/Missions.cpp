// Missions, their big chest, and achievements.
#include "server/rewards/Missions.h"

#include "server/Exchange.h"
#include "server/rewards/Achievements.h"

static golf::req Answer(golf::req::type_enum type) {
    golf::req answer;
    answer.type = type;
    return answer;
}

EXCHANGE(get_missions_request) {
    golf::req answer = Answer(golf::req::get_missions_response);
    answer.get_missions_response_data = Missions(server, client.player).Status();
    client.Send(answer);
}

EXCHANGE(score_mission_request) {
    const golf::score_mission_request& score = request.score_mission_request_data.OrDefault();
    golf::req answer = Answer(golf::req::score_mission_response);
    answer.score_mission_response_data = Missions(server, client.player).Score(score.slot_id, score.value);
    client.Send(answer);
}

EXCHANGE(replace_mission_request) {
    golf::req answer = Answer(golf::req::replace_mission_response);
    answer.replace_mission_response_data = Missions(server, client.player).Replace(request.replace_mission_request_data.OrDefault());
    client.Send(answer);
}

EXCHANGE(claim_mission_request) {
    golf::req answer = Answer(golf::req::claim_mission_response);
    answer.claim_mission_response_data = Missions(server, client.player).Claim(request.claim_mission_request_data.OrDefault().slot_id);
    client.Send(answer);
}

EXCHANGE(new_achievements) {
    golf::req answer = Answer(golf::req::new_achievement_response);
    answer.new_achievement_response_data = Achievements(client.player, server.sheets).Reach(request.achievement_id);
    client.Send(answer);
}

EXCHANGE(achievement_reward_request) {
    golf::req answer = Answer(golf::req::achievement_reward_response);
    answer.achievement_reward_response_data = Achievements(client.player, server.sheets).Collect(request.achievement_id);
    client.Send(answer);
}
