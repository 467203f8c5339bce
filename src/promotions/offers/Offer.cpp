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
    MakeTrigger(Start, config.startTriggerConfig, &Offer::OnStart);
    MakeTrigger(WakeUp, config.wakeUpTriggerConfig, &Offer::OnWakeUp);
    MakeTrigger(BadgeEnd, config.badgeEndTriggerConfig, &Offer::OnBadgeEnd);
    MakeTrigger(Interrupt, config.interruptTriggerConfig, &Offer::OnInterrupt);
    MakeTrigger(Resume, config.resumeTriggerConfig, &Offer::OnResume);
    MakeTrigger(Kill, config.killTriggerConfig, &Offer::OnKill);
    MakeTrigger(Reset, config.resetTriggerConfig, &Offer::OnReset);
    MakeTrigger(Popup, config.popupTriggerConfig, &Offer::OnPopup);
    auto dismiss = std::make_shared<TriggerOnEventConfig>();
    dismiss->MaxActivations = 1;
    dismiss->activationEventConfig.EventsNames = {"DismissDisplays_" + Name()};
    MakeTrigger(Dismiss, dismiss, &Offer::OnDismiss);
}

Offer::~Offer() = default;

// Triggers

void Offer::MakeTrigger(Role role, std::shared_ptr<const TriggerConfig> config, void (Offer::*activated)()) {
    triggers[role] = Trigger::Make(std::move(config), engine.events, [this, activated] { (this->*activated)(); });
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
    triggers[role]->SoftReset();
    return time < 0 ? clock : time;  // a date that had passed before it was asked for
}
void Offer::ResetAndDisable(Role role) {
    if (triggers[role]) triggers[role]->Reset();
    Enable(role, false);
}

void Offer::OnStart() {
    if (!isEnabled || state != WaitStartTrigger) return;
    const int64_t last = Config->endOfActivationDate;
    last <= 0 || clock < last ? Enter(Active, TakeTime(Start)) : Enter(Killed, clock);
}

void Offer::OnWakeUp() {
    if (!isEnabled) return;
    if (state == WaitWakeUpTrigger) return Enter(WaitStartTrigger, TakeTime(WakeUp));
    Log::Info("PromotionOffer {} WakeUpTriggerActivated: Not waiting for wake up trigger, skipping...", Name());
}

void Offer::OnBadgeEnd() {
    if (!isEnabled || state != Active) return;
    const int64_t time = TakeTime(BadgeEnd);
    ResetAndDisable(Popup);
    if (std::exchange(isInterrupted, false) && triggers[Interrupt]) {
        Enable(Interrupt, true);
        triggers[Interrupt]->SoftReset();
    }
    if (triggers[Resume]) TakeTime(Resume);
    Enter(WaitWakeUpTrigger, time);
}

void Offer::OnInterrupt() {
    isInterrupted = true;
    engine.Deactivated(*this);
    if (triggers[Resume]) Arm(Resume, TakeTime(Interrupt));
}

void Offer::OnResume() {
    if (!GoDeeper()) return;
    isInterrupted = false;
    if (IsOfferActive()) {
        engine.Activated(*this);
        engine.ShowInPlaces(*this);
    }
    Arm(Interrupt, TakeTime(Resume));
    depth--;
}

void Offer::OnKill() {
    if (state != NotStarted && state != Killed) Enter(Killed, triggers[Kill]->LastActivation(clock));
}
void Offer::OnReset() {
    if (state != NotStarted && state != Killed) Enter(NotStarted, -1);
}

void Offer::OnPopup() {
    triggers[Popup]->SoftReset();
    if (!isEnabled) return;
    for (PromotionDisplay& display : displays) display.Shown = false;
    Enable(Popup, false);
    engine.ShowInPlaces(*this);
}

void Offer::OnDismiss() {
    engine.TakeFromPlaces(*this);
    ActivatePopUpTriggerAndDeactivateDismissTrigger();
}

// Time and states

void Offer::SetCurrentTimestamp(int64_t now) {
    if (state == Killed || isStuck || now < clock) return;
    const OfferState before = state;
    isStepping = true;
    Step(now);
    isStepping = false;
    if (state != before || isLayoutNeeded) Settle();
}

