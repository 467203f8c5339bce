#include "progression/missions/UIBuyReplaceMissionPopup.h"

#include "progression/missions/GolfMissionsManager.h"
#include "ui/screens/UIManager.h"

REGISTER(UIBuyReplaceMissionPopup, UIPopup) {
    METHODS(Signal_OnBuyRelease, Signal_OnBackRelease);
}

void UIBuyReplaceMissionPopup::Setup(std::shared_ptr<const ZOMissions::Mission> replaced) {
    mission = std::move(replaced);
}

void UIBuyReplaceMissionPopup::Signal_OnBuyRelease() {
    GolfMissionsManager& missions = *GolfMissionsManager::Instance();
    if (!missions.AreInputsEnabled()) return;
    missions.SendReplaceMissionRequest(**mission);
    UIManager::Instance->Hide(*this);
}

void UIBuyReplaceMissionPopup::Signal_OnBackRelease() {
    UIManager::Instance->Hide(*this);
}
