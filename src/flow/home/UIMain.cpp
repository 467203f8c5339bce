#include "flow/home/UIMain.h"

#include "config/FeatureSwitches.h"
#include "config/texts/LocalizationManager.h"
#include "core/time/TimeManager.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "menu/Menu.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "menu/doors/Gifts.h"
#include "menu/doors/LuckyShot.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/session/OnSessionState.h"
#include "presentation/stage/Elements3D.h"
#include "services/GolfBackButton.h"
#include "tiers/UITiersPage.h"
#include "ui/popups/InputBlock.h"
#include "ui/popups/ShopParticles.h"
#include "ui/popups/UIExtraPopup.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/popups/WaitSign.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIMain, UIPage) {
    FIELDS(UIUserElement, boxesBar, PromoDisplayGo, btMissions, freeCoinsButton, GiftCounterGo, TfGiftCounter, TfStandardButton);
    METHODS(OnPlayClickStandard, OnPlayClickRush, OnBtLuckyShotRelease, OnBtGiftingRelease, Open);
}

// Coming and going

void UIMain::InvokeShowStart() {
    constexpr int belowPages = 6;
    Offset = BaseOffset - belowPages;
    ShopParticles::Play();
    if (Elements3D* stage = Elements3D::Instance()) stage->OnGameMenuEnter();
    if (IGifts* gifts = RoomAbove<IGifts>()) gifts->OnUiRefreshRequested.WhileActive(this, &UIMain::UpdateGiftsUI);
    ShowBars();

    UpdateGiftsUI();
    SetupMainButtons();
    Menu::SetupElements(Object(), MenuMoment::Shown);
    UIUserElement->Initialize();
    freeCoinsButton->SetupFreeCoins();
    boxesBar->Setup(false);
    UIPage::InvokeShowStart();

    AppStateManager::Change(StateManager::State::MainPage);
    OnSessionState::OnSessionStateAction.WhileActive(this, &UIMain::OnSessionStateAction);
    LocalizationManager::Instance()->changeLanguageDelegate.WhileActive(this, &UIMain::OnChangeLanguage);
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
    waitingForLuckyShot.Stop();
    Menu::HomePageHidden.Raise();
    if (Elements3D* stage = Elements3D::Instance()) stage->OnMenuExit();
    UIPage::InvokeHideEnd();
}

// What it shows

void UIMain::SetupMainButtons() {
    btMissions->SetActive(MissionsFeatureConfig::IsFeatureEnabled() && Menu::Has("UIMissionPopup"));
    TfStandardButton->SetKey(RushGameplayTypeConfig::IsRushEnabled() ? "menu_classic" : "menu_play");
}

void UIMain::UpdateGiftsUI() {
    IGifts* gifts = RoomAbove<IGifts>();
    const int waiting = gifts && Menu::IsSignedInWithFacebook() ? gifts->CountWaiting() : 0;
    GiftCounterGo->SetActive(waiting > 0);
    TfGiftCounter->SetText(std::to_string(waiting));
}

void UIMain::OnSessionStateAction() {
    UIUserElement->Initialize();  // another way of signing in has another name and picture
    SetupMainButtons();
    Menu::SetupElements(Object(), MenuMoment::SessionStarted);
}

void UIMain::OnChangeLanguage() {
    Menu::SetupElements(Object(), MenuMoment::LanguageChanged);
    UIManager::Instance->Get<UIFooter>()->SetupTexts();
    freeCoinsButton->SetupFreeCoins();
    boxesBar->Setup(true);
}

// Buttons

void UIMain::Open(const std::string& screenClass) {
    Menu::Open(screenClass);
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
    luckyShot->OnUpdateResponse.Once(this, &UIMain::OnLuckyShotUpdateResponse);
    waitingForLuckyShot = Start(WaitForLuckyShot());
    luckyShot->RequestUpdate();
}

Routine UIMain::WaitForLuckyShot() {
    constexpr double longestWait = 10;  // seconds
    const InputBlock untilItBegins = InputBlock::Hold();
    WaitSign::Show();
    const double end = TimeManager::time() + longestWait;
    const auto isConnected = [] { return !GolfNetworkManager::Instance() || GolfNetworkManager::Instance()->IsConnected(); };
    while (TimeManager::time() < end && isConnected()) co_await NextFrame();
    if (isConnected()) UIFeedbackMessage::Say("feedback_error");  // a lost link is told by itself
}

void UIMain::OnLuckyShotUpdateResponse() {
    if (!waitingForLuckyShot) return;
    waitingForLuckyShot.Stop();
    ShopParticles::Stop();
    if (ILuckyShot* luckyShot = RoomAbove<ILuckyShot>()) luckyShot->StartGameLuckyShot();
}
