#include "engine/device/GamesService.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"

REGISTER(GamesServiceStandIn) {
    Field("connected", &GamesServiceStandIn::connected);
    Field("connects", &GamesServiceStandIn::connects);
    Field("connectsSilently", &GamesServiceStandIn::connectsSilently);
    Field("succeeds", &GamesServiceStandIn::succeeds);
    Field("leavesConnected", &GamesServiceStandIn::leavesConnected);
    Field("delay", &GamesServiceStandIn::delay);
}

std::unique_ptr<GamesService> GamesService::MakeStandIn() {
    return std::make_unique<GamesServiceStandIn>();
}

namespace {
void Tell(GamesService::Done done, bool succeeded, float delay) {
    Services::Answer(
        [done = std::move(done), succeeded] {
            if (done) done(succeeded);
        },
        delay);
}
}  // namespace

void GamesServiceStandIn::Connect(bool silently, Done done) {
    connected = connected || (silently ? connectsSilently : connects);
    Tell(std::move(done), connected, delay);
}

void GamesServiceStandIn::ShowAchievements(std::function<void()> dismissed) {
    achievementScreens++;
    connected = connected && leavesConnected;
    Tell(
        [dismissed = std::move(dismissed)](bool) {
            if (dismissed) dismissed();
        },
        true, delay);
}

void GamesServiceStandIn::ShowLeaderboards(std::function<void()> dismissed) {
    leaderboardScreens++;
    Tell(
        [dismissed = std::move(dismissed)](bool) {
            if (dismissed) dismissed();
        },
        true, delay);
}

void GamesServiceStandIn::RevealAchievement(std::string id, Done done) {
    if (CanWork()) achievements.emplace(std::move(id), 0);
    Tell(std::move(done), CanWork(), delay);
}

void GamesServiceStandIn::UnlockAchievement(std::string id, Done done) {
    ProgressAchievement(std::move(id), 100, std::move(done));
}

void GamesServiceStandIn::ProgressAchievement(std::string id, int progress, Done done) {
    if (CanWork()) {
        int& reached = achievements[std::move(id)];
        reached = std::max(reached, progress);
    }
    Tell(std::move(done), CanWork(), delay);
}

void GamesServiceStandIn::ReportScore(std::string leaderboard, int64_t score, Done done) {
    if (CanWork()) scores[std::move(leaderboard)] = score;
    Tell(std::move(done), CanWork(), delay);
}
