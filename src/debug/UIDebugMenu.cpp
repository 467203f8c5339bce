#include "debug/UIDebugMenu.h"

#include "net/screens/UINetStats.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIDebugMenu, UIDebugPage) {}

void UIDebugMenu::Write() {
    static constexpr std::pair<const char*, const char*> pages[] = {{"Servers and files", "UIDebugConfigurationPage"},
                                                                    {"Outside services", "UIDebugConfigurationServicesPage"},
                                                                    {"Content packs", "UIZOAssetBundleDebugPage"},
                                                                    {"Other pack loaders", "UIDebugOlderPacksPage"},
                                                                    {"Ball physics", "UIPhysicsDiagnosticsTool"},
                                                                    {"Clubs and looks", "TESTClubSelection"},
                                                                    {"Offers in time", "DebugNodeView"},
                                                                    {"Daily offers", "UIDebugDailyOffersPage"},
                                                                    {"Other places of offers", "UIDebugOfferPlacesPage"},
                                                                    {"Pictures and films", "UIDebugUAPage"}};
    for (const auto& [name, page] : pages) Buttons({{name, [page] { UIManager::Instance->Show(page); }}});
    Buttons({{"Network numbers", [] { UIManager::Instance->Show<UINetStats>()->SwapVisibility(); }},
             {"Game states", [] {
                  if (AppStateManager::HasBeenInitalized()) AppStateManager::Instance()->ShowStateNotice();
              }}});
}
