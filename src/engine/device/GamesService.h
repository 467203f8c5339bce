#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/device/Services.h"

/// The platform's own games service: achievements and leaderboards outside the game.
class GamesService : public OutsideService {
public:
    using StandIn = class GamesServiceStandIn;

    using Done = std::function<void(bool succeeded)>;

    /// False on a device without such a service.
    virtual bool IsThere() const = 0;
    virtual bool IsConnected() const = 0;
    /// Silently: without any screen; fails when the player would have to be asked.
    virtual void Connect(bool silently, Done done) = 0;
    virtual void Disconnect() = 0;
    virtual void ShowAchievements(std::function<void()> dismissed) = 0;
    virtual void RevealAchievement(std::string id, Done done) = 0;
    virtual void UnlockAchievement(std::string id, Done done) = 0;
    virtual void ProgressAchievement(std::string id, int progress, Done done) = 0;
    virtual void ShowLeaderboards(std::function<void()> dismissed) = 0;
    virtual void ReportScore(std::string leaderboard, int64_t score, Done done) = 0;
};

class GamesServiceStandIn final : public GamesService {
public:
    using Interface = GamesService;

    bool connected = false;
    bool connects = false;  // when the player is asked; a desktop has no such service
    bool connectsSilently = false;
    bool succeeds = true;         // everything else
    bool leavesConnected = true;  // false: the player signs out on the achievements screen
    float delay = 0;

    std::map<std::string, int> achievements;  // progress by id; 100 when unlocked, 0 when only revealed
    std::map<std::string, int64_t> scores;
    int achievementScreens = 0, leaderboardScreens = 0;

    bool IsThere() const override { return connected || connects || connectsSilently; }
    bool IsConnected() const override { return connected; }
    void Connect(bool silently, Done done) override;
    void Disconnect() override { connected = false; }
    void ShowAchievements(std::function<void()> dismissed) override;
    void RevealAchievement(std::string id, Done done) override;
    void UnlockAchievement(std::string id, Done done) override;
    void ProgressAchievement(std::string id, int progress, Done done) override;
    void ShowLeaderboards(std::function<void()> dismissed) override;
    void ReportScore(std::string leaderboard, int64_t score, Done done) override;

private:
    bool CanWork() const { return connected && succeeds; }
};
