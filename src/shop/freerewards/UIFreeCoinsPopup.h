#pragma once

#include <vector>

#include "engine/canvas/Text.h"
#include "menu/doors/VideoLadder.h"
#include "ui/screens/UIObject.h"

class ProgressiveRewardAdContent;

/// A bonus that comes every few hours: it can be collected, or tells when to come back.
class FreeBonusView final : public Component {
public:
    Ref<SceneObject> ready, waiting;
    Ref<Text> countdown;

    void Show(bool isReady, float secondsLeft);
};

/// Everything that is free: coins and a box every few hours, a prize for guests who sign in, and a ladder of prizes for watching videos.
class UIFreeCoinsPopup final : public UIPopup {
public:
    static inline Event<> CoinsTapped, BoxTapped;  // the player takes them; the popup closes then
    static inline Event<> Left;                    // he closes it without taking anything more

    Ref<FreeBonusView> coins, chest;
    Ref<SceneObject> loginRoot, loginChoiceRoot, ladderRoot, noVideosRoot, freeRewardsContent;
    Ref<Text> tfFreeCoins, tfLoginPrize, tfLoginChoicePrize, freeRewardsTimerTime;
    std::string step = "ladderStep";  // a layout

    const std::vector<Ref<ProgressiveRewardAdContent>>& GetAllProgressives() const { return allProgressiveRewardAdContent; }

    void Signal_OnCollectFreeCoins();
    void Signal_OnCollectFreeBox();
    void Signal_OnLoginWithFacebookRelease();
    void Signal_OnLoginWithAppleRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override;
    void OnFrame() override;

private:
    void ShowLoginPrize();
    bool CanSignIn() const;
    void InstantiateProgressiveRewards();
    void RefreshProgressiveRewards();
    void CollectProgressiveReward();
    void ProgressiveRewardSuccess(IVideoLadder::Prize& prize);
    void ProgressiveRewardFail() { SetCollecting(false); }
    /// Friends don't disturb then.
    void SetCollecting(bool isCollecting);
    Routine OnProgressiveRewardCollectAnimationEnded();

    std::vector<Ref<ProgressiveRewardAdContent>> allProgressiveRewardAdContent;
    bool isCollectingReward = false;  // from the tap on a step until its prize has come
};
