#include "net/login/IdSources.h"

#include "core/time/TimeOut.h"
#include "engine/device/SocialNetwork.h"
#include "net/heartbeat/OutsideScreen.h"
#include "net/login/AppleSignInWrapper.h"
#include "net/login/LoginFlow.h"

namespace GolfZoLoginFlow::IdSources {

// OutsideIdSource

struct OutsideIdSource::Attempt {
    static constexpr float longest = 5;  // seconds of the game's time, which stands still while another application covers it

    std::function<void()> done;
    std::unique_ptr<Orv_ServicesUtils::Timer> timer;
    std::optional<OutsideScreen> screen{std::in_place};

    /// The first to end it, answer or time limit, counts.
    void End() {
        const std::function<void()> callback = std::exchange(done, {});
        if (!callback) return;
        timer->StopTimer();
        screen.reset();
        callback();
    }
};

OutsideIdSource::OutsideIdSource() = default;
OutsideIdSource::~OutsideIdSource() = default;

void OutsideIdSource::LogIn(std::function<void()> done) {
    attempt = std::make_shared<Attempt>();
    attempt->done = std::move(done);
    const auto end = [ended = std::weak_ptr(attempt)] {
        if (const std::shared_ptr<Attempt> running = ended.lock()) running->End();
    };
    attempt->timer = Orv_ServicesUtils::TimeOutTimerFactory().CreateTimer("login", *Corvalen::ZOLoginFlow::LoginFlow::Instance(), end);
    attempt->timer->SetTimeOutSeconds(Attempt::longest);
    attempt->timer->ResetAndStartTimer();
    SignIn(end);
}

// Facebook

static SocialNetwork& Network() {
    return Services::Get<SocialNetwork>();
}

Facebook::Facebook() {
    Network().Initialize([ready = isInitialized] { *ready = true; });
}
bool Facebook::IsLoggedIn() const {
    return Network().IsLoggedIn();
}
std::string Facebook::AuthenticationToken() const {
    return Network().AccessToken();
}

void Facebook::LogOut() {
    if (!IsInitialized()) return;
    Network().LogOut();
    SignedOut.Raise();
}

void Facebook::SignIn(std::function<void()> done) {
    Network().LogIn({"public_profile", "email", "user_friends"}, [done = std::move(done)](const SocialNetwork::LoginAnswer& answer) {
        if (answer.error.empty() && !answer.cancelled) SignedIn.Raise();
        done();
    });
}

// Apple

static AppleSignInWrapper& AppleIdentity() {
    return *AppleSignInWrapper::Instance();
}

bool Apple::IsInitialized() const {
    return AppleIdentity().IsInitialized();
}
bool Apple::IsLoggedIn() const {
    return AppleIdentity().IsLoggedIn();
}
std::string Apple::AuthenticationToken() const {
    return AppleIdentity().AuthorizationCodeString();
}
void Apple::LogOut() {
    AppleIdentity().SignOut();
}

void Apple::UpdateRefreshToken(const std::string& refreshToken) {
    if (!refreshToken.empty()) AppleIdentity().UpdateCredentials(refreshToken);
}

void Apple::SignIn(std::function<void()> done) {
    AppleIdentity().SignIn([done = std::move(done)](const auto&) { done(); });
}

}  // namespace GolfZoLoginFlow::IdSources
