#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "engine/data/Json.h"
#include "engine/objects/Event.h"
#include "promotions/offers/TriggerConfig.h"

namespace Corvalen::PromoSystem {

/// Counts calls that lie within each other.
class Within {
public:
    explicit Within(int& depth) : depth(depth) { ++depth; }
    ~Within() { --depth; }
    Within(const Within&) = delete;

private:
    int& depth;
};

/// What happens, by name. Everybody who waits for a name has reacted when Publish returns, and so have those who wait for what they
/// publish. Names that call each other without end are cut off.
class PromoEventDispatcher {
public:
    std::function<void()> BeforeFirst;  // brings the time up to now; what follows from an event happens at the same moment

    void PublishPromoEvent(const std::string& name);
    Event<const std::string&>& Named(const std::string& name) { return events[name].heard; }

private:
    struct NamedEvent {
        Event<const std::string&> heard;
        int times = 0;  // since the event that everything now follows from
        bool isCutOff = false;
    };
    std::map<std::string, NamedEvent> events;
    int depth = 0;
};

/// Waits for a set of names while it is switched on.
class MultiTriggerEvent final : public Tracked {
public:
    MultiTriggerEvent(const MultiTriggerEventInfo& info, PromoEventDispatcher& events, std::function<void()> completed);
    void SetEnabled(bool on);
    void ResetTriggerEvents() { heard.clear(); }

    Json Save() const;
    void Load(const Json& stored);

private:
    void EventReceived(const std::string& name);

    const MultiTriggerEventInfo& info;
    PromoEventDispatcher& events;
    std::function<void()> completed;
    std::set<std::string> heard;
    bool isEnabled = false;
};

/// Tells its owner when a moment has come. The owner switches it on, gives it the time, and resets it once it has made use of it.
class Trigger {
public:
    /// Null without a configuration.
    static std::unique_ptr<Trigger> InstantiateTrigger(std::shared_ptr<const TriggerConfig> config, PromoEventDispatcher& events,
                                                       std::function<void()> activated);
    virtual ~Trigger() = default;

    void SetEnabled(bool on);
    bool ReachedMaxActivations() const { return config->MaxActivations >= 1 && activations >= config->MaxActivations; }
    virtual void SetCurrentTimestamp(int64_t now) = 0;
    /// -1 when that isn't known.
    virtual int64_t TimeOfNextActivation() const { return -1; }
    /// The same, if it were switched on at that moment.
    virtual int64_t NextAfter(int64_t /*time*/) const { return -1; }
    /// Triggers that wait for names have no time of their own.
    virtual int64_t LastActivation(int64_t /*otherwise*/) const { return lastActivation; }

    bool IsMadeFrom(const TriggerConfig& other) const { return config.get() == &other; }
    int Activations() const { return activations; }
    /// Complete sets of names since the last activation.
    virtual int EventCount() const { return 0; }

    /// As new, but for being switched on.
    virtual void ResetTrigger();
    /// Only forgets the time.
    virtual void SoftResetTrigger() { clock = -1; }

    virtual Json Save() const;
    /// Goes on from there. When campaigns have made another kind of trigger of it, it begins anew.
    void Restore(const Json& stored);

protected:
    virtual void Load(const Json& stored);
    Trigger(std::shared_ptr<const TriggerConfig> config, PromoEventDispatcher& events, std::function<void()> activated);
    bool CanActivate() const { return isEnabled && !ReachedMaxActivations(); }
    virtual void Activate(int64_t time);
    virtual void UpdateState();

    std::shared_ptr<const TriggerConfig> config;
    PromoEventDispatcher& events;
    bool isEnabled = false;
    int64_t clock = -1;

private:
    std::function<void()> activated;
    MultiTriggerEvent resets, enables, disables;
    bool isListening = false;  // to what switches it on; from the first time on that it was
    int activations = 0;
    int64_t lastActivation = -1;
};

}  // namespace Corvalen::PromoSystem