void Offer::Settle() {
    if (isStepping) return;
    engine.Save(*this);
    if (std::exchange(isLayoutNeeded, false) && state == Active) engine.delegates.delivery->RequestVisualAssets(*Config);
}

void Offer::Step(int64_t now) {
    clock = now;
    const int64_t end = Config->endDate, last = Config->endOfActivationDate;
    if ((end >= 0 && now >= end) || (last > 0 && now >= last && state != Active)) {
        clock = end;
        return Enter(Killed, now);
    }
    UpdateIsEnabled(now);
    ProcessTime(now);
}

void Offer::UpdateIsEnabled(int64_t now) {
    AskPlayer("IsEnabled");
    if (isEnabled == Config->isEnabled) return;
    isEnabled = Config->isEnabled;
    if (isEnabled) return Enter(state, now, true);
    for (Role role : {Start, WakeUp, Resume, BadgeEnd, Interrupt, Popup, Dismiss}) Enable(role, false);
    engine.Deactivated(*this);
}

void Offer::ProcessTime(int64_t now) {
    if (!isEnabled && state != NotStarted) return Give(Kill, now);
    constexpr int mostStates = 200;
    OfferState before;
    int states = 0;
    do {  // a trigger may lead on to the next state
        before = state;
        if (++states == mostStates) return BeginRoundAt(now);
        if (state != NotStarted && state != Killed)
            for (Role role : {Kill, Reset, Interrupt, Resume}) Give(role, now);
        if (state == NotStarted && now >= Config->startDate) Enter(WaitStartTrigger, Config->startDate < 0 ? now : Config->startDate);
        if (before != state) continue;
        if (before == WaitStartTrigger) triggers[Start] ? Give(Start, now) : Enter(Active, now);  // a new version may wait for less
        if (before == Active) Give(Popup, now), Give(BadgeEnd, now);
        if (before == WaitWakeUpTrigger) triggers[WakeUp] ? Give(WakeUp, now) : Enter(WaitStartTrigger, now);
    } while (state != before);
}

void Offer::BeginRoundAt(int64_t now) {
    for (Role role : {Start, WakeUp, BadgeEnd, Popup})
        if (triggers[role]) triggers[role]->SoftReset();
    Enter(state, now, true);
}

void Offer::Enter(OfferState next, int64_t time, bool again) {
    if (!isEnabled && next != NotStarted && next != Killed && state != NotStarted) return;
    if ((next == state && !again) || isStuck) return;
    if (!GoDeeper()) return;
    const OfferState previous = std::exchange(state, next);
    const int entry = ++entries;
    if (previous == Active && next != Active) LetGo(true);
    if (entry == entries) Begin(previous, time);
    depth--;
}

/// Whatever is told here may lead on to another state at once.
void Offer::Begin(OfferState previous, int64_t time) {
    const int entry = entries;
    const auto isOver = [&] { return entries != entry; };
    switch (state) {
        case NotStarted: return Forget();
        case WaitStartTrigger:
            if (Config->endOfActivationDate > 0 && time >= Config->endOfActivationDate) return Enter(Killed, time);
            if (previous == NotStarted) Arm(Kill, time), Arm(Reset, time);
            if (!isEnabled || isOver()) break;
            isInterrupted = false;
            Arm(Interrupt, time);
            if (!triggers[Start]) return Enter(Active, time);
            Arm(Start, time);
            break;
        case Active:
            lastActivation = time;
            isLayoutNeeded = true;
            engine.Activated(*this);
            if (!isOver()) Arm(Popup, time);
            if (!isOver()) Arm(BadgeEnd, time);
            break;
        case WaitWakeUpTrigger:
            if (!triggers[WakeUp]) return Enter(WaitStartTrigger, time);
            if (triggers[Interrupt]) {
                isInterrupted = false;
                Arm(Interrupt, time);
                Enable(Resume, false);
            }
            Arm(WakeUp, time);
            break;
        case Killed:
            for (int role = Start; role < RoleCount; role++)
                if (role != Reset) Enable(static_cast<Role>(role), false);
            break;
    }
    Settle();
}

bool Offer::GoDeeper() {
    constexpr int deepest = 16;
    if (depth < deepest) return ++depth;
    if (!std::exchange(isStuck, true))
        Config->Warn("its triggers set each other off without end, so it rests until the next start of the game");
    engine.Deactivated(*this);
    return false;
}

