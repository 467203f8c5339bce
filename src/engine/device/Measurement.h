/*
 * Declares two measuring services, each as an interface and an implementation that works in
 * memory. The implementations record what the game asks in public fields and answer with values
 * that were put into such fields beforehand. The aliases StandIn and Interface link the two
 * classes of a pair in both directions.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/device/Services.h"

/// Tells which advertisement brought the player here, and counts milestones for it.
class AttributionService : public OutsideService {
public:
    using StandIn = class AttributionServiceStandIn;

    struct Settings {
        std::string appToken;
        bool inProduction = false, buffersEvents = false;
        std::vector<int64_t> secret;  // five numbers, or none
        std::string urlStrategy;
    };
    struct AttributionData {
        std::string AdGroup, AdId, Campaign, ClickLabel, TrackerName, TrackerToken, Network, Creative;
    };

    virtual void Start(Settings settings, std::function<void(AttributionData)> changed) = 0;
    virtual void SetEnabled(bool on) = 0;
    virtual void Track(std::string eventToken, std::map<std::string, std::string> parameters = {}) = 0;
};

class AttributionServiceStandIn final : public AttributionService {
public:
    using Interface = AttributionService;

    bool attributes = false;  // reports the attribution after the start
    // What Report hands over. It has to be filled before Start if `attributes` is on, since Start
    // then reports at once.
    AttributionData attribution;

    struct Event {
        std::string token;
        std::map<std::string, std::string> parameters;
    };
    // Track needs both `started` and `enabled`; as `enabled` begins true, Start alone is enough.
    // SetEnabled(false) leaves the events recorded so far in place.
    bool started = false, inProduction = false, enabled = true;
    std::vector<Event> events;

    /// The service has found out something new.
    void Report();

    void Start(Settings settings, std::function<void(AttributionData)> changed) override;
    void SetEnabled(bool on) override { enabled = on; }
    void Track(std::string eventToken, std::map<std::string, std::string> parameters) override;

private:
    // Kept from the latest Start, so that Report can be called again whenever `attribution` has
    // been changed.
    std::function<void(AttributionData)> changed;
};

/// The platform's own counting of sessions and events.
class PlatformAnalytics : public OutsideService {
public:
    using StandIn = class PlatformAnalyticsStandIn;

    /// Tells "Available", or what is missing.
    virtual void CheckDependencies(std::function<void(std::string status)> done) = 0;
    virtual void SetCollection(bool on) = 0;
    virtual void SetSessionTimeout(int seconds) = 0;
    virtual void SetUserId(std::string userId) = 0;
    virtual void LogEvent(std::string name) = 0;
};

class PlatformAnalyticsStandIn final : public PlatformAnalytics {
public:
    using Interface = PlatformAnalytics;

    // Passed on as it stands by CheckDependencies; another text here plays a device on which
    // something is missing.
    std::string status = "Available";

    // LogEvent doesn't look at this: `events` grows either way, so whoever reads the list has to
    // check both.
    bool collects = false;
    int sessionTimeout = 0;
    std::string userId;
    std::vector<std::string> events;

    void CheckDependencies(std::function<void(std::string)> done) override;
    void SetCollection(bool on) override { collects = on; }
    void SetSessionTimeout(int seconds) override { sessionTimeout = seconds; }
    void SetUserId(std::string id) override { userId = std::move(id); }
    void LogEvent(std::string name) override { events.push_back(std::move(name)); }
};
