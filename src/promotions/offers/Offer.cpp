#include "promotions/offers/Offer.h"

#include <algorithm>

#include "core/persistence/GenericSerializer.h"
#include "engine/data/Log.h"
#include "promotions/offers/PromoManager.h"
#include "promotions/offers/Trigger.h"

namespace Corvalen::PromoSystem {

using enum OfferState;

Offer::Offer(OfferConfig& config, PromoManager& engine)
    : Config(&config), engine(engine), isAuto(config.isAuto), isVisible(config.isVisible), isEnabled(config.isEnabled) {
    for (const PromotionDisplayConfig& display : config.displayConfigs) displays.push_back({display});
    MakeTrigger(StartTrigger, config.startTriggerConfig, &Offer::StartTriggerActivated);
    MakeTrigger(WakeUpTrigger, config.wakeUpTriggerConfig, &Offer::WakeUpTriggerActivated);
    MakeTrigger(BadgeEndTrigger, config.badgeEndTriggerConfig, &Offer::BadgeEndTriggerActivated);
    MakeTrigger(InterruptTrigger, config.interruptTriggerConfig, &Offer::InterruptTriggerActivated);
    MakeTrigger(ResumeTrigger, config.resumeTriggerConfig, &Offer::ResumeTriggerActivated);
    MakeTrigger(KillTrigger, config.killTriggerConfig, &Offer::KillTriggerActivated);
    MakeTrigger(ResetTrigger, config.resetTriggerConfig, &Offer::ResetTriggerActivated);
    MakeTrigger(PopupTrigger, config.popupTriggerConfig, &Offer::PopUpTriggerActivated);
    auto dismiss = std::make_shared<TriggerOnEventConfig>();
    dismiss->MaxActivations = 1;
    dismiss->activationEventConfig.EventsNames = {"DismissDisplays_" + Name()};
    MakeTrigger(DismissTrigger, dismiss, &Offer::PopUpDismissedTriggerActivated);
}

Offer::~Offer() = default;

// Triggers

void Offer::MakeTrigger(Role role, std::shared_ptr<const TriggerConfig> config, void (Offer::*activated)()) {
    triggers[role] = Trigger::InstantiateTrigger(std::move(config), engine.events, [this, activated] { (this->*activated)(); });
}
const Trigger* Offer::TriggerOf(const TriggerConfig& config) const {
    for (const auto& trigger : triggers)
        if (trigger && trigger->IsMadeFrom(config)) return trigger.get();
    return nullptr;
}
void Offer::Give(Role role, int64_t time) {
    if (triggers[role]) triggers[role]->SetCurrentTimestamp(time);
}
int64_t Offer::NextActivation(Role role) const {
    return triggers[role] ? triggers[role]->TimeOfNextActivation() : -1;
}
void Offer::Enable(Role role, bool on) {
    if (triggers[role]) triggers[role]->SetEnabled(on);
}
int64_t Offer::TakeTime(Role role) {
    const int64_t time = triggers[role]->LastActivation(clock);
    Enable(role, false);
    triggers[role]->SoftResetTrigger();
    return time < 0 ? clock : time;  // a date that had passed before it was asked for
}
void Offer::ResetAndDisable(Role role) {
    if (triggers[role]) triggers[role]->ResetTrigger();
    Enable(role, false);
}

void Offer::StartTriggerActivated() {
    if (!isEnabled || state != WaitStartTrigger) return;
    const int64_t last = Config->endOfActivationDate;
    last <= 0 || clock < last ? SetOfferState(Active, TakeTime(StartTrigger)) : SetOfferState(Killed, clock);
}

void Offer::WakeUpTriggerActivated() {
    if (!isEnabled) return;
    if (state == WaitWakeUpTrigger) return SetOfferState(WaitStartTrigger, TakeTime(WakeUpTrigger));
    Log::Info("PromotionOffer {} WakeUpTriggerActivated: Not waiting for wake up trigger, skipping...", Name());
}

void Offer::BadgeEndTriggerActivated() {
    if (!isEnabled || state != Active) return;
    const int64_t time = TakeTime(BadgeEndTrigger);
    ResetAndDisable(PopupTrigger);
    if (std::exchange(isInterrupted, false) && triggers[InterruptTrigger]) {
        Enable(InterruptTrigger, true);
        triggers[InterruptTrigger]->SoftResetTrigger();
    }
    if (triggers[ResumeTrigger]) TakeTime(ResumeTrigger);
    SetOfferState(WaitWakeUpTrigger, time);
}

void Offer::InterruptTriggerActivated() {
    isInterrupted = true;
    engine.OfferDeactivated(*this);
    if (triggers[ResumeTrigger]) Arm(ResumeTrigger, TakeTime(InterruptTrigger));
}

void Offer::ResumeTriggerActivated() {
    const Within call(depth);
    if (IsWithoutEnd()) return;
    isInterrupted = false;
    if (IsOfferActive()) {
        engine.OfferActivated(*this);
        engine.AddOfferToComponents(*this);
    }
    Arm(InterruptTrigger, TakeTime(ResumeTrigger));
}

void Offer::KillTriggerActivated() {
    if (state != NotStarted && state != Killed) SetOfferState(Killed, triggers[KillTrigger]->LastActivation(clock));
}
void Offer::ResetTriggerActivated() {
    if (state != NotStarted && state != Killed) SetOfferState(NotStarted, -1);
}

void Offer::PopUpTriggerActivated() {
    triggers[PopupTrigger]->SoftResetTrigger();
    if (!isEnabled) return;
    for (PromotionDisplay& display : displays) display.Shown = false;
    Enable(PopupTrigger, false);
    engine.AddOfferToComponents(*this);
}

void Offer::PopUpDismissedTriggerActivated() {
    engine.RemoveOfferFromComponents(*this);
    ActivatePopUpTriggerAndDeactivateDismissTrigger();
}

// Time and states

void Offer::SetCurrentTimestamp(int64_t now) {
    if (state == Killed || isStuck || now < clock) return;
    const OfferState before = state;
    {
        const Within step(steps);
        Step(now);
    }
    if (state != before || isLayoutNeeded) Settle();
}

void Offer::Settle() {
    if (steps > 0) return;
    engine.SaveOfferData(*this);
    if (std::exchange(isLayoutNeeded, false) && state == Active) engine.delegates.delivery->RequestVisualAssets(*Config);
}

void Offer::Step(int64_t now) {
    clock = now;
    const int64_t end = Config->endDate, last = Config->endOfActivationDate;
    if ((end >= 0 && now >= end) || (last > 0 && now >= last && state != Active)) {
        clock = end;
        return SetOfferState(Killed, now);
    }
    UpdateIsEnabled(now);
    ProcessTime(now);
}

void Offer::UpdateIsEnabled(int64_t now) {
    AskPlayer("IsEnabled");
    if (isEnabled == Config->isEnabled) return;
    isEnabled = Config->isEnabled;
    if (isEnabled) return SetOfferState(state, now, true);
    for (Role role : {StartTrigger, WakeUpTrigger, ResumeTrigger, BadgeEndTrigger, InterruptTrigger, PopupTrigger, DismissTrigger})
        Enable(role, false);
    engine.OfferDeactivated(*this);
}

void Offer::ProcessTime(int64_t now) {
    if (!isEnabled && state != NotStarted) return Give(KillTrigger, now);
    constexpr int mostStates = 200;
    OfferState before;
    int states = 0;
    do {  // a trigger may lead on to the next state
        before = state;
        if (++states == mostStates) return BeginRoundAt(now);
        if (state != NotStarted && state != Killed)
            for (Role role : {KillTrigger, ResetTrigger, InterruptTrigger, ResumeTrigger}) Give(role, now);
        if (state == NotStarted && now >= Config->startDate)
            SetOfferState(WaitStartTrigger, Config->startDate < 0 ? now : Config->startDate);
        if (before != state) continue;
        if (before == WaitStartTrigger)
            triggers[StartTrigger] ? Give(StartTrigger, now) : SetOfferState(Active, now);  // a new version may wait for less
        if (before == Active) {
            Give(PopupTrigger, now);
            Give(BadgeEndTrigger, now);
        }
        if (before == WaitWakeUpTrigger) triggers[WakeUpTrigger] ? Give(WakeUpTrigger, now) : SetOfferState(WaitStartTrigger, now);
    } while (state != before);
}

void Offer::BeginRoundAt(int64_t now) {
    for (Role role : {StartTrigger, WakeUpTrigger, BadgeEndTrigger, PopupTrigger})
        if (triggers[role]) triggers[role]->SoftResetTrigger();
    SetOfferState(state, now, true);
}

void Offer::SetOfferState(OfferState next, int64_t time, bool again) {
    if (!isEnabled && next != NotStarted && next != Killed && state != NotStarted) return;
    if ((next == state && !again) || isStuck) return;
    const Within call(depth);
    if (IsWithoutEnd()) return;
    const OfferState previous = std::exchange(state, next);
    const int entry = ++entries;
    if (previous == Active && next != Active) DeactivateOfferIfNotInFocus(true);
    if (entry == entries) EnterState(previous, time);
}

/// Whatever is told here may lead on to another state at once.
void Offer::EnterState(OfferState previous, int64_t time) {
    const int entry = entries;
    const auto isOver = [&] { return entries != entry; };
    switch (state) {
        case NotStarted: return Forget();
        case WaitStartTrigger:
            if (Config->endOfActivationDate > 0 && time >= Config->endOfActivationDate) return SetOfferState(Killed, time);
            if (previous == NotStarted) {
                Arm(KillTrigger, time);
                Arm(ResetTrigger, time);
            }
            if (!isEnabled || isOver()) break;
            isInterrupted = false;
            Arm(InterruptTrigger, time);
            if (!triggers[StartTrigger]) return SetOfferState(Active, time);
            Arm(StartTrigger, time);
            break;
        case Active:
            lastActivation = time;
            isLayoutNeeded = true;
            engine.OfferActivated(*this);
            if (!isOver()) Arm(PopupTrigger, time);
            if (!isOver()) Arm(BadgeEndTrigger, time);
            break;
        case WaitWakeUpTrigger:
            if (!triggers[WakeUpTrigger]) return SetOfferState(WaitStartTrigger, time);
            if (triggers[InterruptTrigger]) {
                isInterrupted = false;
                Arm(InterruptTrigger, time);
                Enable(ResumeTrigger, false);
            }
            Arm(WakeUpTrigger, time);
            break;
        case Killed:
            for (int role = StartTrigger; role < RoleCount; role++)
                if (role != ResetTrigger) Enable(static_cast<Role>(role), false);
            break;
    }
    Settle();
}

bool Offer::IsWithoutEnd() {
    constexpr int deepest = 16;
    if (depth <= deepest) return false;
    if (!std::exchange(isStuck, true))
        Config->Warn("its triggers set each other off without end, so it rests until the next start of the game");
    engine.OfferDeactivated(*this);
    return true;
}

void Offer::DeactivateOfferIfNotInFocus(bool mayWait) {
    const auto whenLeft = [self = Ref<Offer>(this)] {
        if (self && self->state != Active) self->DeactivateOfferIfNotInFocus(false);
    };
    if (mayWait && engine.IsOfferInFocusForAnyDisplay(*this, whenLeft)) return;
    engine.OfferDeactivated(*this);
    for (PromotionDisplay& display : displays) display.Shown = false;
}

void Offer::Forget() {
    for (int role = StartTrigger; role < RoleCount; role++)
        if (role != ResetTrigger) ResetAndDisable(static_cast<Role>(role));
    clock = lastActivation = -1;
}

int64_t Offer::GetEndTimestamp() const {
    if (state != Active || clock < 0) return -1;
    const int64_t end = Config->endDate, badgeEnd = NextActivation(BadgeEndTrigger);
    if (badgeEnd > clock && (end < 0 || badgeEnd < end)) return badgeEnd;
    return end > clock ? end : -1;
}

int64_t Offer::GetRemainingActiveTime() const {
    return std::max<int64_t>(0, GetEndTimestamp() - clock);
}

void Offer::OverrideTimestamps(int64_t start, int64_t end, int64_t endOfActivation) {
    Config->startDate = start;
    Config->endDate = end;
    Config->endOfActivationDate = endOfActivation;
}

// Notices

int64_t Offer::NextBegin() const {
    if (state == Active || state == Killed) return -1;
    if (state == WaitStartTrigger) return NextActivation(StartTrigger);
    const int64_t waitsFrom = state == NotStarted ? Config->startDate : NextActivation(WakeUpTrigger);
    return waitsFrom >= 0 && triggers[StartTrigger] ? triggers[StartTrigger]->NextAfter(waitsFrom) : waitsFrom;
}

std::optional<Offer::Span> Offer::TimeOf(const NotificationConfig& notice) const {
    if (!isEnabled || isInterrupted || state == Killed) return {};
    constexpr int64_t hour = 3600;  // not all players at once
    const int64_t lastCall = Config->endOfActivationDate, end = Config->endDate, delta = notice.DeltaTime;
    const auto span = [&](int64_t from, int64_t until) {
        return from > clock && from <= until ? std::optional(Span{from, std::min(from + hour, until)}) : std::nullopt;
    };
    const auto isBefore = [](int64_t moment, int64_t last) { return moment < last; };  // never before a date that isn't there
    switch (notice.Type) {
        case NotificationType::BeforeBegin: {
            const int64_t begin = NextBegin();
            const bool comes = begin >= 0 && (isBefore(begin, lastCall) || (state == NotStarted && lastCall <= 0));
            return comes ? span(begin - delta, begin) : std::nullopt;
        }
        case NotificationType::AfterBegin: {
            if (state == Active) return span(lastActivation + delta, HasEnd() ? GetEndTimestamp() - 1 : INT64_MAX);
            const int64_t begin = NextBegin(), moment = begin + delta;
            const bool comes = begin >= 0 && (isBefore(moment, lastCall) || (state == NotStarted && !triggers[StartTrigger]));
            return comes ? span(moment, INT64_MAX) : std::nullopt;
        }
        case NotificationType::BeforeEnd: return HasEnd() ? span(GetEndTimestamp() - delta, GetEndTimestamp()) : std::nullopt;
        case NotificationType::AfterStartDate: {
            const bool isNew = (state == NotStarted || state == WaitStartTrigger) && lastActivation < 0;
            return isNew ? span(Config->startDate + delta, std::min(end, lastCall) - 1) : std::nullopt;
        }
        case NotificationType::BeforeEndDate:
            return end >= 0 && (state == Active || isBefore(end - delta, lastCall)) ? span(end - delta, end) : std::nullopt;
    }
    return {};
}

// What it shows

bool Offer::AskPlayer(const char* property) {
    return Config->ProcessDataAccess(property, engine.playerValues);
}

void Offer::UpdateDisplayConfigs() {
    AskPlayer("OfferPriority");
    if (!AskPlayer("DisplayConfigs")) return;
    std::vector<PromotionDisplay> next;
    for (const PromotionDisplayConfig& display : Config->displayConfigs) {
        const PromotionDisplay* known = GetDisplay(display.Type);
        next.push_back({display, known && known->Shown});
    }
    displays = std::move(next);
}

bool Offer::IsVisible() {
    AskPlayer("IsVisible");
    if (isVisible == Config->isVisible) return isVisible;
    isVisible = Config->isVisible;
    isVisible ? engine.AddOfferToComponents(*this) : engine.RemoveOfferFromComponents(*this);
    return isVisible;
}

bool Offer::IsAuto() {
    AskPlayer("IsAuto");
    return isAuto = Config->isAuto;
}

PromotionDisplay* Offer::GetDisplay(DisplayType place) {
    const auto found = std::ranges::find(displays, place, [](const PromotionDisplay& display) { return display.Config.Type; });
    return found == displays.end() ? nullptr : &*found;
}

bool Offer::IsAutoDisplay(DisplayType place) {
    const PromotionDisplay* display = GetDisplay(place);
    return display && !display->Shown && (Config->offerType == OfferType::Triggered || IsAuto());
}

void Offer::EnableDismissTrigger() {
    Enable(DismissTrigger, true);
}

void Offer::ActivatePopUpTriggerAndDeactivateDismissTrigger() {
    if (state == Active && triggers[PopupTrigger] && !triggers[PopupTrigger]->ReachedMaxActivations()) Arm(PopupTrigger, clock);
    ResetAndDisable(DismissTrigger);
    engine.SaveOfferData(*this);
}

void Offer::SendGotDismissedEvents(DisplayType place) {
    engine.events.PublishPromoEvent("DisplayGotDismissed_" + Name());
    engine.events.PublishPromoEvent("DisplayGotDismissed_" + Name() + "_" + ::Name(place));
}

// Actions

int Offer::GetActionCount(const std::string& actionId) const {
    const auto found = actionCounts.find(actionId);
    return found == actionCounts.end() ? 0 : found->second;
}

void Offer::OnActionSuccess(bool dismiss, bool deactivate, bool kill) {
    if (kill && !IsOfferActive()) return SetOfferState(Killed, clock);  // the answer came late
    if (state != Active || !isEnabled || (!dismiss && !deactivate && !kill)) return;
    if (!deactivate && !kill) engine.events.PublishPromoEvent("DismissDisplays_" + Name());
    if (dismiss) engine.RemoveOfferFromComponents(*this);
    if (kill) return SetOfferState(Killed, clock);
    if (!deactivate) return;
    ResetAndDisable(BadgeEndTrigger);
    ResetAndDisable(PopupTrigger);
    if (state == Active) SetOfferState(WaitWakeUpTrigger, clock);
}

// In the store

static constexpr const char* recordType = "Offer";
static constexpr const char* triggerNames[] = {"StartTrigger", "WakeUpTrigger", "BadgeEndTrigger", "InterruptTrigger", "ResumeTrigger",
                                               "KillTrigger",  "ResetTrigger",  "PopupTrigger",    "DismissTrigger"};  // by role

std::string Offer::Save() const {
    Json record = Json::Object({{"OfferState", ::Name(state)},
                                {"InterruptPromotion", isInterrupted},
                                {"LastActivationTimestamp", lastActivation},
                                {"CurrentTimestamp", clock},
                                {"IsEnabled", isEnabled}});
    Json& counts = record.Set("actionInfos", Json::Object());
    for (const auto& [action, count] : actionCounts) counts.Set(action, count);
    Json& shown = record.Set("Displays", Json::Object());
    for (const PromotionDisplay& display : displays) shown.Set(::Name(display.Config.Type), display.Shown);
    for (int role = StartTrigger; role < RoleCount; role++)
        if (triggers[role]) record.Set(triggerNames[role], triggers[role]->Save());
    return GenericSerializer::detail::ToXml(record, recordType);
}

bool Offer::Load(std::string_view stored) {
    Json record;
    try {
        record = GenericSerializer::detail::FromXml(stored, recordType);
    } catch (const std::exception& fault) {
        Log::Warning("the offer {} begins anew: {}", Name(), fault.what());
        return false;
    }
    const std::optional<OfferState> known = Parse<OfferState>(record["OfferState"].AsText());
    if (!known || (known != Killed && !record.Has(triggerNames[DismissTrigger]))) {  // what is over stays so
        Log::Warning("the offer {} begins anew: its record isn't whole", Name());
        return false;
    }
    state = *known;
    isInterrupted = record["InterruptPromotion"].AsSwitch();
    isEnabled = record["IsEnabled"].AsSwitch(true);
    lastActivation = record["LastActivationTimestamp"].AsWhole(-1);
    clock = record["CurrentTimestamp"].AsWhole(-1);
    for (const Json::Member& count : record["actionInfos"].Members()) actionCounts[count.name] = count.value.AsInt();
    for (PromotionDisplay& display : displays) display.Shown = record["Displays"][::Name(display.Config.Type)].AsSwitch();
    for (int role = StartTrigger; role < RoleCount; role++)
        if (triggers[role]) triggers[role]->Restore(record[triggerNames[role]]);
    return true;
}

}  // namespace Corvalen::PromoSystem
