#include "debug/UIDebugMenu.h"

#include "debug/DebugReadouts.h"
#include "engine/data/Text.h"
#include "engine/device/Device.h"
#include "engine/picture/Picture.h"
#include "engine/time/Clocks.h"
#include "net/screens/UINetStats.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIDebugMenu, UIDebugPage) {}

template <typename Readout>
static void Toggle() {
    UIManager& screens = *UIManager::Instance;
    screens.IsActiveInScene<Readout>() ? screens.Hide<Readout>() : screens.Show<Readout>();
}

void UIDebugMenu::Write() {
    Line([] {
        const Picture::Cost& cost = Picture::Current().LastCost();
        return Format("{:.0f} ms a frame, {} objects, {} draw calls, {} triangles, {} MB", FrameTime::RealDelta() * 1000, cost.objects,
                      cost.drawCalls, cost.triangles, Device::UsedMemory() >> 20);
    });
    static constexpr std::pair<const char*, const char*> pages[] = {
        {"Servers and files", "UIDebugConfigurationPage"}, {"Outside services", "UIDebugConfigurationServicesPage"},
        {"Content packs", "UIZOAssetBundleDebugPage"},     {"Trial of packs", "UIDebugPackTrialPage"},
        {"Older pack loader", "UIDebugOlderPacksPage"},    {"Ball physics", "UIPhysicsDiagnosticsTool"},
        {"Clubs and looks", "TESTClubSelection"},          {"Offers in time", "DebugNodeView"},
        {"Daily offers", "UIDebugDailyOffersPage"},        {"Other places of offers", "UIDebugOfferPlacesPage"},
        {"Parts of offers", "UIDebugOfferPartsPage"},      {"Pictures and films", "UIDebugUAPage"}};
    for (const auto& [name, page] : pages) Buttons({{name, [page] { UIManager::Instance->Show(page); }}});
    Heading("Over the game");
    Buttons({{"Frame rate", Toggle<UIFpsCounter>}, {"Connection", Toggle<UIDebugNetworkConnection>}});
    Buttons({{"Network numbers",
              [] {
                  UINetStats& numbers = *UIManager::Instance->Show<UINetStats>();
                  if (!numbers.root->IsActiveSelf()) numbers.SwapVisibility();
              }},
             {"Game states", [this] {
                  if (!AppStateManager::HasBeenInitalized()) return;
                  AppStateManager::Instance()->ShowStateNotice();
                  UIManager::Instance->Hide(*this);  // they stand below it
              }}});
}
