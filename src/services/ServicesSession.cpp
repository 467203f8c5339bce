#include "services/ServicesSession.h"

#include "services/consents/GolfConsents.h"

void ServicesSession::TakeConsents(const golf::session_state& state) {
    GolfConsents::GetOrCreate(true)->OnSessionState(state);
}

bool ServicesSession::IsAskingForConsent() {
    const GolfConsents* consents = GolfConsents::Instance();
    return consents && consents->IsAsking();
}
