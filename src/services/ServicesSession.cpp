#include "services/ServicesSession.h"

#include "protocol/Request.h"
#include "services/consents/GolfConsents.h"
#include "services/games/GolfSocialPlatformManager.h"
#include "services/news/GolfNewsfeed.h"
#include "services/rating/GolfRateIt.h"
#include "services/social/GolfFacebook.h"

namespace ServicesSession {

void SignInAtStart() {
    GolfFacebook::GetOrCreate(true);
    GolfSocialPlatformManager::GetOrCreate(true)->PreloaderLogin();
}

void RefreshPermissions() {
    GolfFacebook::GetOrCreate(true)->RefreshPermissionsStatus();
}

void StartNews() {
    GolfNewsfeed::GetOrCreate(true)->OnConnectionStateChanged();
}

void TakeConsents(const golf::session_state& state) {
    GolfConsents::GetOrCreate(true)->OnSessionState(state);
}

bool IsAskingForConsent() {
    const GolfConsents* consents = GolfConsents::Instance();
    return consents && consents->IsAsking();
}

void TakeRating(const golf::session_state& state) {
    GolfRateIt::GetOrCreate(true)->OnSessionState(state.rate_it_enabled);
}

void TakePayingUser(const golf::session_state& state) {
    GolfNewsfeed::GetOrCreate(true)->SetPayingUser(state.is_paying_customer);
}

}  // namespace ServicesSession
