#include "presentation/effects/TempFxPlayer.h"

#include "engine/device/Input.h"

REGISTER(TempFxPlayer) {}

void TempFxPlayer::OnFrame() {
    if (Input::WentDown(Key::R)) Scenes::Load("Temp_BoxFx");
}
