#pragma once

#include <string>
#include <string_view>

/// What the game asks the device and the system around it. Nothing here fails: what a device doesn't have is empty, false or 0.
namespace PluginsUtils {

// This build
std::string GetVersionString();
std::string GetVersionCode();
std::string GetVersionType();  // "DBG" or "DST"
bool IsDebugBuild();
std::string GetBundleIdentifier();
/// Gates of former builds; always false in this one.
constexpr bool IsDevelopmentBuild() {
    return false;
}
constexpr bool IsNotLiveServer() {
    return false;
}
constexpr bool HasAnyDevelopmentDefine() {
    return false;
}
constexpr bool IsIos9orNewer() {
    return false;
}
constexpr bool IsIos11orNewer() {
    return false;
}
constexpr bool IsIosVersionOrNewer(int) {
    return false;
}

// The device
std::string GetLocale();  // its language, such as "en"
std::string GetUserId();  // its advertising id
bool IsAppInstalled(std::string_view appId);
bool IsAndroid64Bit();
bool DeviceIsTablet();
int GetAndroidApiLevel();
int GetNativeScreenWidth();
int GetNativeScreenHeight();
/// Seconds on a clock that goes on while the device sleeps.
double GetNativeRealtimeSinceStartup();

// Notifications
std::string GetRemoteNotificationToken();
bool AreNotificationsEnabled();
bool GetRemoteNotificationHasOpenedApp();
bool GetRemoteNotificationDataIsAvailable();
std::string GetRemoteNotificationType();
std::string GetRemoteNotificationRecipientId();
std::string GetRemoteNotificationRecipientName();
std::string GetRemoteNotificationRoomId();
std::string GetRemoteNotificationHostId();
void InvalidateRemoteNotificationData();
std::string GetStartNotificationType();
std::string GetStartNotificationMessageId();
void InvalidateStartNotificationData();

// The application
bool AndroidHasFocus();
void AndroidQuit();
void ShowMoreGames();
void ShowTermAndConditions();
void ShowPrivacyPloicy();
/// The game stands upright anyway.
inline void EnablePortraitForcing() {}
inline void DisablePortraitForcing() {}

/// Fonts lack the full-width yen sign: a blank and the plain one stand in for it.
std::string YenHack(std::string_view text);

}  // namespace PluginsUtils
