#include "social/friends/FriendsOnlineTimeRecords.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "engine/data/Json.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"

namespace {

/// Of the settings store, and of the list inside the stored text.
constexpr const char* storedRecords = "online_time_records";

int GeneralValue(std::string_view key, int usual) {
    return ConfigurationHandlers::Current().GeneralConfigs->GetIntValue(key, usual);
}

/// A clock that was set back makes no record younger than now.
int64_t SecondsSince(const OnlineTimeRecord& record) {
    return std::max<int64_t>(WallClock::UnixSeconds() - record.ReceptionTimestamp, 0);
}

}  // namespace

FriendsOnlineTimeRecords::FriendsOnlineTimeRecords() : timeRecordsByUserId(Load()), recentlyOnlineByUserId(timeRecordsByUserId) {}

void FriendsOnlineTimeRecords::UpdateTimeRecords(const std::vector<CoreUserDetails>& seen, const UserFriends& friends) {
    for (const CoreUserDetails& details : seen)
        if (!details.Id.empty()) timeRecordsByUserId[details.Id] = {details, WallClock::UnixSeconds()};
    recentlyOnlineByUserId = timeRecordsByUserId;
    RefreshRecentlyOnline(friends);
}

void FriendsOnlineTimeRecords::RefreshRecentlyOnline(const UserFriends& friends) {
    const int longest = GeneralValue("recentlyOnlineExpirationSeconds", 90);
    std::erase_if(recentlyOnlineByUserId,
                  [&](const auto& one) { return friends.IsOnline(one.first) || SecondsSince(one.second) > longest; });
    Save();
}

void FriendsOnlineTimeRecords::Clear() {
    timeRecordsByUserId.clear();
    recentlyOnlineByUserId.clear();
    Save();
}

int64_t FriendsOnlineTimeRecords::GetSortingIndex(const std::string& userId) const {
    const auto found = recentlyOnlineByUserId.find(userId);
    return found == recentlyOnlineByUserId.end() ? 0 : -found->second.ReceptionTimestamp;
}

std::vector<std::string> FriendsOnlineTimeRecords::GetRecentlyOnlineFriends() const {
    std::vector<std::string> ids;
    for (const auto& [id, record] : recentlyOnlineByUserId) ids.push_back(id);
    std::ranges::stable_sort(ids, {}, [this](const std::string& id) { return GetSortingIndex(id); });
    return ids;
}

std::string FriendsOnlineTimeRecords::BuildRecentlyOnlineText(const std::string& userId) const {
    const auto found = recentlyOnlineByUserId.find(userId);
    if (found == recentlyOnlineByUserId.end()) return {};
    const int64_t elapsed = SecondsSince(found->second);
    if (elapsed < GeneralValue("recentlyOnlineThresholdSecondsForShortLabel", 5)) return Translation::Text("friend_recently_online");
    return Translation::Text("friend_recently_online_with_time", {{"$t", UIUtils::SecondsToTimeString(static_cast<double>(elapsed), "")}});
}

// What is stored

FriendsOnlineTimeRecords::Records FriendsOnlineTimeRecords::Load() {
    Records records;
    const std::optional<Json> stored = Json::Parse(Settings::Player().GetText(storedRecords));
    if (!stored) return records;
    for (const Json& one : (*stored)[storedRecords].Items()) {
        const std::string& id = one["id"].AsText();
        const std::string& name = one["name"].AsText();
        if (!id.empty() && !name.empty()) records.try_emplace(id, CoreUserDetails(id, name, 0), one["reception_ts"].AsWhole());
    }
    return records;
}

void FriendsOnlineTimeRecords::Save() const {
    Settings& settings = Settings::Player();
    if (timeRecordsByUserId.empty()) {
        settings.Delete(storedRecords);
    } else {
        Json list = Json::List();
        for (const auto& [id, record] : timeRecordsByUserId)
            if (const std::string& name = record.UserDetails.DisplayName; !name.empty())
                list.Add(Json::Object({{"id", id}, {"name", name}, {"reception_ts", record.ReceptionTimestamp}}));
        settings.SetText(storedRecords, Json::Object({{storedRecords, list}}).Write());
    }
}
