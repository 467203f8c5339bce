#pragma once

#include "core/visual/CountdownShower.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

/// The button with the next free reward: what is ready, or how long it takes.
class UIFreeCoinsButton final : public Component {
public:
    enum class RewardStatus { None, Chest, Coins, Ads };

    Ref<Text> TfButtonTitle, TfButtonSubtitle;
    Ref<Text> TfButtonTitleAlone;  // larger, while the player waits
    Ref<Text> TfFreeCoinsCounter;
    Ref<SceneObject> FreeCoinsCounter;
    Ref<CountdownShower> countDownShower;  // on the subtitle
    Ref<ImageView> FreeChestIcon, FreeCoinsIcon, FreeRewardsIcon;

    /// Reads everything anew. Without a connection it stays as it is.
    void SetupFreeCoins();
    RewardStatus CurrentReward() const { return currentReward; }

    void Signal_OnFreeCoinsRelease();

private:
    /// Seconds until it can be collected; 0 or less: now.
    float Choose();
    void ShowTitles(float secondsLeft);

    RewardStatus currentReward = RewardStatus::None;
};
