#pragma once

#include <functional>
#include <memory>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "menu/UIMissionBar.h"
#include "progression/missions/GolfMissionsManager.h"
#include "progression/missions/MissionPicture.h"
#include "progression/missions/MissionProductButton.h"

/// A row of the missions popup: a mission, or the place where the next one will be.
class UIMissionItem final : public Component {
public:
    using Mission = ZOMissions::Mission;

    Ref<SceneObject> availableRoot, placeHolderRoot;
    Ref<ClipPlayer> anim;

    // A mission
    Ref<Text> tfTitle, tfDesc, tfRewardAmount, tfPrizeAmount;
    Ref<MissionPicture> imgMission;
    Ref<ImageView> imgPrice;
    Ref<UIMissionBar> bar;
    Ref<SceneObject> completedBack, goTick, transformReward;
    Ref<SceneObject> btnSkip, btnClaimAvailable, btnClaimBlocked;

    // The next one
    Ref<Text> tfTimer;
    Ref<MissionProductButton> btGetNewMission;

    /// Without a mission it counts down to the next one.
    void Setup(std::shared_ptr<const Mission> shown);
    const Mission* GetMission() const { return mission->get(); }
    bool IsPlaceholder() const { return !*mission; }

    // Moments of a claim
    void AnimatePrizeText(float seconds);
    void AnimateRewardText(float seconds) {
        Start(AnimateAmountText(tfRewardAmount, static_cast<int>((*mission)->bigPrizePoints), seconds));
    }
    Vector3 GetCurrencySpawnPoint() const { return imgPrice->Object().Position(); }
    Vector3 GetMissionPointSpawnPoint() const { return transformReward->Position(); }

    void StartCollapseAnimation() { anim->Restart("MissionItem@Claimed"); }
    void StartAppearAnimation();
    bool IsPlaying() const { return anim->IsPlaying(); }

    void Signal_OnClaimRelease();
    void Signal_OnSkipRelease();
    void Signal_OnGetNewMissionRelease();

    void OnFrame() override;

private:
    void SetupMission();
    void SetupPlaceholder();
    void ShowTime();
    Routine AnimateAmountText(Ref<Text> amount, int value, float seconds);

    NotCloned<std::shared_ptr<const Mission>> mission;
    float timer = 0;  // seconds since the countdown was written
};
