#pragma once

#include <memory>

#include "config/player/Earning.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Congratulates on a new level. Its award is the player's, however the popup goes.
class UILevelUpPopup final : public UIPopup {
public:
    Ref<Text> TfCongrats, TfLevelUp, TfLevel, TfCollectBtn, TfRewardLabel, TfRewardAmount, TfLevelUnlock;
    Ref<Button> CollectBtn;
    Ref<ClipPlayer> medal;
    Ref<SceneObject> IconHardCurrGO, IconSoftCurrGO, RewardContainer, unlockSection;

    void SetupReward(int level, std::shared_ptr<Earning> award);
    void Signal_OnCollectRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override { Signal_OnCollectRelease(); }
    void PlayShowSound() override;

private:
    /// The medal comes as it was, and turns into the new one.
    Routine RaiseLevel();
    Routine CloseLater();
    static std::string UnlockedTiers(int level);

    std::shared_ptr<Earning> award;
    int newLevel = 0;
};
