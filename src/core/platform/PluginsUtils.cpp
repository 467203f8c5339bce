#include "core/platform/PluginsUtils.h"

#include "engine/device/CompanyPages.h"
#include "engine/device/Device.h"
#include "engine/device/Notifications.h"
#include "engine/device/OutsideApps.h"
#include "engine/device/Screen.h"
#include "engine/objects/World.h"
#include "engine/time/Clocks.h"

namespace PluginsUtils {

namespace {
PushMessages& Push() {
    return Services::Get<PushMessages>();
}
}  // namespace

std::string GetVersionString() {
    return Device::Facts().versionName;
}
std::string GetVersionCode() {
    return std::to_string(Device::Facts().versionCode);
}
std::string GetVersionType() {
    return IsDebugBuild() ? "DBG" : "DST";
}
bool IsDebugBuild() {
    return Device::Facts().isDebugBuild;
}
std::string GetBundleIdentifier() {
    return Device::Facts().packageId;
}

std::string GetLocale() {
    return Device::Facts().language;
}
std::string GetUserId() {
    return Device::Facts().advertisingId;
}
bool IsAppInstalled(std::string_view appId) {
    return OutsideApps::IsInstalled(appId);
}
bool IsAndroid64Bit() {
    return Device::Facts().platform == "Android" && Device::Facts().is64Bit;
}
bool DeviceIsTablet() {
    return Device::Facts().isTablet;
}
int GetAndroidApiLevel() {
    return Device::Facts().systemLevel;
}
int GetNativeScreenWidth() {
    return Screen::Width();
}
int GetNativeScreenHeight() {
    return Screen::Height();
}
double GetNativeRealtimeSinceStartup() {
    return NativeTime::Now();
}

std::string GetRemoteNotificationToken() {
    return Push().Token();
}
bool AreNotificationsEnabled() {
    return Device::Facts().notificationsEnabled;
}
bool GetRemoteNotificationHasOpenedApp() {
    return Push().Waiting().hasOpenedApp;
}
bool GetRemoteNotificationDataIsAvailable() {
    return Push().Waiting().available;
}
std::string GetRemoteNotificationType() {
    return Push().Waiting().type;
}
std::string GetRemoteNotificationRecipientId() {
    return Push().Waiting().recipientId;
}
std::string GetRemoteNotificationRecipientName() {
    return Push().Waiting().recipientName;
}
std::string GetRemoteNotificationRoomId() {
    return Push().Waiting().roomId;
}
std::string GetRemoteNotificationHostId() {
    return Push().Waiting().hostId;
}
void InvalidateRemoteNotificationData() {
    Push().ForgetPayload();
}
std::string GetStartNotificationType() {
    return Push().StartedBy().type;
}
std::string GetStartNotificationMessageId() {
    return Push().StartedBy().messageId;
}
void InvalidateStartNotificationData() {
    Push().ForgetStartNotification();
}

bool AndroidHasFocus() {
    return World::Current().IsFocused();
}
void AndroidQuit() {
    World::Current().Quit();
}
void ShowMoreGames() {
    Services::Get<CompanyPages>().Show(CompanyPage::MoreGames);
}
void ShowTermAndConditions() {
    Services::Get<CompanyPages>().Show(CompanyPage::TermsAndConditions);
}
void ShowPrivacyPloicy() {
    Services::Get<CompanyPages>().Show(CompanyPage::PrivacyPolicy);
}

std::string YenHack(std::string_view text) {
    constexpr std::string_view FullWidthYen = "\uFFE5", Yen = " \u00A5";
    std::string changed(text);
    for (size_t at = changed.find(FullWidthYen); at != std::string::npos; at = changed.find(FullWidthYen, at))
        changed.replace(at, FullWidthYen.size(), Yen);
    return changed;
}

}  // namespace PluginsUtils
