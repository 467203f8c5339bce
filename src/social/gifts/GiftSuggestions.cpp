#include "social/gifts/GiftSuggestions.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/SocialConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "engine/math/Random.h"
#include "engine/time/Clocks.h"
#include "menu/Menu.h"
#include "social/friends/FriendsManager.h"

namespace {

constexpr int64_t minute = 60, day = 24 * 60 * minute;

const GiftingConfigData& Config() {
    return ConfigurationHandlers::Current().SocialConfigHandler->CurrentGiftingConfigData;
}
const std::string& Me() {
    return PlayerData::Instance()->Id();
}
const UserFriends::Friends& AllFriends() {
    return FriendsManager::Instance()->Friends().AllFriends();
}

int64_t MinutesSince(const TimeRecords& records, const std::string& key) {
    return (WallClock::UnixSeconds() - records.GetRecordForKey(key)) / minute;
}

void Note(TimeRecords& records, const std::string& key, int64_t seconds) {
    records.UpdateRecord(key, seconds);
    records.PersistRecords();
}

constexpr const char* picks = "gift_suggestions_creation";

}  // namespace

GiftSuggestions::GiftSuggestions(Inbox inbox)
    : inbox(std::move(inbox)),
      pickedAt(picks),
      firstLoginAt("facebook_first_login"),
      lastGenerationAt("gift_suggestions_last_generation") {}

bool GiftSuggestions::SuggestionsAreEnabled() {
    return GiftingConfigData::gs_enabled_from_server && Config().gs_enabled && Menu::IsSignedInWithFacebook();
}

void GiftSuggestions::StartGiftSuggestions() {
    if (!SuggestionsAreEnabled()) return;
    if (!firstLoginAt.HasRecordForKey(Me())) {
        Note(firstLoginAt, Me(), WallClock::UnixSeconds());
        Note(lastGenerationAt, Me(), WallClock::UnixSeconds());
    }
    LoadSuggestions();
    TryToGenerateNewSuggestions();
}

void GiftSuggestions::LoadSuggestions() {
    suggestionsByUserId.clear();
    std::vector<std::string> expired;
    for (const auto& one : AllFriends()) {
        const std::string& id = one->CoreDetails.Id;
        if (!pickedAt.HasRecordForKey(id)) continue;
        if (WallClock::UnixSeconds() - pickedAt.GetRecordForKey(id) > Config().gs_message_expire_time_minutes * minute)
            expired.push_back(id);
        else if (inbox.canBeGifted(id) && !inbox.isContained(id))
            Suggest(*one);
    }
    if (expired.empty()) return;
    GenerateSuggestions(static_cast<int>(expired.size()));  // while nobody of them can be picked again
    for (const std::string& id : expired) pickedAt.DeleteRecord(id);
    pickedAt.PersistRecords();
}

void GiftSuggestions::TryToGenerateNewSuggestions() {
    const GiftingConfigData& config = Config();
    if (MinutesSince(firstLoginAt, Me()) <= config.gs_time_after_first_fb_login_minutes) return;
    if (MinutesSince(lastGenerationAt, Me()) <= config.gs_generation_cooldown || AllFriends().empty()) return;
    if (static_cast<int>(suggestionsByUserId.size()) > config.gs_postpone_generation_inbox_limit)
        return Note(lastGenerationAt, Me(), WallClock::UnixSeconds());
    const int least = config.gs_bs_players_amount_random_min, most = std::max(least, config.gs_bs_players_amount_random_max);
    if (!GenerateSuggestions(Random::Shared().Whole(least, most + 1))) return;
    // Who doesn't care isn't asked again for long.
    Note(lastGenerationAt, Me(), WallClock::UnixSeconds() + config.gs_generation_cooldown_no_more_iteraction_days * day);
}

bool GiftSuggestions::MayPick(const FriendData& one, bool onlyGiftable) const {
    const std::string& id = one.CoreDetails.Id;
    return !id.empty() && !pickedAt.HasRecordForKey(id) && !inbox.isContained(id) && !suggestionsByUserId.contains(id) &&
           (!onlyGiftable || inbox.canBeGifted(id));
}

bool GiftSuggestions::GenerateSuggestions(int amount) {
    const size_t room = static_cast<size_t>(std::max(Config().gs_max_inbox_messages, 0));
    bool hasPicked = false;
    for (bool onlyGiftable : {true, false}) {
        UserFriends::Friends candidates = AllFriends();
        std::erase_if(candidates, [&](const auto& one) { return !MayPick(*one, onlyGiftable); });
        while (amount > 0 && !candidates.empty() && suggestionsByUserId.size() < room) {
            const auto picked = candidates.begin() + Random::Shared().Whole(0, static_cast<int>(candidates.size()));
            const std::string id = (*picked)->CoreDetails.Id;
            if (inbox.canBeGifted(id)) Suggest(**picked);
            pickedAt.UpdateRecord(id, WallClock::UnixSeconds());
            candidates.erase(picked);
            amount--;
            hasPicked = true;
        }
    }
    pickedAt.PersistRecords();
    return hasPicked;
}

void GiftSuggestions::Suggest(const FriendData& one) {
    suggestionsByUserId.try_emplace(one.CoreDetails.Id, GiftData::CreateSuggestion(one));
}

std::vector<GiftData> GiftSuggestions::GetAllFullfillable() const {
    std::vector<GiftData> all;
    for (const auto& [id, gift] : suggestionsByUserId)
        if (inbox.canBeGifted(id)) all.push_back(gift);
    return all;
}

const GiftData* GiftSuggestions::GetGiftRequestSuggestionByUser(const std::string& userId) const {
    const auto found = suggestionsByUserId.find(userId);
    return found == suggestionsByUserId.end() ? nullptr : &found->second;
}

void GiftSuggestions::OnGiftSent(const std::string& userId) {
    if (!suggestionsByUserId.erase(userId)) return;
    pickedAt.DeleteRecord(userId);
    pickedAt.PersistRecords();
    if (lastGenerationAt.GetRecordForKey(Me()) > WallClock::UnixSeconds()) Note(lastGenerationAt, Me(), WallClock::UnixSeconds());
}

void GiftSuggestions::OnSuccessiveLoginWithNewUser() {
    pickedAt.Clear();
    pickedAt = TimeRecords(picks);
}
