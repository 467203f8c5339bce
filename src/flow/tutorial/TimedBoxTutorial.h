#pragma once

#include "flow/tutorial/TutorialState.h"
#include "flow/tutorial/UITutorial.h"
#include "rewards/RoomsAbove.h"

class UIObject;

/// From the reward page to the home page, and there to the first box: start it, wait, open it.
class TimedBoxTutorial final : public TutorialState, public IBoxTutorial {
public:
    enum BoxStep { StartReward, RewardToMain, OnBoxInMain, OpenedBoxPopup, OnBoxUnlocked, OnBoxReady, OnBoxOpened };

    bool CanCloseUnlockBoxPopup() const override;

    void OnEnter() override;
    void OnStep(int step) override;
    void OnExit() override;
    void OnInterrupt() override;
    void OnFrame() override;

private:
    static bool IsRunning();
    void OnRewardBoxReceived();
    void OnMainShown(UIObject* page);
    void OnUnlockBoxPopupShown(UIObject* popup);
    void OnUnlockBoxPopupHidden(UIObject* popup);
    void OnOpenBoxPageShown(UIObject* page);
    void OnOpenBoxReceivedItems();
    /// Only over the pages that a step is about: nothing may hold the player on another one.
    void ShowView();

    Ref<UITutorial> uiTutorial;
    bool wasInterrupted = false;
};

/// Whoever comes home with the first box still closed is shown how to open it.
class FirstBoxReminder final : public Component {
public:
    void OnStart() override;

private:
    void OnMainEntered(UIObject* page);
};
