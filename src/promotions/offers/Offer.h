#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Ref.h"
#include "promotions/offers/OfferConfig.h"

namespace Corvalen::PromoSystem {

class PromoManager;
class Trigger;

enum class OfferState { NotStarted, WaitStartTrigger, Active, WaitWakeUpTrigger, Killed };
VALUE_NAMES(OfferState, NotStarted, WaitStartTrigger, Active, WaitWakeUpTrigger, Killed)

/// What one place shows of one offer.
struct PromotionDisplay {
    PromotionDisplayConfig Config;
    bool Shown = false;  // the player has seen and closed it
};

/// One offer of a campaign while the game runs. The engine owns it and ends it with the session: everybody else holds a Ref.
class Offer final : public Tracked {
public:
    Offer(OfferConfig& config, PromoManager& engine);
    ~Offer() override;

    Ref<OfferConfig> Config;  // never empty while the offer is there
    const std::string& Name() const { return Config->name; }
    OfferState State() const { return state; }
    /// Also enabled, and not suspended.
    bool IsOfferActive() const { return state == OfferState::Active && isEnabled && !isInterrupted && !isStuck; }
    /// What it shows is there.
    bool IsReady() const { return isReady; }
    /// Another offer took its place for a while.
    bool IsInterrupted() const { return isInterrupted; }
    /// Made from this configuration of one of its steps; null when it has none such.
    const Trigger* TriggerOf(const TriggerConfig& config) const;

    // Both ask the player's data first; that may show the offer or take it away.
    bool IsVisible();
    bool IsAuto();
    /// Takes over how important it is for this player, and where it shows.
    void UpdateDisplayConfigs();

    // Places
    PromotionDisplay* GetDisplay(DisplayType place);
    const PromotionDisplay* GetDisplay(DisplayType place) const { return const_cast<Offer*>(this)->GetDisplay(place); }
    /// Shows by itself there, and hasn't been seen yet.
    bool IsAutoDisplay(DisplayType place);

    // Time
    /// Only what is active can be bought: the rest has expired, also while it still shows.
    bool HasExpired() const { return state != OfferState::Active; }
    /// False for an offer without an end, and when that isn't known: no countdown then.
    bool HasEnd() const { return GetEndTimestamp() >= 0; }
    int64_t GetEndTimestamp() const;
    int64_t GetRemainingActiveTime() const;  // seconds, never negative
    int64_t LastActivation() const { return lastActivation; }
    int64_t NextBegin() const;  // -1 when nobody knows, and while it is active
    /// Other dates than its campaign has, until the engine ends.
    void OverrideTimestamps(int64_t start, int64_t end, int64_t endOfActivation);

    /// When the player should hear of it, in promotion time: any moment between these two. Nothing for never, as things are.
    struct Span {
        int64_t from = 0, until = 0;
    };
    std::optional<Span> TimeOf(const NotificationConfig& notice) const;

    // For those who show it
    void EnableDismissTrigger();
    /// Closed: it may come back when its popup trigger says so.
    void ActivatePopUpTriggerAndDeactivateDismissTrigger();
    void SendGotDismissedEvents(DisplayType place);
    int GetActionCount(const std::string& actionId) const;

private:
    friend class PromoManager;

    enum Role {
        StartTrigger,
        WakeUpTrigger,
        BadgeEndTrigger,
        InterruptTrigger,
        ResumeTrigger,
        KillTrigger,
        ResetTrigger,
        PopupTrigger,
        DismissTrigger,
        RoleCount
    };
    void MakeTrigger(Role role, std::shared_ptr<const TriggerConfig> config, void (Offer::*activated)());

    /// True when the player has a value of his own for it.
    bool AskPlayer(const char* property);

    void SetCurrentTimestamp(int64_t now);
    void Step(int64_t now);
    void UpdateIsEnabled(int64_t now);
    void ProcessTime(int64_t now);
    /// After an absence of many rounds: those that nobody saw don't count.
    void BeginRoundAt(int64_t now);
    void SetOfferState(OfferState next, int64_t time, bool again = false);
    void EnterState(OfferState previous, int64_t time);
    /// Saves it and asks for what it shows. After a long absence it has begun and ended many times: only the end of all that counts.
    void Settle();
    /// For what may lead to itself: true once it has done so too often.
    bool IsWithoutEnd();
    /// Leaves the list of active offers, once no place holds on to it.
    void DeactivateOfferIfNotInFocus(bool mayWait);
    void Forget();  // everything but what the player has used up

    // Triggers; nothing happens for roles that the offer doesn't have
    void Give(Role role, int64_t time);
    void Enable(Role role, bool on);
    int64_t NextActivation(Role role) const;  // -1 when nobody knows
    void Arm(Role role, int64_t time) { Enable(role, true), Give(role, time); }
    /// It has done its work: the moment that it told.
    int64_t TakeTime(Role role);
    void ResetAndDisable(Role role);

    void StartTriggerActivated();
    void WakeUpTriggerActivated();
    void BadgeEndTriggerActivated();
    void InterruptTriggerActivated();
    void ResumeTriggerActivated();
    void KillTriggerActivated();
    void ResetTriggerActivated();
    void PopUpTriggerActivated();
    void PopUpDismissedTriggerActivated();
    void OnActionSuccess(bool dismiss, bool deactivate, bool kill);

    std::string Save() const;
    /// False when that isn't such an offer: it begins anew.
    bool Load(std::string_view stored);

    PromoManager& engine;
    std::array<std::unique_ptr<Trigger>, RoleCount> triggers;
    OfferState state = OfferState::NotStarted;
    bool isInterrupted = false, isReady = false, isAuto, isVisible, isEnabled;
    bool isLayoutNeeded = false, isStuck = false;
    int steps = 0, depth = 0;  // calls that lie within each other: of time, and of what may lead to itself
    int entries = 0;           // of states
    int64_t clock = -1, lastActivation = -1;
    std::vector<PromotionDisplay> displays;
    std::map<std::string, int> actionCounts;
};

}  // namespace Corvalen::PromoSystem
