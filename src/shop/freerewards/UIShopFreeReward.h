#pragma once

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "menu/doors/VideoLadder.h"

/// What the next video brings, as a tile of the shop.
class UIShopFreeReward final : public Component {
public:
    Ref<Text> TfPrizeAmountActive, TfCoolDown, TfVideoNotAvailable;
    Ref<ImageView> PrizeIcon;
    Ref<SceneObject> activeView, waitingView;

    bool IsPrizeAvailable() const { return isPrizeAvailable; }
    void Signal_OnClick();

    void OnEnable() override;
    void OnFrame() override;

private:
    void UpdateItem();
    void OnWon(IVideoLadder::Prize& prize);

    bool isPrizeAvailable = false;
};
