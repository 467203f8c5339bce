#pragma once

#include <string>
#include <string_view>

#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

/// Coin gifts between friends, and the suggestions to send some. Names are those of the data.
struct GiftingConfigData {
    /// The server can switch suggestions off for everybody.
    static inline bool gs_enabled_from_server = true;

    int GiftCooldownSecs = 86400;
    std::string ObjectId = "200100300400";
    bool IsGiftingPopupEnabled = true;
    int GiftingIncentivePopupMatchesLimit = 1;
    int GiftingIncentivePopupDismissLimit = 2;
    int GiftingIncentivePopupDismissDaysLimit = 3;
    int GiftingIncentivePopupDailyLimit = 1;
    int GiftingIncentivePopupSessionLimit = 1;
    int GiftingIncentivePopupLevelRequirement = 6;
    bool gs_enabled = true;
    int gs_time_after_first_fb_login_minutes = 1440;
    int gs_generation_cooldown_min_minutes = 2760;
    int gs_generation_cooldown_max_minutes = 2880;
    int gs_postpone_generation_inbox_limit = 2;
    int gs_max_inbox_messages = 15;
    int gs_bs_players_amount_random_min = 1;
    int gs_bs_players_amount_random_max = 3;
    int gs_message_expire_time_minutes = 10080;
    int gs_generation_cooldown_no_more_iteraction_days = 14;
    int gs_generation_cooldown = 0;  // minutes, drawn anew for every configuration
    std::string FreeGiftDisplayName = "Robin G.";
    std::string FreeGiftUserIdDevelopment = "5b0c1a52-1f6e-4a0e-9d43-0c1f6d7f0001";
    std::string FreeGiftUserIdStaging = "5b0c1a52-1f6e-4a0e-9d43-0c1f6d7f0002";
    std::string FreeGiftUserIdLive = "5b0c1a52-1f6e-4a0e-9d43-0c1f6d7f0003";

    /// Who sends the free gifts on the server in use.
    const std::string& FreeGiftUserId() const;
};

/// The badge that invites guests to sign in.
struct FacebookIncentivizerConfigData {
    bool isFacebookIncentivizerEnable = false;
    int FacebookIncentiziverDurationSeconds = 10;
    int MinSessionsForNewUser = 5;  // below level 4
    int MinSessionsForOldUser = 10;
};

class SocialConfigurationHandler final : public ConfigHandler {
public:
    GiftingConfigData CurrentGiftingConfigData;
    FacebookIncentivizerConfigData facebookIncentivizerDataValues;

    void OnConfigFileProcessed() override;

    std::string GetStringValue(std::string_view key, std::string_view defaultValue) const;
    int GetIntValue(std::string_view key, int defaultValue) const;
    /// Off for a text that is neither true nor false.
    bool GetBoolValue(std::string_view key, bool defaultValue) const;

private:
    void ReadGifting();

    RecordTable<std::string, std::string> socialRowsDictionary;
};
