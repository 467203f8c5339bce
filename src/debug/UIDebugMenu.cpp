#include "debug/UIDebugMenu.h"

#include "debug/DebugReadouts.h"
#include "engine/data/Text.h"
#include "engine/device/Device.h"
#include "engine/picture/Picture.h"
#include "engine/time/Clocks.h"
#include "flow/tutorial/TutorialManager.h"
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
    const auto to = [](const char* page) { return [page] { UIManager::Instance->Show(page); }; };
    Heading("Outside");
    Buttons({{"Servers and files", to("UIDebugConfigurationPage")}, {"Outside services", to("UIDebugConfigurationServicesPage")}});
    Heading("Content");
    Buttons({{"Content packs", to("UIZOAssetBundleDebugPage")}, {"Trial of packs", to("UIDebugPackTrialPage")}});
    Buttons({{"Older pack loader", to("UIDebugOlderPacksPage")}});
    Heading("Play");
    Buttons({{"Ball physics", to("UIPhysicsDiagnosticsTool")}, {"Clubs and looks", to("TESTClubSelection")}});
    Buttons({{"Pictures and films", to("UIDebugUAPage")}, {"Skip the tutorial", [this] {
                                                               UIManager::Instance->Hide(*this);
                                                               TutorialManager::Instance()->SkipTutorials();
                                                           }}});
    Heading("Offers");
    Buttons({{"Offers in time", to("DebugNodeView")}, {"Daily offers", to("UIDebugDailyOffersPage")}});
    Buttons({{"Other places of offers", to("UIDebugOfferPlacesPage")}, {"Parts of offers", to("UIDebugOfferPartsPage")}});
    Heading("Over the game");
    Buttons({{"Frame rate", Toggle<UIFpsCounter>}, {"Connection", Toggle<UIDebugNetworkConnection>}});
    Buttons({{"Network numbers",
              [this] {
                  UINetStats& numbers = *UIManager::Instance->Show<UINetStats>();
                  if (!numbers.root->IsActiveSelf()) numbers.SwapVisibility();
                  UIManager::Instance->Hide(*this);  // they stand below it
              }},
             {"Game states", [this] {
                  if (!AppStateManager::HasBeenInitalized()) return;
                  AppStateManager::Instance()->ShowStateNotice();
                  UIManager::Instance->Hide(*this);
              }}});
}
