#include "debug/DebugDoor.h"

#include <algorithm>

#include "config/RoomsAbove.h"
#include "core/services/RoomAbove.h"
#include "debug/UIDebugMenu.h"
#include "debug/capture/UIDebugUAPage.h"
#include "engine/device/Input.h"
#include "engine/objects/Layout.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "services/ServicesEnvironments.h"
#include "ui/screens/UIManager.h"

REGISTER(DebugDoor) {
    Field("opener", &DebugDoor::buttonCG);
    FIELDS(shade);
}

static constexpr float chargeOfTap = 0.49f;

void DebugDoor::Build() {
    Layout::AddFolder(Files::GameFolder() + "/../debug");
    Layout::Create("debugDoor")->KeepAcrossScenes();

    ServicesEnvironments::LetDevelopersChoose();
    Settings& settings = Settings::Player();
    IContentPackCache* cache = RoomAbove<IContentPackCache>();
    if (settings.GetInt(clearsCacheAtStart) > 0 && cache && cache->Clear()) settings.Delete(clearsCacheAtStart);
}

void DebugDoor::OnWake() {
    UIDebugUAPage::changeMButtonVisibilityDelegate.Add(this, &DebugDoor::ShowMainButton);
}

void DebugDoor::OnPointerClick(PointerEvent&) {
    activationSystemRef += chargeOfTap;
    if (activationSystemRef >= 1) Open();
}

void DebugDoor::Open() {
    activationSystemRef = 0;
    if (UIManager::Instance) UIManager::Instance->Show<UIDebugMenu>();
}

void DebugDoor::OnFrame() {
    activationSystemRef = std::max(activationSystemRef - FrameTime::RealDelta(), 0.0f);
    const float shown = std::max(activationSystemRef - chargeOfTap, 0.0f);
    const bool isOpen = UIManager::Instance && UIManager::Instance->IsActiveInScene<UIDebugPage>();
    shade->SetAlpha(shown);
    buttonCG->SetAlpha(isMainButtonVisible && !isOpen ? std::max(shown, 0.5f) : 0);
    buttonCG->blocksTouches = !isOpen;
    if (Input::WentDown(Key::F1)) Open();
}
