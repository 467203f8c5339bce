#include "progression/missions/UIMissionPopup.h"

#include <algorithm>
#include <cmath>

#include "engine/time/Clocks.h"
#include "menu/CollectCurrency.h"
#include "menu/doors/PrizePopup.h"
#include "rewards/Delivery.h"
#include "rewards/boxes/BoxesManager.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UIMissionPopup, UIPopup) {
    FIELDS(progressRoot, claimRoot, completionParticles, imgBigPrizeChest, tfPriceDesc, bar, anim, chestAnimFreq, points, list, rowTemplate,
           canvas, rtScroller, maxSize);
    METHODS(Signal_OnBackRelease, Signal_OnClaimBigPrize);
}

// Coming and going

void UIMissionPopup::OnWake() {
    UIPopup::OnWake();
    rowTemplate->Object().SetActive(false);
}

void UIMissionPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    GolfMissionsManager& missions = *GolfMissionsManager::Instance();
    missions.Claimed.WhileActive(this, &UIMissionPopup::OnClaimed);
    missions.OnMissionsStatusChangedAction.WhileActive(this, &UIMissionPopup::OnStatusChanged);
    canvas->blocksTouches = true;
    if (std::exchange(isAtBox, false)) return;  // its rows are as they were
    SetHeader();
    SetScroller();
    missions.Refresh();
}

void UIMissionPopup::InvokeShowEnd() {
    UIPopup::InvokeShowEnd();
    if (*claim) OnStatusChanged();
}

void UIMissionPopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    showing.Stop();
    hasNews = false;
    anim->Stop();  // it may be in the middle of making the chest's button
    anim->SampleAtNormalized("MissionPopup@BarCompleted", 1);
    if (*claim && !isAtBox) {
        Delivery::CreditAll((*claim)->prizes);
        claim->reset();
    }
}

void UIMissionPopup::Signal_OnBackRelease() {
    const bool isBoxOnItsWay = GolfMissionsManager::Instance()->IsClaiming();
    if (!isBoxOnItsWay) UIManager::Instance->Hide(*this);
}

void UIMissionPopup::OnFrame() {
    chestAnimFreq->SetEnabled(!anim->IsPlaying());
    rtScroller->SetPreferredHeight(std::min(RectPlace::Of(*list).PreferredHeight(), maxSize));
}

// News

void UIMissionPopup::ClaimReward(const Mission& missionToClaim) {
    GolfMissionsManager::Instance()->SendClaimMissionPrizeRequest(missionToClaim);
}

void UIMissionPopup::Signal_OnClaimBigPrize() {
    GolfMissionsManager::Instance()->SendClaimBigPrizeRequest();
}

/// The big prize may be claimed while the mission that filled it is still shown.
void UIMissionPopup::OnClaimed(ZOMissions::MissionClaim& claimed) {
    if (*claim) Delivery::CreditAll((*claim)->prizes);
    *claim = std::move(claimed);
    claimed.prizes.clear();
}

void UIMissionPopup::OnStatusChanged() {
    hasNews = true;
    if (!showing) showing = Start(ShowNews());
}

Routine UIMissionPopup::ShowNews() {
    canvas->blocksTouches = false;
    while (std::exchange(hasNews, false)) {
        if (*claim && (*claim)->boxId != 0) {
            OpenBox();
            co_return;  // the rest is shown when it comes back
        }
        if (*claim) {
            const auto shown = (*claim)->mission;
            co_await ShowClaimPrizeFeedback();
            co_await ShowBigPointsFeedback();
            if (*claim && (*claim)->mission == shown) claim->reset();
        }
        co_await RemoveMissionAnimation();
        SetHeader();
    }
    canvas->blocksTouches = true;
}

void UIMissionPopup::OpenBox() {
    const int box = std::exchange((*claim)->boxId, 0);
    BoxesManager::Instance()->OpenPrizeBox(box, BoxOpening::Missions, std::exchange((*claim)->prizes, {}), (*claim)->isVideoCardAvailable);
    if (!(*claim)->mission) claim->reset();
    isAtBox = claim->has_value();
    UIManager::Instance->Hide(*this);
}

Routine UIMissionPopup::ShowClaimPrizeFeedback() {
    const Ref<UIMissionItem> row((*claim)->mission ? RowOf((*claim)->mission.get()) : nullptr);  // none for the big prize
    constexpr float taking = 0.85f;                                                              // seconds
    if (row) row->AnimatePrizeText(taking);
    const Prizes prizes = (*claim)->prizes;
    for (const auto& prize : prizes) {
        if (prize->earning.IsOpen()) {
            CollectCurrency(prize->earning, row ? row->GetCurrencySpawnPoint() : Object().Position());
            co_await Seconds(taking);
        } else if (IPrizePopup* popup = RoomAbove<IPrizePopup>()) {
            popup->Show({.titleKey = "missions_reward", .item = prize});
            while (UIManager::Instance->FindShown("UIGenericPrizePopup")) co_await NextFrame();
        }
    }
}

