#include "server/rewards/Moments.h"

#include <algorithm>
#include <charconv>

#include "server/ServerCore.h"
#include "server/rewards/FreeBonus.h"
#include "server/rewards/LuckyShot.h"
#include "server/rewards/TimedBoxes.h"

std::int64_t Moments::Of(const Player& player, const std::string& name) {
    std::int64_t moment = 0;
    if (auto found = player.records.find(name); found != player.records.end())
        std::from_chars(found->second.data(), found->second.data() + found->second.size(), moment);
    return moment;
}

void Moments::Set(Player& player, const std::string& name, std::int64_t moment) {
    player.records[name] = std::to_string(moment);
}

void Moments::BringUpToDate(ServerCore& server, const Player& player, golf::session_state& state) {
    Player now = player;
    for (golf::free_bonus& bonus : state.free_bonus_status) bonus = FreeBonus(server, now).State(bonus.type);
    state.user_timed_bags = TimedBoxes(now, server.sheets, server.WallClock()).Slots();
    state.lucky_shot_status = LuckyShot(server, now).Status();
}
