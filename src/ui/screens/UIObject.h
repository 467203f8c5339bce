#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/RectPlace.h"
#include "engine/objects/Component.h"
#include "engine/objects/TypeInfo.h"

/// Layers of screens: a higher one is drawn above a lower one. A popup adds its place on the stack.
namespace OffsetType {
inline constexpr int Background = -5;
inline constexpr int ScrollablePage = 0;
inline constexpr int Page = 5;
inline constexpr int Flyer = 10;
inline constexpr int Panel = 80;  // between pages and the bars that they share
inline constexpr int Shared = 100;
inline constexpr int Popup = 130;
inline constexpr int SpecialNotice = 200;
inline constexpr int Fader = 300;
inline constexpr int Debug = 500;
}  // namespace OffsetType

/// A screen: a layout file in assets/screens and the class of its root, both of one name. Made once, when it is first asked for, and then
/// shown and hidden many times, always through UIManager.
class UIObject : public Component {
public:
    int BaseOffset = 0;  // its layer: set by the base class, changed by a class that wants another one
    int Offset = 0;      // its place among the screens that are up; whoever changes it calls UIManager::ForceSortActiveObjects

    Event<UIObject*> ShowStart, ShowEnd, HideStart, HideEnd;

    // Steps of its life. Overrides call the base, so that the event is raised.
    virtual void InvokeShowStart() { Raise(ShowStart); }  // active, about to move in: fill in the content here
    virtual void InvokeShowEnd() { Raise(ShowEnd); }
    virtual void InvokeHideStart() { Raise(HideStart); }
    virtual void InvokeHideEnd() { Raise(HideEnd); }  // still active, out of sight: clean up here

    virtual void OnBackButton() {}
    /// While such a screen is up, no other gets the back key.
    virtual bool OwnsBackKey() const { return false; }
    virtual void PlayShowSound() {}
    virtual void PlayHideSound() {}

    /// Moving in or out at this moment.
    virtual bool IsAnimating() const { return false; }
    /// On its way out: still to be seen, but as good as gone.
    virtual bool IsHiding() const { return false; }
    bool IsShown() const { return Object().IsActive() && !IsHiding(); }
    /// For a screen whose HideEnd is being raised: it is shown anew (or not, after all) as soon as it has gone. False for all others.
    virtual bool ShowOnceGone(bool /*wanted*/) { return false; }

    RectPlace& MyRectTransform() const { return RectPlace::Of(Object()); }

protected:
    // What the screen systems call. Nobody else does.
    friend class UISystem;
    friend class UIPageSystem;
    friend class UIPopupSystem;
    friend class UISharedSystem;

    /// Puts a new screen on its canvas, hidden.
    virtual void Setup();
    virtual void Show() = 0;
    virtual void Hide() = 0;
    /// Without clip, sound or approval.
    virtual void HideAtOnce() = 0;
    /// Every frame, by the manager: goes on with coming or going.
    virtual void Move() {}
    /// How the shared screens are opened and closed by their class.
    virtual void ShowByClass() { Show(); }
    virtual void HideByClass() { Hide(); }

    /// Takes one step of its life. An override that forgot the base is told so, and the event comes all the same.
    void Take(void (UIObject::*step)(), Event<UIObject*>& event);

private:
    void Raise(Event<UIObject*>& event) {
        isRaised = true;
        event.Raise(this);
    }
    bool isRaised = false;  // the event of the step that is being taken
};

/// A screen that may have a clip for coming and one for going: its own, or those of the template that it was made from.
class UIAnimatedObject : public UIObject {
public:
    Ref<AnimationClip> ShowAnimationClip, HideAnimationClip;

    bool IsAnimating() const override { return motion != Motion::None; }
    bool IsHiding() const override { return motion == Motion::Hiding || motion == Motion::Gone; }
    bool ShowOnceGone(bool wanted) override;

protected:
    void Setup() override;
    void Show() override;
    void Hide() override;
    void HideAtOnce() override;
    void Move() override;

    bool skipAnimation = false;  // the next show comes without its clip
    /// Jumps to the end of the show clip that is playing.
    void FinishShowing();

private:
    enum class Motion { None, Showing, Hiding, Gone };  // Gone: while HideEnd is raised

    /// False when there is nothing to play.
    bool Begin(Motion next, const Ref<AnimationClip>& clip);
    /// Raises HideStart. False when a handler has ended or undone the hiding.
    bool StartHiding();
    void FinishHiding();
    /// Where its clips leave off or begin, so that the next showing looks right without any of them.
    void TakeRestingPose();

    Motion motion = Motion::None;
    bool wantedAgain = false;  // by a handler of its HideEnd
    float timeLeft = 0;        // scaled seconds; the motion ends by this, whatever the clip player does
    Ref<ClipPlayer> player;
};

/// A full screen; there is one current page at a time.
class UIPage : public UIAnimatedObject {
public:
    UIPage() { BaseOffset = OffsetType::Page; }
    /// Back to the page before, else to the home page.
    void OnBackButton() override;
    void PlayHideSound() override;
};

/// A panel above the pages. Popups stack.
class UIPopup : public UIAnimatedObject {
public:
    UIPopup() { BaseOffset = OffsetType::Popup; }
    /// Closes it, unless it is moving.
    void OnBackButton() override;
    void PlayShowSound() override;
    void PlayHideSound() override;
};

/// A short message during a match.
class UIFlyer : public UIPopup {
public:
    UIFlyer() { BaseOffset = OffsetType::Flyer; }
    /// Fills in the texts, before each show.
    virtual void SetMessage() {}
    void PlayShowSound() override {}
    void PlayHideSound() override {}

protected:
    void Show() override;
};

/// A bar or cover that many pages share.
class UISharedObject : public UIAnimatedObject {
public:
    UISharedObject() { BaseOffset = OffsetType::Shared; }
};

/// A picture behind everything. Asking for it again while it is up changes nothing.
class UIBackdrop : public UISharedObject {
public:
    UIBackdrop() { BaseOffset = OffsetType::Background; }
    bool SkipAnimation() const { return skipAnimation; }
    void SetSkipAnimation(bool skip) { skipAnimation = skip; }

protected:
    void ShowByClass() override;
    void HideByClass() override { HideAtOnce(); }
};

/// Behind flat pages.
class UISharedBackground final : public UIBackdrop {};

/// Behind pages with a 3D scene.
class UIShared3DBackground final : public UIBackdrop {};

/// A panel for developers, above everything.
class UIDebugObject : public UIObject {
public:
    UIDebugObject() { BaseOffset = OffsetType::Debug; }

protected:
    void Show() override;
    void Hide() override { HideAtOnce(); }
    void HideAtOnce() override;
};
