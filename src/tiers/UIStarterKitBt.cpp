#include "tiers/UIStarterKitBt.h"

#include <algorithm>

#include "config/handlers/TiersConfigurationHandler.h"
#include "config/texts/LocalizationManager.h"
#include "core/text/UIUtils.h"
#include "core/time/TimeManager.h"
#include "matchview/matchmaking/UIMatchmaking.h"
#include "tiers/TierStarterKitsManager.h"
#include "tiers/UIStarterKitPopup.h"
#include "ui/GameSounds.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UIStarterKitBt) {
    FIELDS(rootGo, anim, bg, txtDescription, txtTimer, txtButton, shwDescription, shwTimer);
    METHODS(Signal_OnBtTierRelease);
}

void UIStarterKitBt::OnWake() {
    SwitchState(State::Inactive);
}

void UIStarterKitBt::OnInvokeHideEnd() {
    SwitchState(State::Inactive);
    wasVisible = false;
}

void UIStarterKitBt::Setup(bool canShow, const TierConfig* tierConfig) {
    const TierStarterKitsManager* kits = TierStarterKitsManager::Instance();
    if (!kits || !tierConfig || UIManager::Instance->IsActiveInScene<UIMatchmaking>()) {
        if (state != State::Inactive) SwitchState(State::Inactive);
        wasVisible = false;
        return;
    }
    tierId = tierConfig->ID;
    starterKitId = tierConfig->StarterKitId;
    const bool isWanted =
        canShow && !UIManager::Instance->IsActiveInScene<UIInputBlockingPopup>() && kits->IsStarterKitActive(starterKitId);
    if (isWanted && !wasVisible) SwitchState(kits->AreStarterKitAssetsReady(starterKitId) ? State::Show : State::Download);
    if (!isWanted && wasVisible && state != State::Inactive && state != State::Hide)
        SwitchState(state == State::Download ? State::Inactive : State::Hide);
    wasVisible = isWanted;
}

void UIStarterKitBt::SwitchState(State next) {
    state = next;
    switch (next) {
        case State::Inactive:
            anim->Stop();
            anim->SampleAtNormalized("StarterKitBt@Exit", 1);
            rootGo->SetActive(false);
            break;
        case State::Show:
            SetupGfx();
            anim->Restart("StarterKitBt@Enter");
            GameSounds::Play("popup_in", 0.5f);
            break;
        case State::Idle: UpdateTimer(); break;
        case State::Hide: anim->Restart("StarterKitBt@Exit"); break;
        case State::Download: break;
    }
}

void UIStarterKitBt::OnFrame() {
    if (state == State::Download && TierStarterKitsManager::Instance()->AreStarterKitAssetsReady(starterKitId))
        SwitchState(State::Show);
    else if (state == State::Show && !anim->IsPlaying())
        SwitchState(State::Idle);
    else if (state == State::Hide && !anim->IsPlaying())
        SwitchState(State::Inactive);
    else if (state == State::Idle && TimeManager::time() - lastUpdateTime > 1)
        UpdateTimer();
}

void UIStarterKitBt::SetupGfx() {
    rootGo->SetActive(true);
    const TierStarterKitBundleData& look = *TierStarterKitsManager::Instance()->GetTierStarterKitBundleData(starterKitId);
    bg->SetSprite(look.ButtonImgBg.Get());
    txtDescription->SetKey(look.txName);
    txtTimer->SetText("");
    txtTimer->Object().Parent()->SetActive(UIStarterKitPopup::HasClock(starterKitId));  // with the clock beside it
    txtButton->SetKey("starter_kit_get_it");
    for (const Ref<Outline>& line : {shwDescription, shwTimer})
        if (line) line->SetColor(look.shwColor);
}

void UIStarterKitBt::UpdateTimer() {
    lastUpdateTime = TimeManager::time();
    const double left = TierStarterKitsManager::Instance()->GetPromoElapsedTime(starterKitId);
    const bool hasClock = UIStarterKitPopup::HasClock(starterKitId);
    txtTimer->SetText(hasClock ? UIUtils::SecondsToTimeStringFull(std::max(left, 0.0), 2) : "");
    if (left < 0) SwitchState(State::Hide);
}

void UIStarterKitBt::Signal_OnBtTierRelease() {
    UIManager::Instance->Get<UIStarterKitPopup>()->SetupPopup(tierId);
    UIManager::Instance->Show<UIStarterKitPopup>();
}
