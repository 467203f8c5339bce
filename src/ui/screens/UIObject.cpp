#include "ui/screens/UIObject.h"

#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/objects/Fault.h"
#include "engine/time/Clocks.h"
#include "ui/GameSounds.h"
#include "ui/screens/ScreenFrame.h"
#include "ui/screens/UIManager.h"

REGISTER(UIObject) {}
REGISTER(UIAnimatedObject, UIObject) {
    Field("show", &UIAnimatedObject::ShowAnimationClip);
    Field("hide", &UIAnimatedObject::HideAnimationClip);
}
REGISTER(UIPage, UIAnimatedObject) {}
REGISTER(UIPopup, UIAnimatedObject) {
    Method("Signal_OnClose", &UIPopup::OnBackButton);
}
REGISTER(UIFlyer, UIPopup) {}
REGISTER(UISharedObject, UIAnimatedObject) {}
REGISTER(UIBackdrop, UISharedObject) {}
REGISTER(UISharedBackground, UIBackdrop) {}
REGISTER(UIShared3DBackground, UIBackdrop) {}
REGISTER(UIDebugObject, UIObject) {}

void UIObject::Take(void (UIObject::*step)(), Event<UIObject*>& event) {
    isRaised = false;
    Guard("A step of a screen", *this, [&] { (this->*step)(); });
    if (isRaised) return;
    Log::Error("{}: one of its steps (InvokeShowStart and so on) doesn't reach its base", Type().name);
    event.Raise(this);
}

void UIObject::Setup() {
    Object().SetParent(&UIManager::Instance->CanvasForeground->Object(), Keep::Local);
    Object().SetLocalScale(Vector3::one);
    MyRectTransform().SetAnchoredPosition({0, 0});
    Object().SetActive(false);
}

// Showing and hiding with clips

void UIAnimatedObject::Setup() {
    if (const ScreenFrame* frame = Get<ScreenFrame>()) {
        if (!ShowAnimationClip) ShowAnimationClip = frame->show;
        if (!HideAnimationClip) HideAnimationClip = frame->hide;
    }
    UIObject::Setup();
}

void UIAnimatedObject::Show() {
    Expect(!UIManager::Instance || UIManager::Instance->IsApprovedToBeShown(*this),
           Format("Object {} should be shown by calling UIManager.Instance.Show!!", ObjectName()));
    if (IsHiding()) FinishHiding();

    Offset = BaseOffset;
    Object().SetActive(true);
    Take(&UIObject::InvokeShowStart, ShowStart);
    if (!IsShown()) return;  // it found nothing to show
    bool moves = !skipAnimation && Begin(Motion::Showing, ShowAnimationClip);
    if (moves) return;
    skipAnimation = false;
    motion = Motion::None;
    Take(&UIObject::InvokeShowEnd, ShowEnd);
}

void UIAnimatedObject::Hide() {
    Expect(!UIManager::Instance || UIManager::Instance->IsApprovedToBeHidden(*this),
           Format("Object {} should be hidden by calling UIManager.Instance.Hide!!", ObjectName()));
    if (StartHiding() && !Begin(Motion::Hiding, HideAnimationClip)) FinishHiding();
}

void UIAnimatedObject::HideAtOnce() {
    wantedAgain = false;
    if (IsHiding() || StartHiding()) FinishHiding();
}

bool UIAnimatedObject::StartHiding() {
    motion = Motion::Hiding;
    Take(&UIObject::InvokeHideStart, HideStart);
    return motion == Motion::Hiding;
}

bool UIAnimatedObject::Begin(Motion next, const Ref<AnimationClip>& clip) {
    if (player) player->Stop();
    if (!clip || !Object().IsActive()) return false;
    if (!player) player = &Object().GetOrAdd<ClipPlayer>();
    if (!player->State(clip->name)) player->AddClip(*clip);
    player->SampleAt(clip->name, 0);
    player->Restart(clip->name);
    motion = next;
    timeLeft = clip->length;
    return true;
}

void UIAnimatedObject::Move() {
    if (motion == Motion::None) return;
    timeLeft -= FrameTime::Delta();
    if (timeLeft > 0) return;

    if (motion == Motion::Showing)
        FinishShowing();
    else
        FinishHiding();
}

void UIAnimatedObject::FinishShowing() {
    if (motion != Motion::Showing) return;
    motion = Motion::None;
    player->SampleAtNormalized(ShowAnimationClip->name, 1);
    player->Stop();
    Take(&UIObject::InvokeShowEnd, ShowEnd);
}

void UIAnimatedObject::FinishHiding() {
    if (motion == Motion::Gone) return;
    motion = Motion::Gone;
    if (player) player->Stop();
    Take(&UIObject::InvokeHideEnd, HideEnd);
    motion = Motion::None;
    Object().SetActive(false);
    TakeRestingPose();
    if (std::exchange(wantedAgain, false)) UIManager::Instance->Show(*this);
}

void UIAnimatedObject::TakeRestingPose() {
    if (!player) return;
    if (ShowAnimationClip) player->SampleAtNormalized(ShowAnimationClip->name, 1);
    if (HideAnimationClip) player->SampleAt(HideAnimationClip->name, 0);
}

bool UIAnimatedObject::ShowOnceGone(bool wanted) {
    if (motion != Motion::Gone) return false;
    wantedAgain = wanted;
    return true;
}

// Pages

void UIPage::OnBackButton() {
    UIManager::Instance->Pages().ReturnToPreviousPage();
}
void UIPage::PlayHideSound() {
    GameSounds::Play("window_out");
}

// Popups

void UIPopup::OnBackButton() {
    if (!IsAnimating()) UIManager::Instance->Hide(*this);
}
void UIPopup::PlayShowSound() {
    GameSounds::Play("popup_in");
}
void UIPopup::PlayHideSound() {
    GameSounds::Play("window_out");
}

void UIFlyer::Show() {
    SetMessage();
    UIPopup::Show();
}

// Shared

void UIBackdrop::ShowByClass() {
    if (!IsShown()) Show();
}

// Panels for developers

void UIDebugObject::Show() {
    Take(&UIObject::InvokeShowStart, ShowStart);
    Offset = BaseOffset;
    Object().SetActive(true);
    Take(&UIObject::InvokeShowEnd, ShowEnd);
}
void UIDebugObject::HideAtOnce() {
    Take(&UIObject::InvokeHideStart, HideStart);
    Take(&UIObject::InvokeHideEnd, HideEnd);
    Object().SetActive(false);
}
