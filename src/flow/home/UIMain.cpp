#include "flow/home/UIMain.h"

#include "config/FeatureSwitches.h"
#include "config/texts/LocalizationManager.h"
#include "core/time/TimeManager.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "menu/Menu.h"
#include "menu/RoomsAbove.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/session/OnSessionState.h"
#include "seasons/tiers/UITiersPage.h"
#include "services/GolfBackButton.h"
#include "ui/popups/ShopParticles.h"
#include "ui/popups/UIExtraPopup.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIMain, UIPage) {
    Field("UIUserElement", &UIMain::UIUserElement);
    Field("boxesBar", &UIMain::boxesBar);
    Field("PromoDisplayGo", &UIMain::PromoDisplayGo);
    Field("missionButtonContainer", &UIMain::missionButtonContainer);
    Field("doubleButtonContainer", &UIMain::doubleButtonContainer);
    Field("FreeCoinsButtonWithMissions", &UIMain::FreeCoinsButtonWithMissions);
    Field("FreeCoinsButtonSolo", &UIMain::FreeCoinsButtonSolo);
    Field("missionGiftCounterGo", &UIMain::missionGiftCounterGo);
    Field("GiftCounterGo", &UIMain::GiftCounterGo);
    Field("missionTfGiftCounter", &UIMain::missionTfGiftCounter);
    Field("TfGiftCounter", &UIMain::TfGiftCounter);
    Field("TfStandardButton", &UIMain::TfStandardButton);
    Method("OnPlayClickStandard", &UIMain::OnPlayClickStandard);
    Method("OnPlayClickRush", &UIMain::OnPlayClickRush);
    Method("Signal_OnExtraRelease", &UIMain::Signal_OnExtraRelease);
    Method("OnBtLeaderboardRelease", &UIMain::OnBtLeaderboardRelease);
    Method("OnBtLuckyShotRelease", &UIMain::OnBtLuckyShotRelease);
    Method("OnBtGiftingRelease", &UIMain::OnBtGiftingRelease);
    Method("Open", &UIMain::Open);
}

// Coming and going

void UIMain::InvokeShowStart() {
    constexpr int belowPages = 6;
    Offset = BaseOffset - belowPages;
    ShopParticles::Play();
    if (IGifts* gifts = RoomAbove<IGifts>()) gifts->OnUiRefreshRequested.Once(this, &UIMain::UpdateGiftsUI);
    ShowBars();

    UpdateGiftsUI();
    ChooseLayout();
    SetupMainButtons();
    Menu::SetupElements(Object(), MenuMoment::Shown);
    UIUserElement->Initialize();
    FreeCoinsButton()->SetupFreeCoins();
    boxesBar->Setup(false);
    UIPage::InvokeShowStart();

    AppStateManager::Change(StateManager::State::MainPage);
    OnSessionState::OnSessionStateAction.Once(this, &UIMain::OnSessionStateAction);
    LocalizationManager::Instance()->changeLanguageDelegate.Once(this, &UIMain::OnChangeLanguage);
    Menu::HomePageShown.Raise();
}

void UIMain::ShowBars() {
    UIManager& screens = *UIManager::Instance;
    screens.HideAll<UISharedBackground>();
    UIHeader& header = *screens.Show<UIHeader>();
    UIFooter& footer = *screens.Show<UIFooter>();
    footer.SelectButton(UIFooter::FooterButtonIds::Home);
    header.UpdateCurrency();
    header.SetupLayout(UIHeader::Layout::AllButtons);
}

void UIMain::InvokeShowEnd() {
    if (PromoDisplayGo) PromoDisplayGo->SetActive(true);
    UIPage::InvokeShowEnd();
}

void UIMain::InvokeHideStart() {
    if (PromoDisplayGo) PromoDisplayGo->SetActive(false);
    UIPage::InvokeHideStart();
}

void UIMain::InvokeHideEnd() {
    boxesBar->OnClose();
    StopWaitingForLuckyShot();
    Menu::HomePageHidden.Raise();
    UIPage::InvokeHideEnd();
    if (IGifts* gifts = RoomAbove<IGifts>()) gifts->OnUiRefreshRequested.Remove(this, &UIMain::UpdateGiftsUI);
    OnSessionState::OnSessionStateAction.Remove(this, &UIMain::OnSessionStateAction);
    LocalizationManager::Instance()->changeLanguageDelegate.Remove(this, &UIMain::OnChangeLanguage);
}

