#pragma once

#include "rewards/boxes/Box3d.h"
#include "rewards/cards/UICardsSpawnPage.h"

/// Base of the pages on which a box of some kind stands. A tap opens it, and its cards fly out, also before anybody knows what they are.
/// Whatever is happening, the next tap makes the next thing happen now.
class UIOpeningPage : public UICardsSpawnPage {
public:
    Ref<SceneObject> tapToOpen, collectAll, btBack;

    bool IsBoxOpened() const { return boxOpened; }

    void OnBtBackRelease();
    void OnCollectAllRelease();

    void InvokeHideEnd() override;
    void OnBackButton() override;
    void OnFrame() override;

protected:
    /// The scene below this object.
    void UseScene(const SceneObject& root);
    /// Another one: the last one's cards go first.
    void BeginBox(bool isAnother);
    /// Puts it on the stage.
    virtual void SetupBox(Box3d& box) = 0;
    virtual bool MayOpen() const { return true; }
    virtual void OnOpened() {}
    /// The cards begin to fly.
    virtual void OnBurst() {}
    virtual void ShowWhereItCameFrom() = 0;

    void OpenBox();
    /// What is in it, whether it is open or not.
    void TakeContents(Prizes items);
    bool HasContents() const { return itemsReceived; }
    void ForgetContents() { itemsReceived = false; }
    void OnAllTokensShown() override;
    void LetLeave();
    bool AreInputsEnabled() const { return inputsEnabled; }

private:
    Routine SetupPage(bool openingAnother);
    Routine BoxReward();
    Routine WillSetupAfterSpawn();
    void Tap();

    Ref<Box3d> box3d;
    bool isReady = false, boxOpened = false, itemsReceived = false, inputsEnabled = false;
    bool isHurried = false;  // the player taps faster than things happen
    double openTime = 0;     // on the game's clock
    RoutineHandle preparing, spawning, laying, turning;
};
