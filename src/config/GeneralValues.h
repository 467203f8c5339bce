#pragma once

#include <string>

/// General values that have a name in the code, with what they are when the configuration doesn't say.
class GeneralValues {
public:
    // Chat
    static int GetMaxChatMessages();
    static int GetMaxChatMessagesOverAll();

    // Asking the player to rate the game
    static bool GetRateIsEnabled();
    static int GetRateMinGamesWonSinceStart();
    static int GetRateMinGamesWonSinceLastPopup();
    static int GetRateMinConnectionTimeSeconds();
    static int GetRateNumMinimumSessionStarts();
    static int GetRateDaysIntervalBeforeAskingAgain();
    static int GetRateMaxPopupsPerVersion();
    static int GetAndroidInAppReviewMinimumDaysInterval();
    static bool GetRateIntermediatePopupIsEnabledAndroid();
    static bool GetRateIntermediatePopupIsEnabledAndroidInAppReview();

    // The frame around an ad break; times in seconds
    static bool IsInterstitialAdBreakFrameEnabled();
    static float GetInterstitialAdBreakFrameDuration();
    static bool GetInterstitialAdBreakFrameFadeInEnabled();
    static float GetInterstitialAdBreakFrameFadeInDuration();
    static bool GetInterstitialAdBreakFrameFadeOutEnabled();
    static float GetInterstitialAdBreakFrameFadeOutDuration() { return 0.3f; }
    static float GetAdBreakFrameAlpha();

    // Everything else
    static int GetMinLevelGroupShopRevampType();
    static int GetFacebookReferralRewardCoins();
    static bool IsRealPopulationForced();
    static bool GetPomIsEnabled();
    static int GetNumMaxSessionsWithClaimedPrize();
    static bool GetCreditsIsEnabled();
    static bool GetIsBagOrderAscending();
    static int GetMinThresholdForRush();
    static std::string GetRegexNameFriendSearch();
};
