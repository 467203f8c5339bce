#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/scene/Manager.h"
#include "menu/doors/GamesPlatform.h"
#include "net/heartbeat/OutsideScreen.h"

/// The platform's own games service, where the player's achievements can be seen outside the game.
class GolfSocialPlatformManager final : public Manager<GolfSocialPlatformManager>, public IGamesPlatform {
public:
    /// At the start, unless the player was signed out the last time.
    void PreloaderLogin();

    void RevealAchievement(const std::string& id);
    void ReportScore(const std::string& leaderboard, int64_t score);

    bool IsThere() const override;
    bool IsLoggedIn() const override;
    void ShowAchievementsUI() override;
    void UnlockAchievement(const std::string& id, Confirmed confirmed) override;
    void ProgressAchievement(const std::string& id, float percent, Confirmed confirmed) override;

    void OnWake() override;

private:
    void LogIn(std::function<void(bool)> done);
    using Screen = std::shared_ptr<std::optional<OutsideScreen>>;
    Screen GiveScreen();
    Routine TakeBack(Screen screen);
};
