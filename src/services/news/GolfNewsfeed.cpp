#include "services/news/GolfNewsfeed.h"

#include <cmath>
#include <map>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/document/CellText.h"
#include "config/handlers/PlatformServicesHandlers.h"
#include "config/texts/LocalizationManager.h"
#include "engine/data/Numbers.h"
#include "engine/device/Device.h"
#include "engine/time/Clocks.h"
#include "menu/UIHeader.h"
#include "menu/UINewsfeedButton.h"
#include "menu/doors/Ads.h"
#include "net/GolfNetworkManager.h"
#include "services/ServicesEnvironments.h"
#include "services/consents/GolfConsents.h"
#include "ui/screens/UIManager.h"

REGISTER(GolfNewsfeed) {}

namespace {

NewsBoard& Board() {
    return Services::Get<NewsBoard>();
}

/// English for those that the board doesn't speak.
NewsfeedLanguage LanguageOf(const std::string& id) {
    using enum NewsfeedLanguage;
    static const std::map<std::string, NewsfeedLanguage> known = {
        {"fr", French}, {"it", Italian}, {"de", German}, {"es", Spanish}, {"pt", Portuguese}};
    const auto found = known.find(id);
    return found == known.end() ? English : found->second;
}

uint32_t Rounded(float value) {
    return static_cast<uint32_t>(std::nearbyint(std::max(value, 0.0f)));
}

}  // namespace

void GolfNewsfeed::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<INewsfeed>(this);
    UIPopupPriorityManager* popups = UIPopupPriorityManager::GetOrCreate(true);
    popups->Watch(*this);
    popups->TurnOf(AutomaticPopup::UrgentNews).Once(this, &GolfNewsfeed::ShowUrgentBoard);
    GolfConsents::GetOrCreate(true)->Changed.Once(this, &GolfNewsfeed::StartBoard);
    if (GolfNetworkManager* connection = GolfNetworkManager::Instance())
        connection->OnConnectionEnded.Once(this, &GolfNewsfeed::OnConnectionStateChanged);
}

/// It asks the maker for news: only once the player has been asked himself.
void GolfNewsfeed::StartBoard() {
    if (Board().IsRunning() || !GolfConsents::Instance()->MayReport()) return;
    const auto call = [self = Ref<GolfNewsfeed>(this)](void (GolfNewsfeed::*method)()) {
        return [self, method] {
            if (self) (self.Get()->*method)();
        };
    };
    const auto refresh = [call](uint32_t) { call (&GolfNewsfeed::UpdateNewsfeedButton)(); };
    Board().StartNewsfeed(
        {.ApplicationId = Device::Facts().packageId, .IsSandbox = ServicesEnvironments::IsForSureNotLive(), .MinimumSessionDuration = 3},
        {.OnBoardDidAppear = call(&GolfNewsfeed::OnBoardDidAppear),
         .OnBoardDidDisappear = call(&GolfNewsfeed::OnBoardDidDisappear),
         .OnVideoWillStartPlaying = call(&GolfNewsfeed::OnVideoWillStartPlaying),
         .OnVideoFinishedPlaying = call(&GolfNewsfeed::OnVideoFinishedPlaying),
         .OnAvailabilityChanged = refresh,
         .OnUnreadMessagesCountChanged = refresh});
    SetConfiguration();
    OnChangeLanguage();
    if (ConfigurationManager* configuration = ConfigurationManager::Instance())
        configuration->ConfigurationFileProcessed.Once(this, &GolfNewsfeed::SetConfiguration);
    LocalizationManager::Instance()->changeLanguageDelegate.Once(this, &GolfNewsfeed::OnChangeLanguage);
}

