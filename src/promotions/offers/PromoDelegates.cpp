#include "promotions/offers/PromoDelegates.h"

#include <algorithm>
#include <map>

#include "engine/data/Text.h"
#include "engine/device/OutsideApps.h"
#include "promotions/offers/PromoManager.h"
#include "promotions/offers/PromotionComponent.h"

namespace Corvalen::PromoSystem {

// Actions

ActionResult ActionDelegate::OpenURL(const std::string& url) {
    return Browser::Open(url) ? ActionResult::Success : ActionResult::Fail;
}

using ActionMethod = ActionResult (*)(ActionDelegate&, const std::string& parameter, Offer&);
static const std::map<std::string_view, ActionMethod>& ActionMethods() {
    static const std::map<std::string_view, ActionMethod> methods = {
        {"Purchase", [](ActionDelegate& game, const std::string& product, Offer&) { return game.Purchase(product); }},
        {"RedirectToTarget",
         [](ActionDelegate& game, const std::string& target, Offer& offer) { return game.RedirectToTarget(target, offer); }},
        {"OpenURL", [](ActionDelegate& game, const std::string& url, Offer&) { return game.OpenURL(url); }},
        {"Dismiss", [](ActionDelegate& game, const std::string&, Offer&) { return game.Dismiss(); }}};
    return methods;
}
bool ActionDelegate::Knows(std::string_view method) {
    return ActionMethods().contains(method);
}
ActionResult ActionDelegate::Execute(std::string_view method, const std::string& parameter, Offer& offer) {
    return ActionMethods().at(method)(*this, parameter, offer);
}

// Places

bool LayoutDelegate::CanShowPromotionDisplayForComponent(const PromotionComponent& component) {
    return !component.TakesTurns() || std::ranges::none_of(PromoManager::DisplayComponents(), [&](const Ref<PromotionComponent>& other) {
        return other.Get() != &component && other->TakesTurns() && other->IsShowingDisplay();
    });
}

PromotionComponent* LayoutDelegate::GetActiveComponentWithName(std::string_view componentId, bool searchesAlsoComponentFamily) {
    for (const Ref<PromotionComponent>& place : PromoManager::DisplayComponents())
        if (place->promotionComponentName == componentId || (searchesAlsoComponentFamily && place->promotionComponentFamily == componentId))
            return place.Get();
    return nullptr;
}

// Time

static constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;

std::string TimerDelegate::GetTimeLeftString(int64_t seconds, int numberOfDateComponents) const {
    constexpr int64_t mostHours = 99;  // without days
    std::vector<std::string> units;
    if (seconds / hour <= mostHours)
        units.push_back(Format("{:02}h", seconds / hour));
    else {
        const int64_t days = seconds / day, hours = seconds % day / hour;
        if (days >= 7) units.push_back(Format("{}w", days / 7));
        if (days % 7 > 0) units.push_back(Format("{}d", days % 7));
        if (hours > 0) units.push_back(Format("{:02}h", hours));
    }
    units.push_back(Format("{:02}m", seconds % hour / minute));
    units.push_back(Format("{:02}s", seconds % minute));
    std::string text = units.front();
    for (size_t i = 1; i < units.size() && std::cmp_less(i, numberOfDateComponents); i++) text += " " + units[i];
    return text;
}

int64_t NotificationDelegate::ForceDaytime(int64_t seconds) const {
    constexpr int hoursADay = 24;
    const int then = static_cast<int>((PromoTime::Now() + seconds) % day / hour), end = ProhibitedTimeSpanEnd();
    const bool isNight = then >= ProhibitedTimeSpanBegin() || then < end;
    return isNight ? seconds + (end - then + hoursADay) % hoursADay * hour : seconds;
}

}  // namespace Corvalen::PromoSystem
