#include "net/screens/UIWaitConnectPopup.h"

#include "engine/time/Clocks.h"
#include "net/GolfNetworkManager.h"
#include "net/heartbeat/Heartbeat.h"
#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIWaitConnectPopup, UIPopup) {
    FIELDS(TfConnectingLabel, loadingIcon, timeLimit);
}

void UIWaitConnectPopup::ShowConnectingMessage(ConnectionSituation situation) {
    const GolfNetworkManager* connection = GolfNetworkManager::Instance();
    if (!UIManager::Instance || (connection && connection->IsInReconnectableMatch())) return;
    UIWaitConnectPopup* popup = UIManager::Instance->Get<UIWaitConnectPopup>();
    popup->SetText(GetLocalizationTag(situation));
    if (popup->loadingIcon) popup->loadingIcon->SetActive(true);
    UIManager::Instance->Show<UIWaitConnectPopup>();
    AppStateManager::ChangeMinor("WaitToConnect");
}

std::string UIWaitConnectPopup::GetLocalizationTag(ConnectionSituation situation) {
    switch (situation) {
        case ConnectionSituation::Facebook: return "waiting_connecting_facebook";
        case ConnectionSituation::Google: return "waiting_connecting_google";
        case ConnectionSituation::Apple: return "waiting_connecting_apple";
        default: return "waiting_connecting";
    }
}

void UIWaitConnectPopup::ShowCustomMessageToBeClosedAfterDelay(const std::string& key, float delay) {
    if (!UIManager::Instance) return;
    UIWaitConnectPopup* popup = UIManager::Instance->Get<UIWaitConnectPopup>();
    popup->SetText(key);
    if (popup->loadingIcon) popup->loadingIcon->SetActive(false);
    popup->CloseAfterDelaySeconds(delay);
    AppStateManager::ChangeMinor("WaitToConnectLoginFailed");
}

void UIWaitConnectPopup::SetText(const std::string& key) {
    if (TfConnectingLabel) TfConnectingLabel->SetKey(key);
}

void UIWaitConnectPopup::CloseAfterDelaySeconds(float delay) {
    Start(Close(delay));
}

Routine UIWaitConnectPopup::Close(float delay) {
    co_await Seconds(delay);
    AppStateManager::ChangeMinor({});
    UIManager::Instance->Hide<UIWaitConnectPopup>();
}

void UIWaitConnectPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    time = 0;
    if (UIObject* invitation = UIManager::Instance->FindShown("UIFacebookInviteLoginPopup"))
        invitation->HideEnd.Once(this, &UIWaitConnectPopup::OnInvitationGone);
}

/// The invitation lets the shop's effects play again when it goes: too early, this popup is still up.
void UIWaitConnectPopup::OnInvitationGone(UIObject* invitation) {
    invitation->HideEnd.Remove(this, &UIWaitConnectPopup::OnInvitationGone);
    ShopParticles::Stop();
}

void UIWaitConnectPopup::InvokeHideStart() {
    UIPopup::InvokeHideStart();
    ShopParticles::Play();
}

void UIWaitConnectPopup::OnFrame() {
    time = OnTimeOutState::ConnectionTimeoutIsEnabled() ? time + FrameTime::Delta() : 0;
    if (time <= timeLimit) return;
    time = 0;
    if (GolfNetworkManager* connection = GolfNetworkManager::Instance()) connection->DisconnectFromServer(true);
}
