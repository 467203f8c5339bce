#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Text.h"
#include "engine/math/Vector.h"

/// The free coins as a tile of the shop: collected with a tap, else it tells when to come back.
class UIShopFreeCoins final : public Component {
public:
    Ref<Text> TfPrizeAvailableAmount, TfPrizeNotAvailableAmount, TfTimerCoolDown;
    Ref<SceneObject> readyView, waitingView, SpawnPoint;
    Ref<ClipPlayer> FxAnimation, WobbleAnimation;  // call whoever came here for free things

    void Signal_OnClick();

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void SetActualState(bool isFreeCoinsBonusAvailable);
    /// A new player who tapped the home page's button is shown where it is.
    static bool CanShowFeedback();
    Routine Repeat(Ref<ClipPlayer> clip, float first, float pause);

    bool isFreeCoinsBonusAvailable = false, canShowFeedback = false;
};
