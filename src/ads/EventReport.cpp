#include "ads/EventReport.h"

#include <any>

#include "config/player/PlayerData.h"
#include "core/events/EventDispatcher.h"
#include "engine/data/Utf8.h"
#include "engine/time/Clocks.h"

namespace {

constexpr const char* unknown = "UNKNOWN";

/// A request's id tells who and when.
std::string NewRequestId() {
    constexpr std::int64_t ticksPerMillisecond = WallClock::ticksPerSecond / 1000;
    const PlayerData* player = PlayerData::Instance();
    const std::int64_t milliseconds = (WallClock::UtcTicks() - WallClock::unixEpochTicks + ticksPerMillisecond / 2) / ticksPerMillisecond;
    return (player ? player->Id() : "") + "@" + std::to_string(milliseconds);
}

}  // namespace

std::string EventReport::NetworkOf(const std::string& adapter) {
    constexpr std::pair<const char*, const char*> networks[] = {{"admobadapter", "Google"},   {"adaptergoogleadmob", "Google"},
                                                                {"adcolony", "AdColony"},     {"facebook", "Facebook"},
                                                                {"ironsource", "IronSource"}, {"mopub", "MoPub"},
                                                                {"vungle", "Vungle"},         {"fyber", "Fyber"},
                                                                {"mintegral", "Mintegral"}};
    const std::string name = Utf8::Lower(adapter);
    for (const auto& [part, network] : networks)
        if (name.find(part) != std::string::npos) return network;
    return unknown;
}

/// A network that isn't known and a placement without a name are left out.
void EventReport::Submit(const char* step, const Details& details) {
    if (requestId.empty()) requestId = NewRequestId();
    Json payload = Json::Object({{"request_id", requestId}, {"mediator", "AdMob"}, {"step", step}});
    for (const auto& [key, value] : details) {
        const bool isOptional = key == "network" || key == "placement_name";
        if (!isOptional || !(value.AsText().empty() || value.AsText() == unknown)) payload.Set(key, value);
    }
    if (IsInterstitial()) payload.Set("type", "interstitial");
    payload.Set("tech_version", "3.0.5");
    const char* event = IsInterstitial() ? "interstitial_banner_funnel" : "video_ad_funnel";
    Corvalen::Core::EventDispatcher<>::GlobalInstance().Publish(
        "analytics_event", {std::any(Json::Object({{"event_name", event}, {"payload", std::move(payload)}}))});
}

void EventReport::RewardedVideosButtonPress(const std::string& placement) {
    Submit("press_button", {{"placement_name", placement}, {"ad_unit_id", adUnitId}});
}
void EventReport::AdOpportunity(const std::string& placement) {
    Submit("opportunity", {{"placement_name", placement}, {"ad_unit_id", adUnitId}});
}
void EventReport::RewardedVideosRewardAttribution() {
    Submit("reward_attribution", {{"reward_product", "unknown"}, {"reward_amount", 0}, {"ad_unit_id", adUnitId}});
}

void EventReport::StartLoad() {
    Submit("start_load", {});
}
void EventReport::LoadSuccess(const std::string& network) {
    Submit("end_load_success", {{"network", network}, {"ad_unit_id", adUnitId}});
}
void EventReport::LoadFailure(const std::string& reason) {
    Submit("end_load_failure", {{"failure_reason", reason}, {"ad_unit_id", adUnitId}});
    requestId.clear();
}

void EventReport::Show(const std::string& network, const std::string& placement) {
    Submit("show", {{"network", network}, {"ad_unit_id", adUnitId}, {"placement_name", IsInterstitial() ? placement : std::string()}});
    if (network != unknown) shownNetwork = network;
}
void EventReport::ShowFailure(const std::string& network, const std::string& reason) {
    Submit("unavailable", {{"failure_reason", reason}, {"network", network}, {"ad_unit_id", adUnitId}});
    shownNetwork.clear();
    requestId.clear();
}
void EventReport::Click(const std::string& network) {
    Submit("click", {{"network", network}, {"ad_unit_id", adUnitId}});
}
void EventReport::Reward(const std::string& network) {
    Submit("reward_trigger", {{"network", network}, {"ad_unit_id", adUnitId}});
}
void EventReport::Dismiss(std::string network) {
    if (network == unknown && !shownNetwork.empty()) network = shownNetwork + " (Assumed)";
    Submit("dismiss", {{"network", network}});
    shownNetwork.clear();
    requestId.clear();
}
