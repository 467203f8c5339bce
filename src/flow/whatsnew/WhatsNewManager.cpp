#include "flow/whatsnew/WhatsNewManager.h"

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "engine/storage/Settings.h"
#include "flow/tutorial/TutorialManager.h"
#include "menu/UIPopupPriorityManager.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "net/login/OnUpgradeGuest.h"
#include "ui/screens/UIManager.h"

REGISTER(WhatsNewManager) {}

namespace {

constexpr const char* lastShown = "last_upgrade_info_shown";

int VersionId() {
    return ConfigurationManager::GetClientVersionId(GolfNetworkManager::CLIENT_VERSION);
}

}  // namespace

void WhatsNewManager::OnWake() {
    Manager::OnWake();
    OnUpgradeGuest::Answered.Once(this, &WhatsNewManager::ReceivedUpgradeGuest);
}

void WhatsNewManager::OnStart() {
    UIPopupPriorityManager::GetOrCreate(true)->TurnOf(AutomaticPopup::WhatsNew).Once(this, &WhatsNewManager::ShowIfThereIsAny);
}

void WhatsNewManager::ShowIfThereIsAny() {
    if (CanWhatsNewBeShown() && UIManager::Instance->Show("UIWhatsNewPopup")) OnWhatsNewPopupShown();
}

bool WhatsNewManager::IsWhatsNewPopupEnable() {
    return ConfigurationHandlers::Current().GeneralConfigs->GetBoolValue("isWhatsNewPopupEnable", false);
}

void WhatsNewManager::OnSessionState() {
    Settings& settings = Settings::Player();
    const int version = VersionId();
    const bool isFacebook = GolfLoginFlow::Instance()->GetLoginIdSourceNetwork(IdSource::Facebook).IsLoggedIn();
    const std::string firstTime = (isFacebook ? "first_time_fb_" : "first_time_guest_") + std::to_string(version);
    const TutorialManager* tutorial = TutorialManager::Instance();
    const bool mayRead = isFacebook ? NotSwitchedToFacebook : !tutorial || !tutorial->IsInTutorial();
    IsWhatsNewEligible =
        settings.GetInt(firstTime, 1) == 1 && mayRead && IsWhatsNewPopupEnable() && settings.GetInt(lastShown, 0) != version;
    settings.SetInt(firstTime, 0);
    NotSwitchedToFacebook = true;
}

void WhatsNewManager::OnWhatsNewPopupShown() {
    Settings::Player().SetInt(lastShown, VersionId());
    IsWhatsNewEligible = false;
}
