#pragma once

#include "engine/storage/Settings.h"

/// The most that was ever paid on this device, which campaigns ask for.
namespace Mlp {

inline constexpr const char* key = "ppk_mlp";

inline float Value() {
    return Settings::Player().GetFloat(key);
}
/// A smaller one changes nothing.
inline void SetNewValue(float amount) {
    if (amount <= Value()) return;
    Settings::Player().SetFloat(key, amount);
}

}  // namespace Mlp
