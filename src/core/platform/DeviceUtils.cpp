#include "core/platform/DeviceUtils.h"

#include "engine/device/Device.h"
#include "engine/device/OutsideApps.h"

void Corvalen::KRPrime::Webpage::OpenWebpage(const std::string& url) {
    Browser::Open(url);
}

namespace {
constexpr std::string_view Messenger = "com.whatsapp";
}
bool WhatsappUtils::IsAppInstalled() {
    return OutsideApps::IsInstalled(Messenger);
}
void WhatsappUtils::OpenApp(const std::string& message) {
    OutsideApps::SendText(Messenger, message);
}

double MemoryInfo::GetUsedRam() {
    return static_cast<double>(Device::UsedMemory() >> 10) / 1024;
}

MemoryInfo::RamCategory MemoryInfo::GetDeviceRamCategory() {
    int megabytes = Device::Facts().systemMemory;
    if (megabytes <= SMALL_RAM_BOUND) return RamCategory::Small;
    return megabytes < HIGH_RAM_BOUND ? RamCategory::Standard : RamCategory::High;
}

namespace AssetBundleUtility {

std::string_view GetPlatformForAssetBundles(RuntimePlatform platform) {
    switch (platform) {
        case RuntimePlatform::Android: return "Android";
        case RuntimePlatform::IPhone: return "iOS";
        case RuntimePlatform::OSX: return "OSX";
        case RuntimePlatform::Windows: return "Windows";
        case RuntimePlatform::WebGL: return "WebGL";
        case RuntimePlatform::Other: break;
    }
    return {};
}

// To servers and content this build is the phone's.
std::string_view GetPlatformName() {
    return GetPlatformForAssetBundles(RuntimePlatform::Android);
}

std::string GetBundleManagerSuffix(std::string_view identifier) {
    return std::string(GetPlatformName()).append("_").append(identifier);
}

}  // namespace AssetBundleUtility
