#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/LayoutGroup.h"
#include "menu/UIMissionBar.h"
#include "progression/missions/GolfMissionsManager.h"
#include "progression/missions/UIMissionItem.h"
#include "progression/missions/UIMissionPointFeedback.h"
#include "ui/effects/UIPlayAnimWithFrequence.h"
#include "ui/screens/UIObject.h"

/// The player's missions, and above them the big prize that their points fill.
///
/// It always shows its way from what was there last to what is there now: prizes fly, points fill the bar, rows go and come. Nobody waits
/// for it: closed in the middle, it begins with the present state the next time.
class UIMissionPopup final : public UIPopup {
public:
    using Mission = ZOMissions::Mission;

    // The big prize
    Ref<SceneObject> progressRoot, claimRoot, completionParticles;
    Ref<ImageView> imgBigPrizeChest;
    Ref<Text> tfPriceDesc;
    Ref<UIMissionBar> bar;
    Ref<ClipPlayer> anim;
    Ref<UIPlayAnimWithFrequence> chestAnimFreq;  // the box can hardly wait
    Ref<UIMissionPointFeedback> points;

    // The missions
    Ref<SceneObject> list;
    Ref<UIMissionItem> rowTemplate;
    Ref<CanvasGroup> canvas;
    Ref<LayoutElement> rtScroller;  // of the list
    float maxSize = 600;            // of that window

    void ClaimReward(const Mission& missionToClaim);
    void Signal_OnClaimBigPrize();
    void Signal_OnBackRelease();
    void OnBackButton() override { Signal_OnBackRelease(); }

    void OnWake() override;
    void InvokeShowStart() override;
    void InvokeShowEnd() override;
    void InvokeHideEnd() override;
    void OnFrame() override;

private:
    using Missions = std::vector<std::shared_ptr<const Mission>>;

    void OnClaimed(ZOMissions::MissionClaim& claimed);
    void OnStatusChanged();
    Routine ShowNews();
    Routine ShowClaimPrizeFeedback();
    Routine ShowBigPointsFeedback();
    void OpenBox();
    Routine ShowBarCompleted();

    void SetHeader();
    void SetBar(std::uint32_t progress, std::uint32_t total);
    /// Completed ones first, and nothing for the place of the next one.
    Missions GetOrderedMission() const;
    void SetScroller();
    Routine RemoveMissionAnimation();
    UIMissionItem* RowOf(const Mission* mission) const;
    UIMissionItem& AddRow(std::shared_ptr<const Mission> mission, int place);

    std::vector<Ref<UIMissionItem>> rows;
    NotCloned<std::optional<ZOMissions::MissionClaim>> claim;  // what it hasn't shown of the last one
    RoutineHandle showing;
    bool hasNews = false;
    bool isAtBox = false;  // closed for the box of a claim; the rest of that claim is shown afterwards
};
