#pragma once

#include <vector>

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "rewards/boxes/BoxesManager.h"
#include "ui/screens/UIObject.h"

/// A timed box that isn't ready: what it may hold, and how to get at it. Starts it, or opens it for gems; a video shortens the wait.
class UIUnlockBoxPopup final : public UIPopup {
public:
    Ref<Text> tfTitle, tfDescription, tfSoft, tfHard, tfCards, tfTimeCounter, tfPrevTimeCounter, tfCost, tfPrevCost, tfSpeedUpTimer,
        tfSkipHours, tfSpeedUpDescr;
    Ref<ImageView> icon;
    Ref<SceneObject> softCurrency, hardCurrency, btClose, btUnlock, btOpenNow, btVideoAds, timeRoot, tfAnotherUnlockingInProgress,
        speedUpSeason, speedUpSeasonActiveRoot;
    std::vector<Ref<SceneObject>> pointersGO;                                                            // to the slots, one by one
    Ref<SceneObject> FxBack_Common, FxBack_Rare, FxBack_Vip, FxFront_Common, FxFront_Rare, FxFront_Vip;  // the light of each kind of box
    Ref<SceneObject> premiumCards, vipCards;                                                             // it may hold some

    void Setup(int slot);

    void OnBtContinueRelease();
    void OnBtBackRelease();
    void Signal_OnVideoAdsButtonPressed();
    void Signal_OnSeasonPassButtonPressed();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override { OnBtBackRelease(); }
    void OnFrame() override;

private:
    const TimedBox* Box() const;
    void ShowContents(const TimedBoxConfig& config);
    void ShowLight(BoxCategory category);
    void RefreshLayout();
    void RefreshSeason();
    void ShowTimeAndPrice(const TimedBox& box);
    bool CanShowVideoAdsButton(const TimedBox& box) const;
    static bool MayClose();

    int slot = -1;
};
