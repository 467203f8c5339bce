#pragma once

#include "engine/storage/Settings.h"

/// Whether the camera turns along the hole by itself: the player's choice, kept on the device.
namespace CameraChoice {

inline constexpr const char* key = "EnableCameraRotation";

inline bool TurnsByItself() {
    return Settings::Player().GetInt(key, 1) > 0;
}
inline void SetTurnsByItself(bool on) {
    Settings::Player().SetInt(key, on ? 1 : 0);
}

}  // namespace CameraChoice
