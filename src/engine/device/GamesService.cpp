/*
 * Plays the platform's games service in memory. The connection and the switches decide whether a
 * call works; results are reported through Services::Tell, and a refused call changes no
 * achievement or score.
 */
#include "engine/device/GamesService.h"

#include <algorithm>

void GamesServiceStandIn::Connect(bool silently, Done done) {
    // A connection once made stays, even when this way of connecting is switched off.
    connected = connected || (silently ? connectsSilently : connects);
    Services::Tell(done, delay, connected);
}

void GamesServiceStandIn::ShowAchievements(std::function<void()> dismissed) {
    achievementScreens++;
    connected = connected && leavesConnected;
    Services::Tell(dismissed, delay);
}

void GamesServiceStandIn::ShowLeaderboards(std::function<void()> dismissed) {
    leaderboardScreens++;
    Services::Tell(dismissed, delay);
}

void GamesServiceStandIn::RevealAchievement(std::string id, Done done) {
    // emplace leaves an id that is already there alone, so revealing doesn't take progress back to
    // 0.
    if (CanWork()) achievements.emplace(std::move(id), 0);
    Services::Tell(done, delay, CanWork());
}

void GamesServiceStandIn::UnlockAchievement(std::string id, Done done) {
    ProgressAchievement(std::move(id), 100, std::move(done));
}

void GamesServiceStandIn::ProgressAchievement(std::string id, int progress, Done done) {
    if (CanWork()) {
        int& reached = achievements[std::move(id)];
        // Progress never falls: 25 after 40 leaves 40.
        reached = std::max(reached, progress);
    }
    Services::Tell(done, delay, CanWork());
}

void GamesServiceStandIn::ReportScore(std::string leaderboard, int64_t score, Done done) {
    // The latest score replaces the one before, also when it is lower.
    if (CanWork()) scores[std::move(leaderboard)] = score;
    Services::Tell(done, delay, CanWork());
}