Routine UIMissionPopup::ShowBigPointsFeedback() {
    const std::uint32_t added = (*claim)->bigPrizePoints;
    UIMissionItem* row = RowOf((*claim)->mission.get());
    const ZOMissions::MissionsStatusServerData* status = GolfMissionsManager::Instance()->GetStatus();
    if (added == 0 || !row || !status || !status->bigPrizeStatus) co_return;
    const std::uint32_t end = status->bigPrizeStatus->progress, total = status->bigPrizeStatus->total, start = end - std::min(added, end);

    const auto [toFirst, toLast] =
        points->AnimateMissionPoints(static_cast<int>(added), row->GetMissionPointSpawnPoint(), bar->animLeftImage->Object().Position());
    row->AnimateRewardText(toFirst + toLast);
    co_await Seconds(toFirst);
    bar->StartGlowAnimation(toLast);
    std::uint32_t shown = start;
    for (float passed = 0; passed < toLast; passed += FrameTime::Delta()) {
        const auto now = start + static_cast<std::uint32_t>(std::lround(static_cast<float>(end - start) * passed / toLast));
        if (std::exchange(shown, now) != now) bar->PlayLeftImageBounce();
        SetBar(now, total);
        co_await NextFrame();
    }
    SetBar(end, total);
    if (end >= total) co_await ShowBarCompleted();
}

Routine UIMissionPopup::ShowBarCompleted() {
    SetHeader();
    GameSounds::Play("collect_coins");
    completionParticles->SetActive(true);
    anim->Restart("MissionPopup@BarCompleted");
    while (anim->IsPlaying()) co_await NextFrame();
}

// The big prize

void UIMissionPopup::SetHeader() {
    const GolfMissionsManager& missions = *GolfMissionsManager::Instance();
    const ZOMissions::MissionsStatusServerData* status = missions.GetStatus();
    const bool isCompleted = missions.IsBigPrizeCompleted();
    imgBigPrizeChest->SetSprite(missions.GetBigPrizeIcon());
    tfPriceDesc->SetText(missions.GetBigPrizeStringLocalized());
    claimRoot->SetActive(isCompleted);
    progressRoot->SetActive(!isCompleted);
    if (!isCompleted) completionParticles->SetActive(false);
    if (status && status->bigPrizeStatus) SetBar(status->bigPrizeStatus->progress, status->bigPrizeStatus->total);
}

void UIMissionPopup::SetBar(std::uint32_t progress, std::uint32_t total) {
    bar->Show(std::min(progress, total), total);
}

// The rows

UIMissionPopup::Missions UIMissionPopup::GetOrderedMission() const {
    const ZOMissions::MissionsStatusServerData* status = GolfMissionsManager::Instance()->GetStatus();
    Missions ordered;
    if (status) ordered.assign(status->missions.begin(), status->missions.end());
    std::ranges::stable_sort(ordered, {}, [](const auto& mission) { return std::pair(!mission->IsCompleted(), mission->SlotId); });
    if (static_cast<int>(ordered.size()) < GolfMissionsManager::MaxMissions()) ordered.push_back(nullptr);
    return ordered;
}

UIMissionItem* UIMissionPopup::RowOf(const Mission* mission) const {
    const auto found = std::ranges::find_if(rows, [&](const Ref<UIMissionItem>& row) { return row->GetMission() == mission; });
    return found == rows.end() ? nullptr : found->Get();
}

UIMissionItem& UIMissionPopup::AddRow(std::shared_ptr<const Mission> mission, int place) {
    UIMissionItem& row = SceneObject::Clone(*rowTemplate, list.Get());
    row.Object().SetActive(true);
    row.Object().SetSiblingIndex(place);
    row.Setup(std::move(mission));
    rows.emplace_back(&row);
    return row;
}

void UIMissionPopup::SetScroller() {
    for (const Ref<UIMissionItem>& row : std::exchange(rows, {})) row->Object().Destroy();
    const Missions missions = GetOrderedMission();
    for (size_t i = 0; i < missions.size(); i++) AddRow(missions[i], static_cast<int>(i));
}

Routine UIMissionPopup::RemoveMissionAnimation() {
    const Missions missions = GetOrderedMission();
    std::vector<Ref<UIMissionItem>> leaving, coming;
    std::erase_if(rows, [&](const Ref<UIMissionItem>& row) {
        const bool stays = std::ranges::find(missions, row->GetMission(), &std::shared_ptr<const Mission>::get) != missions.end();
        if (!stays) leaving.push_back(row);
        return !stays;
    });
    for (const Ref<UIMissionItem>& row : leaving) row->StartCollapseAnimation();
    int place = 0;  // behind the row before, among those that leave
    for (const auto& mission : missions) {
        UIMissionItem* row = RowOf(mission.get());
        if (row) {
            if (row->Object().SiblingIndex() < place) row->Object().SetSiblingIndex(place - 1);
            row->Setup(mission);
        } else {
            row = &AddRow(mission, place);
            row->StartAppearAnimation();
            coming.emplace_back(row);
        }
        place = row->Object().SiblingIndex() + 1;
    }

    for (const Ref<UIMissionItem>& row : leaving) {
        while (row && row->IsPlaying()) co_await NextFrame();
        if (row) row->Object().Destroy();
    }
    for (const Ref<UIMissionItem>& row : coming)
        while (row && row->IsPlaying()) co_await NextFrame();
}
