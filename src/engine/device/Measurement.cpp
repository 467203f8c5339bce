#include "engine/device/Measurement.h"

#include "engine/objects/TypeInfo.h"

REGISTER(AttributionService::Attribution) {
    Field("adGroup", &AttributionService::Attribution::adGroup);
    Field("adId", &AttributionService::Attribution::adId);
    Field("campaign", &AttributionService::Attribution::campaign);
    Field("clickLabel", &AttributionService::Attribution::clickLabel);
    Field("trackerName", &AttributionService::Attribution::trackerName);
    Field("trackerToken", &AttributionService::Attribution::trackerToken);
    Field("network", &AttributionService::Attribution::network);
    Field("creative", &AttributionService::Attribution::creative);
}
REGISTER(AttributionServiceStandIn) {
    Field("attributes", &AttributionServiceStandIn::attributes);
    Field("attribution", &AttributionServiceStandIn::attribution);
}
REGISTER(PlatformAnalyticsStandIn) {
    Field("status", &PlatformAnalyticsStandIn::status);
}

std::unique_ptr<AttributionService> AttributionService::MakeStandIn() {
    return std::make_unique<AttributionServiceStandIn>();
}
std::unique_ptr<PlatformAnalytics> PlatformAnalytics::MakeStandIn() {
    return std::make_unique<PlatformAnalyticsStandIn>();
}

void AttributionServiceStandIn::Start(Settings settings, std::function<void(Attribution)> newChanged) {
    started = true;
    inProduction = settings.inProduction;
    changed = std::move(newChanged);
    if (attributes) Report();
}

void AttributionServiceStandIn::Report() {
    if (changed) Services::Answer([tell = changed, what = attribution] { tell(what); });
}

void AttributionServiceStandIn::Track(std::string eventToken, std::map<std::string, std::string> parameters) {
    if (started && enabled) events.push_back({std::move(eventToken), std::move(parameters)});
}

void PlatformAnalyticsStandIn::CheckDependencies(std::function<void(std::string)> done) {
    if (done) Services::Answer([done = std::move(done), answer = status] { done(answer); });
}
