#include "promotions/displays/QuietMoment.h"

#include "engine/device/Input.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"
#include "net/session/OnSessionState.h"
#include "ui/screens/UIManager.h"

REGISTER(QuietMoment) {}

void QuietMoment::OnEnable() {
    OnSessionState::OnSessionStateAction.Once(this, &QuietMoment::BeginVisit);
    BeginVisit();
    OnFrame();
}

void QuietMoment::OnFrame() {
    UIManager& screens = *UIManager::Instance;
    UIObject* now = screens.Popups().CurrentPopup();
    if (!now) now = screens.Pages().CurrentPage.Get();
    if (top != now || (now && now->IsAnimating())) free = RealTime::Now();
    top = now;
    if (!Input::Touches().empty()) touched = RealTime::Now();
}

bool QuietMoment::IsNow() const {
    constexpr double arrival = 0.5, calm = 2;  // seconds
    const double now = RealTime::Now();
    return !hadOffer && !Input::PointerIsDown() && (now < free + arrival || now > touched + calm);
}