void GolfNewsfeed::SetConfiguration() {
    const NewsfeedConfigHandler& sheet = *ConfigurationHandlers::Current().newsfeedConfigHandler;
    if (!sheet.isConfigured) return;
    Board().SetVideoTimeout(Rounded(sheet.videoTimeoutSeconds));
    Board().SetVideoMinimumMemory(Rounded(sheet.minimumRam));
    if (sheet.minimumAndroidVersion.empty()) return;
    constexpr uint32_t android = 1;
    const std::vector<std::string> parts = CellText::Split(sheet.minimumAndroidVersion, '.');
    const auto part = [&](size_t index) {
        return parts.size() < 3 ? 0 : static_cast<uint32_t>(Numbers::ParseNatural(parts[index]).value_or(0));
    };
    Board().SetVideoMinimumOS(android, part(0), part(1), part(2));
}

void GolfNewsfeed::OnChangeLanguage() {
    Board().SetLanguage(LanguageOf(LocalizationManager::Instance()->CurrentLangId()));
}

void GolfNewsfeed::SetPayingUser(bool isPaying) {
    Board().SetPayingUser(isPaying);
}

void GolfNewsfeed::OnConnectionStateChanged() {
    oneUrgentNewsfeedHasBeenShown = false;
    UpdateNewsfeedButton();
}

void GolfNewsfeed::UpdateNewsfeedButton() {
    if (!UIManager::Instance) return;
    UINewsfeedButton* button = UIManager::Instance->Get<UIHeader>()->GetInChildren<UINewsfeedButton>(true);
    const GolfNetworkManager* connection = GolfNetworkManager::Instance();
    const bool isOnline = connection && connection->IsConnected() && Device::Network() != Reachability::None;
    if (!button) return;
    button->SetNewsNumber(isOnline ? Board().GetUnreadMessagesCount() : 0);
    button->SetEnable(isOnline && Board().IsRunning() && Board().GetMessagesCount() > 0);
}

// The board

bool GolfNewsfeed::Open(bool (NewsBoard::*show)()) {
    if (screen) return true;
    screen = std::make_shared<OutsideScreen>();
    const bool isShown = (Board().*show)();
    if (isShown)
        waiting = Start(GiveUp());
    else
        screen.reset();
    return isShown;
}

/// The game doesn't wait for ever for a board that said it would come.
Routine GolfNewsfeed::GiveUp() {
    constexpr float longest = 5;  // seconds
    co_await Seconds(longest);
    OnBoardDidDisappear();
}

void GolfNewsfeed::OnBoardDidAppear() {
    waiting.Stop();
    if (!screen) screen = std::make_shared<OutsideScreen>();  // nobody had waited any longer
    isShowingNewsfeed = true;
    UpdateNewsfeedButton();
}

bool GolfNewsfeed::ShowBoard() {
    return Board().GetMessagesCount() > 0 && Open(&NewsBoard::ShowBoard);
}

bool GolfNewsfeed::DismissBoard() {
    if (!screen) return false;
    Board().DismissBoard();
    if (!isShowingNewsfeed) OnBoardDidDisappear();
    return true;
}

void GolfNewsfeed::OnBoardDidDisappear() {
    waiting.Stop();
    isShowingNewsfeed = false;
    silence.reset();
    screen.reset();
    UpdateNewsfeedButton();
}

bool GolfNewsfeed::HasUrgentNews() const {
    const IAds* ads = RoomAbove<IAds>();
    if ((ads && ads->InterstitialWasShownAfterLastMatch()) || oneUrgentNewsfeedHasBeenShown) return false;
    return Board().GetUnreadUrgentMessagesCount() > 0 && Board().CanShowUrgentBoard();
}

void GolfNewsfeed::ShowUrgentBoard() {
    if (!oneUrgentNewsfeedHasBeenShown && ParametersCheckIsAllowed() && HasUrgentNews())
        oneUrgentNewsfeedHasBeenShown = Open(&NewsBoard::ShowUrgentBoard);
}

/// The board isn't asked in every frame.
bool GolfNewsfeed::ParametersCheckIsAllowed() {
    constexpr double interval = 30;  // seconds
    if (NativeTime::Now() - lastCheckTimestamp < interval) return false;
    lastCheckTimestamp = NativeTime::Now();
    return true;
}
