#include "ui/popups/UIExtraPopup.h"

#include <algorithm>

#include "ui/popups/ShopParticles.h"

REGISTER(UIExtraPopup, UIPopup) {}
REGISTER(UIAnnouncement) {
    FIELDS(screens, icon, text);
}
REGISTER(UIComingSoonPopup, UIPopup) {
    FIELDS(icon, tfDescription);
}

void UIComingSoonPopup::Announce(std::string_view screenClass) {
    for (const UIAnnouncement* announcement : Object().GetAllInChildren<UIAnnouncement>(true)) {
        if (!announcement->screens.empty() && std::ranges::find(announcement->screens, screenClass) == announcement->screens.end())
            continue;
        icon->SetSprite(announcement->icon.Get());
        tfDescription->SetKey(announcement->text);
        return;
    }
}

void UIComingSoonPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShopParticles::Stop();
}

void UIComingSoonPopup::InvokeHideEnd() {
    ShopParticles::Play();
    UIPopup::InvokeHideEnd();
}
