/*
 * Maps screen names to functions that open the customization page on a chosen tab and section, or
 * the stats popup, through the shared UIManager.
 */
#include "customization/screens/UICustomizationTabsPage.h"
#include "customization/screens/UIPopupInfoStats.h"
#include "journeys/screens/MenuScreens.h"
#include "ui/screens/UIManager.h"

namespace {

void ShowCustomize(UICustomizationTabsPage::CustomizationTabs tab, const std::string& section = {}) {
    // The section is static and rewritten on every call, so "Ice" from one entry does not carry
    // over to the next; like the tab, it is set before Show.
    UICustomizationTabsPage::AreaToBeShownAtStartUp = section;
    UIManager::Instance->Get<UICustomizationTabsPage>()->openingTab = tab;
    UIManager::Instance->Show<UICustomizationTabsPage>();
}

}  // namespace

static const MenuScreens clubs = {
    {"UICustomizationTabsPage", [] { ShowCustomize(UICustomizationTabsPage::CustomizationTabs::Clubs); }},
    {"UICustomizationTabsPage_ice", [] { ShowCustomize(UICustomizationTabsPage::CustomizationTabs::Clubs, "Ice"); }},
    {"UICustomizationTabsPage_balls", [] { ShowCustomize(UICustomizationTabsPage::CustomizationTabs::Effects); }},
    {"UICustomizationTabsPage_trails", [] { ShowCustomize(UICustomizationTabsPage::CustomizationTabs::Effects, "ballTrail"); }},
    {"UIPopupInfoStats", [] { UIManager::Instance->Show<UIPopupInfoStats>(); }},
};
