#include "social/incentives/UIFacebookBadgeIncentivizer.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/SocialConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "menu/FBLoginPrizeData.h"
#include "menu/Menu.h"
#include "menu/UIFooter.h"
#include "net/login/GolfLoginFlow.h"
#include "social/incentives/UIFacebookInviteLoginPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UIFacebookBadgeIncentivizer) {
    FIELDS(content, TfFacebookDescr, facebookCurrencyIcon);
    METHODS(ShowFacebookPopup);
}

static const FacebookIncentivizerConfigData& Config() {
    return ConfigurationHandlers::Current().SocialConfigHandler->facebookIncentivizerDataValues;
}

static bool IsGuest() {
    GolfLoginFlow* login = GolfLoginFlow::Instance();
    return login && !login->CanSeeAppleLogin() && !login->GetLoginIdSourceNetwork(IdSource::Facebook).IsLoggedIn();
}

void UIFacebookBadgeIncentivizer::OnWake() {
    Menu::HomePageShown.Once(this, &UIFacebookBadgeIncentivizer::TryToActivateBadgeIncentivizer);
    Menu::HomePageHidden.Once(this, &UIFacebookBadgeIncentivizer::DismissBadge);
}

void UIFacebookBadgeIncentivizer::OnEnable() {
    const bool goesOn = hasStarted && RealTime::Now() + 1 < endsAt && IsGuest();
    content->SetActive(goesOn);
    if (goesOn) Start(Stay(0));
}

bool UIFacebookBadgeIncentivizer::CanShowBadgeForTheSession() {
    constexpr int experienced = 4;
    const bool isNew = PlayerData::Instance()->ActivityDetails->Level() < experienced;
    const Settings& settings = Settings::Player();
    return Config().isFacebookIncentivizerEnable && IsGuest() &&
           settings.GetInt("GuestSessionCounter") >=
               settings.GetInt("LastSessionWhenBadgeWasShowed") + (isNew ? Config().MinSessionsForNewUser : Config().MinSessionsForOldUser);
}

void UIFacebookBadgeIncentivizer::TryToActivateBadgeIncentivizer() {
    if (hasStarted || !wasFooterHidden || !CanShowBadgeForTheSession() || UIManager::Instance->Get<UIFooter>()->AreBadgesActive()) return;
    hasStarted = true;
    endsAt = RealTime::Now() + Config().FacebookIncentiziverDurationSeconds;
    const FBLoginPrizeData prize = FBLoginPrizeData::Configured();
    TfFacebookDescr->SetText(prize.GetButtonTextDescription());
    facebookCurrencyIcon->SetSprite(prize.GetSprite());
    UIFacebookInviteLoginPopup::CountAsShown();
    UIManager::Instance->Get<UIFacebookInviteLoginPopup>()->ShowStart.Do(this, [this](UIObject*) { DismissBadge(); });
    constexpr float afterFooter = 0.5f;  // seconds
    Start(Stay(afterFooter));
}

Routine UIFacebookBadgeIncentivizer::Stay(float delay) {
    co_await Seconds(delay);
    if (RealTime::Now() >= endsAt) co_return;
    content->SetActive(true);
    while (RealTime::Now() < endsAt) co_await NextFrame();
    ClipPlayer& player = *content->Get<ClipPlayer>();
    player.Restart("balloonGoes");
    co_await Seconds(player.Length("balloonGoes"));
    content->SetActive(false);
}

void UIFacebookBadgeIncentivizer::ShowFacebookPopup() {
    UIManager::Instance->Show<UIFacebookInviteLoginPopup>();
}
