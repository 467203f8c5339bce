/*
 * Plays the consent service on this machine: SetUserAnswer writes yes or no into the player's
 * settings, and a fetch lays those answers over the preset records. Set it up first, because the
 * user id is part of the key and the country decides whether targeted ads are asked about.
 */
#include "engine/device/ConsentService.h"

#include <algorithm>
#include <array>

#include "engine/device/Device.h"
#include "engine/storage/Settings.h"

bool ConsentServiceStandIn::SetupWithCustomToken(std::string newUserId, std::string newToken, std::string newEndpoint,
                                                 std::string newCountry) {
    userId = std::move(newUserId);
    token = std::move(newToken);
    endpoint = std::move(newEndpoint);
    country = std::move(newCountry);
    return setUpSucceeds;
}

void ConsentServiceStandIn::FetchCurrentConsents(bool, std::function<void(Answer)> done) {
    fetches++;
    const bool isOffline = Device::Network() == Reachability::None;
    // Offline, the error goes out without records, whatever result is set.
    if (!keepsSilent) Services::Tell(done, delay, isOffline ? Answer{FetchConsentResult::ConnectionError} : Answer{result, Current()});
}

bool ConsentServiceStandIn::SetUserAnswer(int type, bool agreed) {
    const auto record = std::ranges::find(records, type, &ConsentData::type);
    // Only a type among the records can be answered.
    if (record == records.end() || record->readOnly) return false;
    Settings::Player().SetInt(KeyOf(*record), agreed);
    return Settings::Player().Save();
}

std::string ConsentServiceStandIn::KeyOf(const ConsentData& record) const {
    return "practice_consent_" + std::to_string(record.type) + "_" + userId;
}

std::vector<ConsentService::ConsentData> ConsentServiceStandIn::Current() const {
    constexpr int targetedAds = 1;
    constexpr int notRelevant = 1, answered = 3;
    constexpr std::array asking = {"AT", "BE", "BG", "CY", "CZ", "DE", "DK", "EE", "ES", "FI", "FR", "GB", "GR", "HR", "HU", "IE",
                                   "IS", "IT", "LI", "LT", "LU", "LV", "MT", "NL", "NO", "PL", "PT", "RO", "SE", "SI", "SK"};
    std::vector<ConsentData> known = records;
    // GetInt falls back to -1, because 0 is a stored no; without an answer the preset record
    // stays.
    for (ConsentData& record : known) {
        // Outside these countries a stored answer isn't even looked up. The code must match
        // exactly: "de" or an empty country counts as outside.
        if (record.type == targetedAds && std::ranges::find(asking, country) == asking.end()) {
            record = {record.type, notRelevant};
        } else if (const int answer = Settings::Player().GetInt(KeyOf(record), -1); answer >= 0) {
            record = {record.type, answered, false, answer > 0};
        }
    }
    return known;
}
