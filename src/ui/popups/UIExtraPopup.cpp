#include "ui/popups/UIExtraPopup.h"

#include "ui/popups/ShopParticles.h"

REGISTER(UIExtraPopup, UIPopup) {}
REGISTER(UIComingSoonPopup, UIPopup) {}

void UIComingSoonPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShopParticles::Stop();
}

void UIComingSoonPopup::InvokeHideEnd() {
    ShopParticles::Play();
    UIPopup::InvokeHideEnd();
}
