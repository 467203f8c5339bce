/*
 * Answers the two services' callbacks through Services::Tell with values from public fields, and
 * lists the tracked events.
 */
#include "engine/device/Measurement.h"

void AttributionServiceStandIn::Start(Settings settings, std::function<void(AttributionData)> newChanged) {
    started = true;
    inProduction = settings.inProduction;
    changed = std::move(newChanged);
    // Comes last because Report passes on the `changed` stored just above.
    if (attributes) Report();
}

void AttributionServiceStandIn::Report() {
    Services::Tell(changed, 0, attribution);
}

void AttributionServiceStandIn::Track(std::string eventToken, std::map<std::string, std::string> parameters) {
    // Events before Start or while disabled are dropped, not kept for later.
    if (started && enabled) events.push_back({std::move(eventToken), std::move(parameters)});
}

void PlatformAnalyticsStandIn::CheckDependencies(std::function<void(std::string)> done) {
    Services::Tell(done, 0, status);
}
