#pragma once

namespace GameUtils {

/// The game forgets everything it keeps on this device, and logs in anew without being started again.
void ClearSettingsWithoutRestart();

}  // namespace GameUtils
