/*
 * Keeps the names of the current and the previous screen. Page changes and popup changes from the
 * UIManager both end in UpdateCurrentState, which drops names that don't count as a new place and
 * otherwise raises Left and Entered. The filters compare names after the "UI" prefix has been cut
 * off.
 */
#include "analytics/UIStateDetector.h"

#include <map>
#include <set>

#include "ui/screens/UIManager.h"

REGISTER(UIStateDetector) {}

namespace {

using Names = std::set<std::string>;

const Names genericFilter{"CurrencyFeedback", "GenericPrizePopup",  "ShopPage",          "WaitingPopup",
                          "WaitConnectPopup", "InputBlockingPopup", "MultiplePrizePopup"};

const std::map<std::string, Names> stateFilterForState{
    {"ShopPopup",
     {"ShopBoxInfoPopup", "ShopDealDescriptionPopup", "FreeCoinsPopup", "FacebookInviteLoginPopup", "ShopDailyDealDescriptionPopup",
      "ShopDailyDealCurrencyPopup", "ShopDailyDealCombinedPopup", "FeedbackMessagePopup", "PrivacyPolicyPanel", "TargetAdsNegativePopup",
      "PromoPanelController"}},
    {"FreeCoinsPopup", {"PrivacyPolicyPanel"}},
    {"SocialPage", {"GiftPopup", "InputBlockingPopup"}}};

// What belongs depends on the current state: FreeCoinsPopup over ShopPopup changes nothing, but
// over SocialPage it becomes the state itself.
bool IsPartOf(const std::string& state, const std::string& name) {
    const auto parts = stateFilterForState.find(state);
    return parts != stateFilterForState.end() && parts->second.contains(name);
}

}  // namespace

std::string UIStateDetector::CurrentPage() {
    return Instance() ? Instance()->currentState : "";
}

std::string UIStateDetector::PreviousPage() {
    return Instance() ? Instance()->previousState : "";
}

void UIStateDetector::OnStart() {
    UIManager* screens = UIManager::Instance.Get();
    if (!screens) return;
    screens->Pages().PageChanged.Add(this, &UIStateDetector::OnUIStateChanged);
    screens->Popups().PopupShowed.Add(this, &UIStateDetector::OnPopupShowed);
}

/// Below the last popup is the page. One that is leaving doesn't count any more.
void UIStateDetector::OnPopupShowed(UIObject* top) {
    // When ShopPopup closes over SocialPage and no other popup is left, the page is reported
    // again, and the state returns from the popup to it.
    OnUIStateChanged(top && !top->IsHiding() ? top : UIManager::Instance->Pages().CurrentPage.Get());
}

void UIStateDetector::OnUIStateChanged(UIObject* screen) {
    if (!screen) return;
    const std::string name(screen->Type().name);
    UpdateCurrentState(name.starts_with("UI") ? name.substr(2) : name);
}

void UIStateDetector::UpdateCurrentState(const std::string& name) {
    if (name == currentState || genericFilter.contains(name) || IsPartOf(currentState, name)) return;
    // Both fields are set before the events, so listeners of Left can already ask for the new
    // page. At the first screen Left carries an empty name.
    previousState = std::exchange(currentState, name);
    Left.Raise(previousState);
    Entered.Raise(name);
}
