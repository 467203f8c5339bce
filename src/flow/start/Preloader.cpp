#include "flow/start/Preloader.h"

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "content/ContentSession.h"
#include "core/gameevents/GameEventsSystem.h"
#include "core/time/TimeManager.h"
#include "engine/data/Log.h"
#include "engine/device/Window.h"
#include "engine/time/Clocks.h"
#include "flow/FlowSession.h"
#include "flow/game/GameManager.h"
#include "luckyshot/LuckyShotSession.h"
#include "net/screens/UIConnectingPage.h"
#include "services/ServicesSession.h"
#include "social/SocialSession.h"
#include "ui/popups/UILoadingScreen.h"
#include "ui/screens/UIManager.h"

REGISTER(Preloader) {}

namespace {

constexpr const char* mainScene = "main";
constexpr float loadingShareOfTutorial = 0.2f;  // the rest of the bar belongs to the first match
constexpr double longestLuckyShotWait = 8;      // seconds

bool IsConfigured() {
    return ConfigurationManager::Instance() && ConfigurationManager::Instance()->DataReady;
}
bool HasSession() {
    return GameManager::Instance() && GameManager::Instance()->SessionStateArrived;
}
bool HasProfile() {
    return GameManager::Instance() && GameManager::Instance()->UserInfoArrived;
}

}  // namespace

void Preloader::OnWake() {
    PreloadEndOperation = showLuckyShotAtStartup = false;
    if (Window* window = Window::Current()) window->KeepAwake(true);
}

void Preloader::OnStart() {
    Start(Run());
}

Routine Preloader::Run() {
    ZOGameEvents::GameEventsSystem::Initialize();
    UIConnectingPage::ShowConnectingMessage();
    while (!IsConfigured()) co_await EndOfFrame();
    ServicesSession::SignInAtStart();
    Routine loading = LoadMainScene();  // its game manager signs the player in
    co_await loading;
    while (!HasSession()) co_await EndOfFrame();
    while (!HasProfile()) co_await EndOfFrame();

    while (ServicesSession::IsAskingForConsent()) co_await NextFrame();
    ContentSession::ResumeDownloads();
    while (!ContentSession::IsManifestReady()) co_await NextFrame();
    ContentSession::DownloadCustomization();
    const bool isFirstTutorial = FlowSession::IsInFirstTutorial();
    Routine downloads = DownloadWhatIsMandatory(isFirstTutorial);
    co_await downloads;
    if (!isFirstTutorial) {
        Routine luckyShot = OfferLuckyShot();
        co_await luckyShot;
    }

    LuckyShotSession::Unlock();
    PreloadEndOperation = true;
    Log::Info("Ready to play {:.2f} seconds after the start", RealTime::Now());
    Object().Destroy();
}

Routine Preloader::LoadMainScene() {
    const Scenes::Loading loading = Scenes::Load(mainScene);
    while (!loading.IsDone()) co_await EndOfFrame();
}

Routine Preloader::DownloadWhatIsMandatory(bool isFirstTutorial) {
    const float share = isFirstTutorial ? loadingShareOfTutorial : 1;
    bool isShown = false;
    while (true) {
        const ContentSession::MandatoryDownloads downloads = ContentSession::GetMandatoryDownloads();
        if (!downloads.isPending) break;
        if (downloads.progress > 0) {
            if (!std::exchange(isShown, true)) UIManager::Instance->Show<UILoadingScreen>();
            UIManager::Instance->Get<UILoadingScreen>()->LoadingUpdate(downloads.progress * share);
        }
        co_await EndOfFrame();
    }
    if (isShown) UIManager::Instance->Get<UILoadingScreen>()->LoadingUpdate(share);
}

Routine Preloader::OfferLuckyShot() {
    const int minSession = ConfigurationHandlers::Current().GeneralConfigs->GetIntValue("luckyShotIsAtStartupMinSession", -1);
    if (minSession >= 0 && FlowSession::AreFirstTutorialsDone() && LuckyShotSession::IsTriggeredAtStartup(minSession)) {
        LuckyShotSession::RequestStatus();
        const double end = TimeManager::time() + longestLuckyShotWait;
        while (!LuckyShotSession::HasStatus() && TimeManager::time() < end) co_await NextFrame();
        showLuckyShotAtStartup = LuckyShotSession::IsFreeShotAvailable();
    }
    if (!showLuckyShotAtStartup || SocialSession::IsOpenedByGift()) {
        UIManager::Instance->Hide<UILoadingScreen>();
        co_return;
    }
    UIManager::Instance->Show<UILoadingScreen>();
    LuckyShotSession::StartGame();
}
