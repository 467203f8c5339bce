#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Corvalen::KRPrime::Webpage {
/// In the device's browser; http and https only.
void OpenWebpage(const std::string& url);
}  // namespace Corvalen::KRPrime::Webpage

/// The messenger through which players invite their friends.
namespace WhatsappUtils {
bool IsAppInstalled();
void OpenApp(const std::string& message);
}  // namespace WhatsappUtils

/// No notch is laid out for in this build.
namespace NotchUtils {

enum class NotchPosition { None = 0, Top = 1, Bottom = 2, Right = 3, Left = 4 };
struct NotchData {
    int height = 0, width = 0;
    NotchPosition position = NotchPosition::None;
};

constexpr bool IsNotchActive() {
    return false;
}
inline std::vector<NotchData> GetNotchesData() {
    return {};
}

}  // namespace NotchUtils

namespace MemoryInfo {

inline constexpr int SMALL_RAM_BOUND = 1060;  // megabytes
inline constexpr int HIGH_RAM_BOUND = 3600;
enum class RamCategory { Small = 0, Standard = 1, High = 2 };

/// Megabytes that the game has taken, without the rest below a kilobyte.
double GetUsedRam();
RamCategory GetDeviceRamCategory();
inline std::optional<RamCategory> GetEmulatedRamCategory() {
    return std::nullopt;
}

}  // namespace MemoryInfo

namespace AssetBundleUtility {

enum class RuntimePlatform { Android, IPhone, OSX, Windows, WebGL, Other };

/// The folder with the content of a platform, empty when there is none.
std::string_view GetPlatformForAssetBundles(RuntimePlatform platform);
std::string_view GetPlatformName();
/// "Android_environments"
std::string GetBundleManagerSuffix(std::string_view identifier);

}  // namespace AssetBundleUtility
