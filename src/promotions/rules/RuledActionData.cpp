#include "promotions/rules/RuledActionData.h"

#include <utility>

#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"

static constexpr const char* firstSession = "FirstSessionTimestamp";

RuledActionData::RuledActionData() : lastRecordedSessionSeconds(NativeTime::Now()) {
    Settings& settings = Settings::Player();
    if (settings.GetInt(firstSession) != 0) return;
    settings.SetInt(firstSession, static_cast<int>(WallClock::UnixSeconds()));
}

int64_t RuledActionData::SecondsFromInstallation() {
    return WallClock::UnixSeconds() - Settings::Player().GetInt(firstSession);
}

// Counters

std::string RuledActionData::KeyOf(CounterType type, const std::string& user) {
    return "RuledActions_" + (user.empty() ? "" : user + "_") + std::string(Name(type));
}

float RuledActionData::GetCounter(CounterType type, bool onlyCurrentUser) const {
    if (onlyCurrentUser && currentUserId.empty()) return 0;
    return Settings::Player().GetFloat(KeyOf(type, onlyCurrentUser ? currentUserId : ""));
}

void RuledActionData::Set(CounterType type, float ofPlayer, float ofDevice) const {
    Settings& settings = Settings::Player();
    if (!currentUserId.empty()) settings.SetFloat(KeyOf(type, currentUserId), ofPlayer);
    settings.SetFloat(KeyOf(type, ""), ofDevice);
}

void RuledActionData::AddToCounter(CounterType type, float delta) {
    Set(type, GetCounter(type, true) + delta, GetCounter(type, false) + delta);
}

void RuledActionData::ResetCounter(CounterType type) {
    Set(type, 0, 0);
}

// What happens

void RuledActionData::OnSessionState(const std::string& userId) {
    currentUserId = userId;
    UpdateSessionsSeconds();
}

void RuledActionData::OnMatchEnded(bool won, bool isInTutorial) {
    const auto [grows, ends] =
        won ? std::pair(CounterType::WinStreak, CounterType::LoseStreak) : std::pair(CounterType::LoseStreak, CounterType::WinStreak);
    if (GetCounter(ends, true) > 0) ResetCounter(ends);
    AddToCounter(grows, 1);
    if (!isInTutorial) AddToCounter(CounterType::PlayedMatches, 1);
}

void RuledActionData::UpdateSessionsSeconds() {
    const double before = std::exchange(lastRecordedSessionSeconds, NativeTime::Now());
    AddToCounter(CounterType::TotalPlaytimeSeconds, static_cast<float>(lastRecordedSessionSeconds - before));
}

void RuledActionData::SkipPlaytime() {
    lastRecordedSessionSeconds = NativeTime::Now();
}
