#include "progression/missions/UIMissionItem.h"

#include <algorithm>
#include <cmath>

#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "core/time/TimeManager.h"
#include "engine/time/Clocks.h"
#include "progression/missions/UIBuyReplaceMissionPopup.h"
#include "progression/missions/UIClaimRewardPopup.h"
#include "progression/missions/UIMissionPopup.h"
#include "ui/GameSounds.h"
#include "ui/popups/UIFeedbackButtonsPopup.h"
#include "ui/screens/UIManager.h"

using KDT::Core::StringUtils::FormatGroupSeparator;

REGISTER(UIMissionItem) {
    FIELDS(availableRoot, placeHolderRoot, anim, tfTitle, tfDesc, tfRewardAmount, tfPrizeAmount, imgMission, imgPrice, bar, completedBack,
           goTick, transformReward, btnSkip, btnClaimAvailable, btnClaimBlocked, tfTimer, btGetNewMission);
    METHODS(Signal_OnClaimRelease, Signal_OnSkipRelease, Signal_OnGetNewMissionRelease);
}

void UIMissionItem::Setup(std::shared_ptr<const Mission> shown) {
    mission = std::move(shown);
    availableRoot->SetActive(!IsPlaceholder());
    placeHolderRoot->SetActive(IsPlaceholder());
    IsPlaceholder() ? SetupPlaceholder() : SetupMission();
}

void UIMissionItem::SetupMission() {
    const Mission& shown = **mission;
    const bool isCompleted = shown.IsCompleted();
    const bool isBlocked = GolfMissionsManager::Instance()->IsBigPrizeCompleted();
    const std::string total = FormatGroupSeparator(static_cast<int>(shown.total));
    tfTitle->SetText(Translation::Text(shown.Config.title, {{"$", total}}));
    tfDesc->SetText(Translation::Text(shown.Config.descr, {{"$", total}}));
    for (const Ref<Text>& amount : {tfPrizeAmount, tfRewardAmount}) amount->SetAlpha(1);
    tfRewardAmount->SetText(FormatGroupSeparator(static_cast<int>(shown.bigPrizePoints)));
    tfPrizeAmount->SetText(FormatGroupSeparator(shown.Prize().amount));
    imgPrice->SetSprite(GolfMissionsManager::GetPrizeSpriteFromID(shown.Prize().prizeId));
    imgMission->Show(shown.Config.icon);
    bar->Show(shown.progress, shown.total);
    if (isCompleted) bar->SetText(Translation::Text("battle_pass_progress_completed"));

    completedBack->SetActive(isCompleted);
    goTick->SetActive(isCompleted);
    btnSkip->SetActive(!isCompleted && shown.Config.isSkippable);
    btnClaimAvailable->SetActive(isCompleted && !isBlocked);
    btnClaimBlocked->SetActive(isCompleted && isBlocked);
}

void UIMissionItem::SetupPlaceholder() {
    ShowTime();
    btGetNewMission->Refresh();
}

void UIMissionItem::ShowTime() {
    timer = 0;
    const float left = std::max(GolfMissionsManager::Instance()->GetTimeToNextGeneration(), 0.0f);
    tfTimer->SetText(Translation::Text("missions_next_in", {{"$", UIUtils::SecondsToTimeString(left, "0")}}));
}

void UIMissionItem::OnFrame() {
    if (!IsPlaceholder()) return;
    timer += TimeManager::deltaTime();
    if (timer > 1) ShowTime();
}

void UIMissionItem::AnimatePrizeText(float seconds) {
    btnClaimAvailable->SetActive(false);
    Start(AnimateAmountText(tfPrizeAmount, (*mission)->Prize().amount, seconds));
}

/// What flies away grows less; in the end it stands there as what it was.
Routine UIMissionItem::AnimateAmountText(Ref<Text> amount, int value, float seconds) {
    for (float passed = 0; passed < seconds; passed += FrameTime::Delta()) {
        amount->SetText(FormatGroupSeparator(static_cast<int>(std::ceil(std::lerp(static_cast<float>(value), 1.0f, passed / seconds)))));
        co_await NextFrame();
    }
    amount->SetText(FormatGroupSeparator(value));
    amount->SetAlpha(0.4f);
}

void UIMissionItem::StartAppearAnimation() {
    anim->Restart("MissionItem@Appear");
    GameSounds::Play("window_in");
}

// Buttons

void UIMissionItem::Signal_OnClaimRelease() {
    const GolfMissionsManager& missions = *GolfMissionsManager::Instance();
    if (IsPlaceholder() || !missions.AreInputsEnabled()) return;
    if (missions.IsBigPrizeCompleted()) {
        UIManager::Instance->Show<UIClaimRewardPopup>();
        return;
    }
    UIManager::Instance->Get<UIMissionPopup>()->ClaimReward(**mission);
}

void UIMissionItem::Signal_OnSkipRelease() {
    const GolfMissionsManager& missions = *GolfMissionsManager::Instance();
    if (IsPlaceholder() || !missions.AreInputsEnabled()) return;
    if (!missions.GetStatus()->CanReplace) {
        UIManager::Instance->Show<UIBuyReplaceMissionPopup>()->Setup(*mission);
        return;
    }
    UIFeedbackButtonsPopup::SetupAndShow(
        "missions_replace_descr_free", "menu_yes", "menu_cancel",
        [replaced = *mission] { GolfMissionsManager::Instance()->SendReplaceMissionRequest(*replaced); }, {}, false,
        "missions_replace_title");
}

void UIMissionItem::Signal_OnGetNewMissionRelease() {
    GolfMissionsManager::Instance()->SendGetNewMissionRequest();
}
