#include "config/GeneralValues.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"

namespace {

int Int(const char* key, int otherwise) {
    return ConfigurationHandlers::Current().GeneralConfigs->GetIntValue(key, otherwise);
}
float Float(const char* key, float otherwise) {
    return ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue(key, otherwise);
}
bool Switch(const char* key, bool otherwise) {
    return ConfigurationHandlers::Current().GeneralConfigs->GetBoolValue(key, otherwise);
}

}  // namespace

int GeneralValues::GetMaxChatMessages() {
    return Int("GetMaxChatMessages", 1);
}
int GeneralValues::GetMaxChatMessagesOverAll() {
    return Int("MaxChatMsgsOverAll", 1);
}

bool GeneralValues::GetRateIsEnabled() {
    return Switch("rateIsEnabled", false);
}
int GeneralValues::GetRateMinGamesWonSinceStart() {
    return Int("rateMinGamesWonSinceStart", 5);
}
int GeneralValues::GetRateMinGamesWonSinceLastPopup() {
    return Int("rateMinGamesWonSinceLastPopup", 7);
}
int GeneralValues::GetRateMinConnectionTimeSeconds() {
    return Int("rateMinConnectionTimeSeconds", 20);
}
int GeneralValues::GetRateNumMinimumSessionStarts() {
    return Int("rateNumMinimumSessionStarts", 2);
}
int GeneralValues::GetRateDaysIntervalBeforeAskingAgain() {
    return Int("rateDaysIntervalBeforeAskingAgain", 7);
}
int GeneralValues::GetRateMaxPopupsPerVersion() {
    return Int("rateMaxPopupsPerVersion", 3);
}
int GeneralValues::GetAndroidInAppReviewMinimumDaysInterval() {
    return Int("androidInAppReviewMinimumDaysInterval", 7);
}
bool GeneralValues::GetRateIntermediatePopupIsEnabledAndroid() {
    return Switch("rateIntermediatePopupIsEnabledAndroid", false);
}
bool GeneralValues::GetRateIntermediatePopupIsEnabledAndroidInAppReview() {
    return Switch("rateIntermediatePopupIsEnabledAndroidInAppReview", false);
}

bool GeneralValues::IsInterstitialAdBreakFrameEnabled() {
    return Switch("adBreakFrameEnabled", true);
}
float GeneralValues::GetInterstitialAdBreakFrameDuration() {
    return Float("adBreakFrameDuration", 0.8f);
}
bool GeneralValues::GetInterstitialAdBreakFrameFadeInEnabled() {
    return Switch("adBreakFrameFadeInEnabled", true);
}
float GeneralValues::GetInterstitialAdBreakFrameFadeInDuration() {
    return Float("adBreakFrameFadeInDuration", 0.2f);
}
bool GeneralValues::GetInterstitialAdBreakFrameFadeOutEnabled() {
    return Switch("adBreakFrameFadeOutEnabled", false);
}
float GeneralValues::GetAdBreakFrameAlpha() {
    return Float("adBreakFrameAlpha", 0.8f);
}

int GeneralValues::GetMinLevelGroupShopRevampType() {
    return Int("minLevelGroupShopRevampType", 0);
}
int GeneralValues::GetFacebookReferralRewardCoins() {
    return Int("facebookReferralRewardCoins", 2000);
}
bool GeneralValues::IsRealPopulationForced() {
    return Int("realPopulation", 0) == 1;
}
bool GeneralValues::GetPomIsEnabled() {
    return ConfigurationHandlers::Current().GeneralConfigs->GetBoolAbTestedValue("pomPromosEnabled", false);
}
int GeneralValues::GetNumMaxSessionsWithClaimedPrize() {
    return Int("pomPromoMaxSessionsWithClaimedPrize", 1);
}
bool GeneralValues::GetCreditsIsEnabled() {
    return Switch("creditsEnabled", false);
}
bool GeneralValues::GetIsBagOrderAscending() {
    return Switch("IsBagOrderAscending", false);
}
int GeneralValues::GetMinThresholdForRush() {
    return Int("minThresholdForRush", 8);
}
std::string GeneralValues::GetRegexNameFriendSearch() {
    return ConfigurationHandlers::Current().GeneralConfigs->GetStringValue("regexNameFriendSearch");
}
