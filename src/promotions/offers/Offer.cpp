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
void Offer::Enable(Role role, bool on) {
    if (triggers[role]) triggers[role]->SetEnabled(on);
}
int64_t Offer::TakeTime(Role role) {
    const int64_t time = triggers[role]->LastActivation(clock);
    triggers[role]->SoftReset();
    Enable(role, false);
    return time;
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
    if (isEnabled && state == WaitWakeUpTrigger) Enter(WaitStartTrigger, TakeTime(WakeUp));
}

void Offer::OnBadgeEnd() {
    if (!isEnabled || state != Active) return;
    const int64_t time = TakeTime(BadgeEnd);
    ResetAndDisable(Popup);
    if (std::exchange(isInterrupted, false) && triggers[Interrupt]) {
        Enable(Interrupt, true);
        triggers[Interrupt]->SoftReset();
    }
    Enable(Resume, false);
    Enter(WaitWakeUpTrigger, time);
}

void Offer::OnInterrupt() {
    isInterrupted = true;
    engine.Deactivated(*this);
    if (!triggers[Resume]) return;
    Arm(Resume, triggers[Interrupt]->LastActivation(clock));
    Enable(Interrupt, false);
}

void Offer::OnResume() {
    isInterrupted = false;
    if (IsOfferActive()) {
        engine.Activated(*this);
        engine.ShowInPlaces(*this);
    }
    Enable(Interrupt, true);
    Enable(Resume, false);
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
    if (state == Killed || now < clock) return;
    const OfferState before = state;
    const bool isWithin = std::exchange(isStepping, true);  // an event of its own triggers
    Step(now);
    isStepping = isWithin;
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
    if (std::exchange(isEnabled, Config->isEnabled) == isEnabled) return;
    if (isEnabled) return Enter(state, now, true);
    for (Role role : {Start, WakeUp, Resume, BadgeEnd, Interrupt, Popup, Dismiss}) Enable(role, false);
    engine.Deactivated(*this);
}

void Offer::ProcessTime(int64_t now) {
    if (!isEnabled && state != NotStarted) return Give(Kill, now);
    OfferState before;
    do {  // a trigger may lead on to the next state
        before = state;
        if (state != NotStarted && state != Killed)
            for (Role role : {Kill, Reset, Interrupt, Resume}) Give(role, now);
        if (state == NotStarted && now >= Config->startDate) Enter(WaitStartTrigger, Config->startDate < 0 ? now : Config->startDate);
        if (before != state) continue;
        if (state == WaitStartTrigger) Give(Start, now);
        if (before == Active) Give(Popup, now), Give(BadgeEnd, now);
        if (before == WaitWakeUpTrigger) Give(WakeUp, now);
    } while (state != before);
}

void Offer::Enter(OfferState next, int64_t time, bool again) {
    if (!isEnabled && next != NotStarted && next != Killed && state != NotStarted) return;
    if (next == state && !again) return;
    const OfferState previous = state;
    switch (next) {
        case NotStarted:
            Deactivate();
            state = NotStarted;
            return Forget();
        case WaitStartTrigger:
            if (Config->endOfActivationDate > 0 && time >= Config->endOfActivationDate) return Enter(Killed, time);
            state = WaitStartTrigger;
            if (previous == NotStarted) Arm(Kill, time), Arm(Reset, time);
            if (isEnabled) {
                isInterrupted = false;
                Arm(Interrupt, time);
                if (!triggers[Start]) return Enter(Active, time);
                Arm(Start, time);
            }
            break;
        case Active:
            state = Active;
            lastActivation = time;
            engine.Activated(*this);
            Arm(Popup, time);
            Arm(BadgeEnd, time);
            isLayoutNeeded = true;
            break;
        case WaitWakeUpTrigger:
            Deactivate();
            state = WaitWakeUpTrigger;
            if (!triggers[WakeUp]) return Enter(WaitStartTrigger, time);
            Arm(WakeUp, time);
            break;
        case Killed:
            Deactivate();
            state = Killed;
            for (int role = Start; role < RoleCount; role++)
                if (role != Reset) Enable(static_cast<Role>(role), false);
            break;
    }
    Settle();
}

void Offer::Deactivate() {
    if (state == Active) LetGo(true);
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
    const int64_t end = Config->endDate, badgeEnd = triggers[BadgeEnd] ? triggers[BadgeEnd]->TimeOfNextActivation() : -1;
    if (badgeEnd > clock && (end < 0 || badgeEnd < end)) return badgeEnd;
    return end > clock ? end : -1;
}

int64_t Offer::GetRemainingActiveTime() const {
    return std::max<int64_t>(0, GetEndTimestamp() - clock);
}

// Notices

int64_t Offer::NextBeginAfter(int64_t time) const {
    return time >= 0 && triggers[Start] ? triggers[Start]->NextAfter(time) : time;
}

int64_t Offer::SecondsUntil(const NotificationConfig& notice) const {
    if (!isEnabled || isInterrupted || state == Killed) return -1;
    const int64_t last = Config->endOfActivationDate, end = Config->endDate, delta = notice.DeltaTime;
    int64_t begin = -1;
    if (state == NotStarted) begin = NextBeginAfter(Config->startDate);
    if (state == WaitStartTrigger && triggers[Start]) begin = triggers[Start]->TimeOfNextActivation();
    if (state == WaitWakeUpTrigger) begin = NextBeginAfter(triggers[WakeUp]->TimeOfNextActivation());
    const auto isInTime = [&](int64_t moment) { return begin >= 0 && (moment < last || (state == NotStarted && !triggers[Start])); };
    const auto at = [&](int64_t moment, bool counts) { return counts && moment > clock ? moment - clock : -1; };
    switch (notice.Type) {
        case NotificationType::BeforeBegin: return at(begin - delta, isInTime(begin));
        case NotificationType::AfterBegin:
            return state == Active ? at(lastActivation + delta, true) : at(begin + delta, isInTime(begin + delta));
        case NotificationType::BeforeEnd: return at(GetEndTimestamp() - delta, HasEnd());
        case NotificationType::AfterStartDate: {
            const int64_t moment = Config->startDate + delta;
            return at(moment, state != Active && lastActivation < 0 && moment < end && moment < last);
        }
        case NotificationType::BeforeEndDate: return at(end - delta, end >= 0 && (state == Active || end - delta < last));
    }
    return -1;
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
    if (std::exchange(isVisible, Config->isVisible) != isVisible) isVisible ? engine.ShowInPlaces(*this) : engine.TakeFromPlaces(*this);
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
