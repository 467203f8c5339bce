#include "services/games/GolfSocialPlatformManager.h"

#include <cmath>

#include "engine/device/GamesService.h"
#include "engine/storage/Settings.h"
#include "net/heartbeat/OutsideScreen.h"

REGISTER(GolfSocialPlatformManager) {}

namespace {

GamesService& Service() {
    return Services::Get<GamesService>();
}

void RememberWhetherToSkipLogin() {
    Settings::Player().SetInt("SkipGooglePlayLogin", !Service().IsConnected());
}

}  // namespace

void GolfSocialPlatformManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IGamesPlatform>(this);
}

bool GolfSocialPlatformManager::IsThere() const {
    return Service().IsThere();
}
bool GolfSocialPlatformManager::IsLoggedIn() const {
    return Service().IsConnected();
}

void GolfSocialPlatformManager::PreloaderLogin() {
    if (!IsLoggedIn() && !Settings::Player().GetInt("SkipGooglePlayLogin")) LogIn({});
}

/// Without any question first; then the player is asked, on a screen of the platform.
void GolfSocialPlatformManager::LogIn(std::function<void(bool)> done) {
    const auto end = [done = std::move(done), screen = GiveScreen()](bool isSignedIn) {
        screen->reset();
        RememberWhetherToSkipLogin();
        if (done) done(isSignedIn);
    };
    Service().Connect(true, [end](bool isSignedIn) { isSignedIn ? end(true) : Service().Connect(false, end); });
}

GolfSocialPlatformManager::Screen GolfSocialPlatformManager::GiveScreen() {
    const auto screen = std::make_shared<std::optional<OutsideScreen>>(std::in_place);
    Start(TakeBack(screen));
    return screen;
}

/// From a service that doesn't answer. On a phone the game stands still while the service has the screen, and no second counts.
Routine GolfSocialPlatformManager::TakeBack(Screen screen) {
    constexpr float longest = 10;  // seconds
    co_await Seconds(longest);
    screen->reset();
}

void GolfSocialPlatformManager::ShowAchievementsUI() {
    const auto show = [self = Ref<GolfSocialPlatformManager>(this), wasLoggedIn = IsLoggedIn()](bool isSignedIn) {
        if (!isSignedIn || !self) return;
        Service().ShowAchievements([self, wasLoggedIn, screen = self->GiveScreen()] {
            screen->reset();
            RememberWhetherToSkipLogin();
            if (self && !wasLoggedIn && self->IsLoggedIn()) self->SignedIn.Raise();
        });
    };
    IsLoggedIn() ? show(true) : LogIn(show);
}

static GamesService::Done Confirm(IGamesPlatform::Confirmed confirmed) {
    return [confirmed = std::move(confirmed)](bool succeeded) {
        if (succeeded && confirmed) confirmed();
    };
}

void GolfSocialPlatformManager::UnlockAchievement(const std::string& id, Confirmed confirmed) {
    if (IsLoggedIn()) Service().UnlockAchievement(id, Confirm(std::move(confirmed)));
}

void GolfSocialPlatformManager::RevealAchievement(const std::string& id) {
    if (IsLoggedIn()) Service().RevealAchievement(id, {});
}

void GolfSocialPlatformManager::ReportScore(const std::string& leaderboard, int64_t score) {
    if (IsLoggedIn()) Service().ReportScore(leaderboard, score, {});
}

void GolfSocialPlatformManager::ProgressAchievement(const std::string& id, float percent, Confirmed confirmed) {
    const int whole = static_cast<int>(std::floor(percent));
    if (IsLoggedIn() && whole > 0) Service().ProgressAchievement(id, whole, Confirm(std::move(confirmed)));
}
