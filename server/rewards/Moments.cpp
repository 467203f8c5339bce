#include "server/rewards/Moments.h"

#include <charconv>

std::int64_t Moments::Of(const Player& player, const std::string& name) {
    std::int64_t moment = 0;
    if (auto found = player.records.find(name); found != player.records.end())
        std::from_chars(found->second.data(), found->second.data() + found->second.size(), moment);
    return moment;
}

void Moments::Set(Player& player, const std::string& name, std::int64_t moment) {
    player.records[name] = std::to_string(moment);
}
