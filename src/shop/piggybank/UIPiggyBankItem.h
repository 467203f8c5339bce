#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "menu/UICurrencyIconConfig.h"
#include "menu/UIMissionBar.h"

namespace PiggyBank {
struct PiggyBankReward;
}

/// The piggy bank as something to look forward to: how full it is, what it holds, what it costs.
class UIPiggyBankItem final : public Component {
public:
    Ref<Text> tfDesc, tfLevel, tfBalloon;
    Ref<UIMissionBar> bar;
    Ref<ImageView> imgPiggyBank;
    Ref<Sprite> imgPiggyBankProgress, imgPiggyBankCompleted;
    Ref<SceneObject> fullGlow;               // behind a full one
    Ref<SceneObject> rewardPanel;            // what it holds goes in here
    std::string rewardItem = "piggyReward";  // a layout
    Ref<UICurrencyIconConfig> tfBtnCost;
    Ref<ImageView> imgBtn;
    Ref<Sprite> buyLook, waitLook;  // of the button
    Ref<SceneObject> goBalloon;

    /// From the bank that the player has now.
    void Setup();

    void Signal_OnPiggyBankBuyClick();
    void Signal_OnPiggyBankInfoBagClick();

    void OnEnable() override;

private:
    void ShowRewards(std::vector<PiggyBank::PiggyBankReward> all);
    void ShowPrice();
    Routine ShowBalloon();

    bool isProductAvailable = false;
    RoutineHandle disapearRoutine;
};
