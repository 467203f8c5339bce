#include "debug/DebugDoor.h"

#include <algorithm>
#include <cmath>

#include "config/RoomsAbove.h"
#include "core/services/RoomAbove.h"
#include "debug/UIDebugMenu.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/objects/Layout.h"
#include "engine/objects/SceneObject.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "services/ServicesEnvironments.h"
#include "ui/screens/UIManager.h"

REGISTER(DebugDoor) {}

void DebugDoor::Build() {
    Layout::AddFolder(Files::GameFolder() + "/../debug");
    SceneObject& object = SceneObject::Create("DebugDoor");
    object.KeepAcrossScenes();
    object.Add<DebugDoor>();

    ServicesEnvironments::LetDevelopersChoose();
    Settings& settings = Settings::Player();
    IContentPackCache* cache = RoomAbove<IContentPackCache>();
    if (settings.GetInt(clearsCacheAtStart) > 0 && cache && cache->Clear()) settings.Delete(clearsCacheAtStart);
}

bool DebugDoor::IsTapped() {
    const Vector2 place = Input::PointerPosition();
    const float width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    return Input::PointerWentDown() && place.x < width * 0.12f && std::abs(place.y - height / 2) < height * 0.08f;
}

void DebugDoor::OnFrame() {
    constexpr float chargeOfTap = 0.49f;
    charge = std::max(charge - FrameTime::RealDelta(), 0.0f);
    if (IsTapped()) charge += chargeOfTap;
    if ((charge < 1 && !Input::WentDown(Key::F1)) || !UIManager::Instance) return;
    charge = 0;
    UIManager::Instance->Show<UIDebugMenu>();
}
