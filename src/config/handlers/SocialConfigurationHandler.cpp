/*
 * Reads the social settings, which are pairs of key and value rather than records. All cells of
 * the sheet are gathered in one dictionary of texts, and the typed getters turn these into values,
 * with a default for what is missing. ReadGifting and the Facebook values go through those
 * getters, so the dictionary has to be filled before either. Reading also draws the gift cooldown
 * at random, once, and keeps it.
 */
#include "config/handlers/SocialConfigurationHandler.h"

#include "config/build/ServerData.h"
#include "config/document/CellText.h"
#include "config/document/ConfigurationParser.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/math/Random.h"

const std::string& GiftingConfigData::FreeGiftUserId() const {
    switch (ServerData::Current().Category) {
        case ServerCategory::Staging: return FreeGiftUserIdStaging;
        case ServerCategory::Live: return FreeGiftUserIdLive;
        // Any category other than Staging and Live ends up here, including one that is added
        // later.
        default: return FreeGiftUserIdDevelopment;
    }
}

void SocialConfigurationHandler::OnConfigFileProcessed() {
    for (const auto& row : ConfigurationParser::GetList("socialConfig"))
        for (auto& [key, text] : row->GetAllData())
            if (!socialRowsDictionary.AddUnique(key, std::move(text)))
                Log::Warning("Sheet socialConfig: {} stands there twice, the first value counts", key);
    ReadGifting();
    // The values are assigned by position, so their order must follow that of the members.
    facebookIncentivizerDataValues = {GetBoolValue("isFacebookIncentivizerEnabled", false),
                                      GetIntValue("durationFacebookIncentivizerSeconds", 10), GetIntValue("minSessionsForNewUser", 5),
                                      GetIntValue("minSessionsForOldUser", 10)};
}

void SocialConfigurationHandler::ReadGifting() {
    GiftingConfigData& gifts = CurrentGiftingConfigData;
    // Each field serves as its own default, so a setting that the sheet lacks keeps the value from
    // the struct. An empty cell differs between the two: number keeps the old value, while text
    // takes the empty one.
    const auto number = [&](const char* key, int& field) { field = GetIntValue(key, field); };
    const auto text = [&](const char* key, std::string& field) { field = GetStringValue(key, field); };
    number("giftCooldown", gifts.GiftCooldownSecs);
    text("giftObjectId", gifts.ObjectId);
    gifts.IsGiftingPopupEnabled = GetBoolValue("isGiftingPopupEnabled", false);
    number("giftingIncentivePopupMatchesLimit", gifts.GiftingIncentivePopupMatchesLimit);
    number("giftingIncentivePopupDismissLimit", gifts.GiftingIncentivePopupDismissLimit);
    number("giftingIncentivePopupDismissDaysLimit", gifts.GiftingIncentivePopupDismissDaysLimit);
    number("giftingIncentivePopupDailyLimit", gifts.GiftingIncentivePopupDailyLimit);
    number("giftingIncentivePopupSessionLimit", gifts.GiftingIncentivePopupSessionLimit);
    number("giftingIncentivePopupLevelRequirement", gifts.GiftingIncentivePopupLevelRequirement);
    gifts.gs_enabled = GetBoolValue("gs_enabled", false);
    // The keys of the sheet carry no unit. The fields name it, and the numbers are stored without
    // any conversion.
    number("gs_time_after_first_fb_login", gifts.gs_time_after_first_fb_login_minutes);
    number("gs_generation_cooldown_min", gifts.gs_generation_cooldown_min_minutes);
    number("gs_generation_cooldown_max", gifts.gs_generation_cooldown_max_minutes);
    number("gs_postpone_generation_inbox_limit", gifts.gs_postpone_generation_inbox_limit);
    number("gs_max_inbox_messages", gifts.gs_max_inbox_messages);
    number("gs_bs_players_amount_random_min", gifts.gs_bs_players_amount_random_min);
    number("gs_bs_players_amount_random_max", gifts.gs_bs_players_amount_random_max);
    number("gs_message_expire_time", gifts.gs_message_expire_time_minutes);
    number("gs_generation_cooldown_no_more_iteraction", gifts.gs_generation_cooldown_no_more_iteraction_days);
    text("freeGiftDisplayName", gifts.FreeGiftDisplayName);
    text("freeGiftUserIdDevelopment", gifts.FreeGiftUserIdDevelopment);
    text("freeGiftUserIdStaging", gifts.FreeGiftUserIdStaging);
    text("freeGiftUserIdLive", gifts.FreeGiftUserIdLive);

    // Taken in 64 bits, so that the difference of two extreme ints can't overflow. With 30 and 60
    // the span is 30 and the draw is asked for Whole(0, 31). A maximum that isn't above the
    // minimum, or a span of a million or more, counts as 0.
    const int64_t span = int64_t{gifts.gs_generation_cooldown_max_minutes} - gifts.gs_generation_cooldown_min_minutes;
    const int longest = span > 0 && span < 1'000'000 ? static_cast<int>(span) : 0;
    gifts.gs_generation_cooldown = gifts.gs_generation_cooldown_min_minutes + Random::Shared().Whole(0, longest + 1);
}

std::string SocialConfigurationHandler::GetStringValue(std::string_view key, std::string_view defaultValue) const {
    // The default is only for a missing key; an empty text in the sheet is returned as it is.
    const std::string* text = socialRowsDictionary.Find(key);
    return text ? *text : std::string(defaultValue);
}

int SocialConfigurationHandler::GetIntValue(std::string_view key, int defaultValue) const {
    // A missing key and an empty cell look the same here. Text that doesn't parse also gives the
    // default, without a warning.
    return Numbers::ParseInt(GetStringValue(key, "")).value_or(defaultValue);
}

bool SocialConfigurationHandler::GetBoolValue(std::string_view key, bool defaultValue) const {
    const std::string text = GetStringValue(key, "");
    // An empty or missing text gives the default, but a word that isn't understood gives false,
    // even where the default is true.
    return text.empty() ? defaultValue : CellText::ToBoolWord(text).value_or(false);
}