// What it shows

UIFreeCoinsButton* UIMain::FreeCoinsButton() const {
    return (MissionsFeatureConfig::IsFeatureEnabled() ? FreeCoinsButtonWithMissions : FreeCoinsButtonSolo).Get();
}

void UIMain::ChooseLayout() {
    const bool withMissions = MissionsFeatureConfig::IsFeatureEnabled();
    missionButtonContainer->SetActive(withMissions);
    doubleButtonContainer->SetActive(!withMissions);
}

void UIMain::SetupMainButtons() {
    TfStandardButton->SetKey(RushGameplayTypeConfig::IsRushEnabled() ? "menu_classic" : "menu_play");
}

void UIMain::UpdateGiftsUI() {
    IGifts* gifts = RoomAbove<IGifts>();
    const int waiting = gifts && Menu::IsSignedInWithFacebook() ? gifts->CountWaiting() : 0;
    for (const Ref<SceneObject>& counter : {GiftCounterGo, missionGiftCounterGo}) counter->SetActive(waiting > 0);
    for (const Ref<Text>& number : {TfGiftCounter, missionTfGiftCounter}) number->SetText(std::to_string(waiting));
}

void UIMain::OnSessionStateAction() {
    UIUserElement->Initialize();  // another way of signing in has another name and picture
    SetupMainButtons();
    Menu::SetupElements(Object(), MenuMoment::SessionStarted);
}

void UIMain::OnChangeLanguage() {
    Menu::SetupElements(Object(), MenuMoment::LanguageChanged);
    UIManager::Instance->Get<UIFooter>()->SetupTexts();
    FreeCoinsButton()->SetupFreeCoins();
    boxesBar->Setup(true);
}

// Buttons

void UIMain::Open(const std::string& screenClass) {
    Menu::Open(screenClass);
}
void UIMain::Signal_OnExtraRelease() {
    UIManager::Instance->Show<UIExtraPopup>();
}
void UIMain::OnBtLeaderboardRelease() {
    UIManager::Instance->Show<UIComingSoonPopup>();
}

static void ChooseTier(GameplayTypes type) {
    GameStatus::Instance()->SelectedGameplayType = type;
    TierChoice::isRematch = false;
    UIManager::Instance->Show<UITiersPage>();
}

void UIMain::OnPlayClickStandard() {
    ChooseTier(GameplayTypes::standard);
}
void UIMain::OnPlayClickRush() {
    ChooseTier(GameplayTypes::rush);
}

void UIMain::OnBtGiftingRelease() {
    if (!Menu::MayMeetFriends()) return;
    UIObject* social = Menu::Open("UISocialPage");
    if (!social) return;
    social->Call("SetSocialTab", "Inbox");
    social->Call("ToggleBackButton", false);
}

void UIMain::OnBackButton() {
    GolfBackButton::QuitGame();
}

// The lucky shot begins when the server has told what the player may play.

void UIMain::OnBtLuckyShotRelease() {
    ILuckyShot* luckyShot = RoomAbove<ILuckyShot>();
    if (!luckyShot) {
        UIManager::Instance->Show<UIComingSoonPopup>();
        return;
    }
    if (waitingForLuckyShot) return;
    ShopParticles::Stop();
    UIManager::Instance->Show<UIInputBlockingPopup>();
    luckyShot->OnUpdateResponse.Once(this, &UIMain::OnLuckyShotUpdateResponse);
    waitingForLuckyShot = Start(WaitForLuckyShot());
    luckyShot->RequestUpdate();
}

Routine UIMain::WaitForLuckyShot() {
    constexpr double longestWait = 10;  // seconds
    const double end = TimeManager::time() + longestWait;
    const auto isConnected = [] { return !GolfNetworkManager::Instance() || GolfNetworkManager::Instance()->IsConnected(); };
    while (TimeManager::time() < end && isConnected()) co_await NextFrame();
    StopWaitingForLuckyShot();
}

void UIMain::StopWaitingForLuckyShot() {
    if (!waitingForLuckyShot) return;
    waitingForLuckyShot.Stop();
    UIManager::Instance->Hide<UIInputBlockingPopup>();
}

void UIMain::OnLuckyShotUpdateResponse() {
    if (!waitingForLuckyShot) return;
    StopWaitingForLuckyShot();
    if (ILuckyShot* luckyShot = RoomAbove<ILuckyShot>()) luckyShot->StartGameLuckyShot();
}
