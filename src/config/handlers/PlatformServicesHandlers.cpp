/*
 * Holds five small handlers that don't depend on each other, for consents, the newsfeed, credits,
 * event tokens and GDPR settings. Consents and the newsfeed use just the first row of a sheet,
 * credits and GDPR go through all rows, and the event tokens become a table keyed by id. GDPR
 * values stay text until someone asks for them, and the caller then supplies the default.
 */
#include "config/handlers/PlatformServicesHandlers.h"

#include "config/document/CellText.h"
#include "config/document/Sheet.h"
#include "engine/data/Json.h"
#include "engine/data/Numbers.h"

namespace {

// A sheet without rows gives an empty object rather than a null pointer, so after processing the
// four consent sets can be read without a null test. Before it they are null.
std::shared_ptr<const Json> FirstRow(const char* sheet) {
    const ConfigurationParser::Rows rows = ConfigurationParser::GetList(sheet);
    return std::make_shared<Json>(rows.empty() ? Json::Object() : rows[0]->GetAllDataObject());
}

Sheet<AdjustEventsHandler::AdjustEventEntryConfig> AdjustEventSheet() {
    return Sheet<AdjustEventsHandler::AdjustEventEntryConfig>("adjustEvents")
        .Column("id", &AdjustEventsHandler::AdjustEventEntryConfig::Id)
        .Column("androidToken", &AdjustEventsHandler::AdjustEventEntryConfig::AndroidToken)
        .Column("iosToken", &AdjustEventsHandler::AdjustEventEntryConfig::IosToken);
}

}  // namespace

void ConsentsConfigurationHandler::OnConfigFileProcessed() {
    idfaParameters = FirstRow("consentsIdfa");
    privacyPolicyParameters = FirstRow("consentsPrivacyPolicy");
    targetedAdsParameters = FirstRow("consentsTargetedAds");
    generalParameters = FirstRow("consentsGeneral");
}

void NewsfeedConfigHandler::OnConfigFileProcessed() {
    const ConfigurationParser::Rows rows = ConfigurationParser::GetList("newsfeedConfig");
    // Leaves all fields as they are, isConfigured included, so an absent sheet doesn't replace
    // anything with zeros.
    if (rows.empty()) return;
    isConfigured = true;
    videoTimeoutSeconds = rows[0]->GetFloat("videoTimeoutSeconds", 2);
    minimumRam = rows[0]->GetFloat("minimumRam");
    minimumCpuCores = rows[0]->GetFloat("minimumCpuCores");
    minimumAndroidVersion = rows[0]->GetString("minimumAndroidVersion");
    minimumIosVersion = rows[0]->GetString("minimumIosVersion");
}

void CreditsConfigurationHandler::OnConfigFileProcessed() {
    // Each row overwrites both texts, so the last row is the one that stays.
    for (const auto& row : ConfigurationParser::GetList("credits")) {
        CraditsMain = row->GetString("main");
        CraditsSpecialThanks = row->GetString("specialThanks");
    }
}

void AdjustEventsHandler::OnConfigFileProcessed() {
    entries = AdjustEventSheet().ReadTable(&AdjustEventEntryConfig::Id);
}

// Returns a copy of the Android token, or an empty string for an event without an entry.
std::string AdjustEventsHandler::GetAdjustEventToken(std::string_view eventId) const {
    const AdjustEventEntryConfig* entry = entries.Find(eventId);
    return entry ? entry->AndroidToken : std::string();
}

// All columns of all rows go into one dictionary with the column name as the key, so which row a
// setting stands in isn't kept.
void GdprConfigHandler::OnConfigFileProcessed() {
    for (const auto& row : ConfigurationParser::GetList("gdprParams"))
        for (auto& [key, text] : row->GetAllData()) gdprDictionary.AddUnique(key, std::move(text));
}

// The default serves for two cases: the key is missing, or its text isn't a word that reads as a
// bool.
bool GdprConfigHandler::GetBoolValue(std::string_view key, bool defaultValue) const {
    const std::string* text = gdprDictionary.Find(key);
    return text ? CellText::ToBoolWord(*text).value_or(defaultValue) : defaultValue;
}

int GdprConfigHandler::GetIntValue(std::string_view key, int defaultValue) const {
    const std::string* text = gdprDictionary.Find(key);
    // Parsed anew at each call. A text such as "12" gives 12, while one that isn't a number gives
    // the default, just like a missing key.
    return text ? Numbers::ParseInt(*text).value_or(defaultValue) : defaultValue;
}
