#pragma once

#include <functional>

#include "config/player/Earning.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "menu/doors/PrizePopup.h"
#include "ui/screens/UIObject.h"

/// One prize: coins, gems, a thing, or a timed box, which opens when it's collected.
class UIGenericPrizePopup final : public UIPopup {
public:
    Ref<Text> TfTitle, TfAwardLabel, TfRewardDescription;
    Ref<Button> continueBtn;
    Ref<ImageView> IconProduct;
    Ref<SceneObject> RaysRoot, ItemParticles;  // behind a box it twinkles, behind everything else there are rays

    /// Before it's shown.
    void Setup(const IPrizePopup::Prize& prize);
    /// A line above the prize, after it was shown.
    void SetupTexts(const std::string& awardTag);
    void SetStartCollectCallback(std::function<void(UIObject&)> callback) { startCollectCallback = std::move(callback); }

    void Signal_OnContinueRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override { Signal_OnContinueRelease(); }

private:
    Routine ClosePopupInternalDelayed(float seconds);
    /// What wasn't collected.
    void Credit();

    NotCloned<IPrizePopup::Prize> prize;
    NotCloned<std::function<void(UIObject&)>> startCollectCallback;
    bool collecting = false;
};

/// Shows it for the rooms below.
class PrizePopupService final : public Component, public IPrizePopup {
public:
    void Show(const Prize& prize) override;
    void OnWake() override;
};