void Offer::LetGo(bool mayWait) {
    const auto whenLeft = [self = Ref<Offer>(this)] {
        if (self && self->state != Active) self->LetGo(false);
    };
    if (mayWait && engine.IsInFocus(*this, whenLeft)) return;
    engine.Deactivated(*this);
    for (PromotionDisplay& display : displays) display.Shown = false;
}

void Offer::Forget() {
    for (int role = Start; role < RoleCount; role++)
        if (role != Reset) ResetAndDisable(static_cast<Role>(role));
    clock = lastActivation = -1;
}

int64_t Offer::GetEndTimestamp() const {
    if (state != Active || clock < 0) return -1;
    const int64_t end = Config->endDate, badgeEnd = NextActivation(BadgeEnd);
    if (badgeEnd > clock && (end < 0 || badgeEnd < end)) return badgeEnd;
    return end > clock ? end : -1;
}

int64_t Offer::GetRemainingActiveTime() const {
    return std::max<int64_t>(0, GetEndTimestamp() - clock);
}

// Notices

int64_t Offer::NextBegin() const {
    if (state == Active || state == Killed) return -1;
    if (state == WaitStartTrigger) return NextActivation(Start);
    const int64_t waitsFrom = state == NotStarted ? Config->startDate : NextActivation(WakeUp);
    return waitsFrom >= 0 && triggers[Start] ? triggers[Start]->NextAfter(waitsFrom) : waitsFrom;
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
            const bool comes = begin >= 0 && (isBefore(moment, lastCall) || (state == NotStarted && !triggers[Start]));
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
    isVisible ? engine.ShowInPlaces(*this) : engine.TakeFromPlaces(*this);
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
    Enable(Dismiss, true);
}

void Offer::ActivatePopUpTriggerAndDeactivateDismissTrigger() {
    if (state == Active && triggers[Popup] && !triggers[Popup]->ReachedMaxActivations()) Arm(Popup, clock);
    ResetAndDisable(Dismiss);
    engine.Save(*this);
}

void Offer::SendGotDismissedEvents(DisplayType place) {
    engine.events.Publish("DisplayGotDismissed_" + Name());
    engine.events.Publish("DisplayGotDismissed_" + Name() + "_" + ::Name(place));
}

// Actions

int Offer::GetActionCount(const std::string& actionId) const {
    const auto found = actionCounts.find(actionId);
    return found == actionCounts.end() ? 0 : found->second;
}

void Offer::OnActionSuccess(bool dismiss, bool deactivate, bool kill) {
    if (kill && !IsOfferActive()) return Enter(Killed, clock);  // the answer came late
    if (state != Active || !isEnabled || (!dismiss && !deactivate && !kill)) return;
    if (!deactivate && !kill) engine.events.Publish("DismissDisplays_" + Name());
    if (dismiss) engine.TakeFromPlaces(*this);
    if (kill) return Enter(Killed, clock);
    if (!deactivate) return;
    ResetAndDisable(BadgeEnd);
    ResetAndDisable(Popup);
    if (state == Active) Enter(WaitWakeUpTrigger, clock);
}

// In the store

static constexpr const char* recordType = "Offer";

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
    Json& states = record.Set("Triggers", Json::Object());
    for (int role = Start; role < RoleCount; role++)
        if (triggers[role]) states.Set("Role" + std::to_string(role), triggers[role]->Save());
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
    if (!known) return false;
    state = *known;
    isInterrupted = record["InterruptPromotion"].AsSwitch();
    isEnabled = record["IsEnabled"].AsSwitch(true);
    lastActivation = record["LastActivationTimestamp"].AsWhole(-1);
    clock = record["CurrentTimestamp"].AsWhole(-1);
    for (const Json::Member& count : record["actionInfos"].Members()) actionCounts[count.name] = count.value.AsInt();
    for (PromotionDisplay& display : displays) display.Shown = record["Displays"][::Name(display.Config.Type)].AsSwitch();
    for (int role = Start; role < RoleCount; role++)
        if (triggers[role]) triggers[role]->Restore(record["Triggers"]["Role" + std::to_string(role)]);
    return true;
}

}  // namespace Corvalen::PromoSystem
