#include "services/GolfBackButton.h"

#include "engine/device/Input.h"
#include "ui/screens/UIManager.h"

REGISTER(GolfBackButton) {}

void GolfBackButton::OnFrame() {
    if (Input::BackPressed() && UIManager::Instance) UIManager::Instance->HandleBackButton();
}
