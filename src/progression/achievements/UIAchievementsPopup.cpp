#include "progression/achievements/UIAchievementsPopup.h"

#include <algorithm>

#include "core/text/Translation.h"
#include "core/utils/GameUtils.h"
#include "engine/data/Numbers.h"
#include "engine/objects/Layout.h"
#include "menu/CollectCurrency.h"
#include "menu/doors/GamesPlatform.h"
#include "net/GolfNetworkManager.h"
#include "progression/achievements/AchievementsManager.h"
#include "ui/GameSounds.h"

REGISTER(UIAchievementItem) {
    FIELDS(tfTitle, tfDescr, tfReward, imgIcon, imgMedal, imgReward, bar, collectableBack, btCollect, goTick, gains);
    METHODS(Signal_OnCollectRelease);
}
REGISTER(UIAchievementsPopup, UIPopup) {
    FIELDS(tfTitle, list, btPlatform, row);
    METHODS(Signal_OnPlatformRelease);
}

// One of them

void UIAchievementItem::Setup(int achievementId) {
    id = achievementId;
    const Achievement* shown = AchievementsManager::Instance()->GetAchievement(id);
    if (!shown) return;
    tfTitle->SetKey(shown->Config.TagTitle);
    tfDescr->SetKey(shown->Config.TagDesc);

    imgIcon->SetSpriteNamed(shown->Config.icon);

    constexpr int medals = 5;
    const int level = shown->LocalCollected();
    imgMedal->Object().SetActive(level >= 0);
    imgMedal->SetSpriteNamed("league_" + std::to_string(std::clamp(level, 0, medals - 1)));

    const int objective = shown->GetObjectiveForThisLevelUI();
    const int step = std::clamp(shown->LocalStep(), 0, objective);
    bar->Show(static_cast<std::uint32_t>(step), static_cast<std::uint32_t>(objective));
    bar->SetText(Numbers::Grouped(step) + "/" + Numbers::Grouped(objective));  // a million coins can't be read without
    const AchievementConfig::Reward reward = shown->ShownReward();
    tfReward->SetText(Numbers::Grouped(reward.amount));
    imgReward->SetSpriteNamed(reward.isHardCurrency ? "icon_gem" : "icon_coin");

    collectableBack->SetActive(shown->GetIsCollectable());
    btCollect->SetActive(shown->GetIsCollectable());
    goTick->SetActive(shown->GetIsCompletedUI());
    gains->SetActive(!shown->GetIsCompletedUI());
}

void UIAchievementItem::Signal_OnCollectRelease() {
    AchievementsManager& achievements = *AchievementsManager::Instance();
    const Achievement* shown = achievements.GetAchievement(id);
    if (!shown || collecting.IsAwaited()) return;
    if (!GolfNetworkManager::Instance()->IsConnected()) return GameSounds::Play("refused");
    collecting = achievements.ManageCollect(*shown, [self = Ref<UIAchievementItem>(this)](Prizes& reward) {
        if (!self || !self->Object().IsActive()) return;
        for (const auto& sum : reward) CollectCurrency(sum->earning, self->imgReward->Object().Position());
        self->Setup(self->id);
    });
}

// All of them

void UIAchievementsPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    auto achievements = AchievementsManager::Instance()->GetAchievementsListCopy();
    std::ranges::stable_partition(achievements, [](const auto& achievement) { return achievement->GetIsCollectable(); });
    for (const auto& achievement : achievements) Layout::Create(row, list.Get())->Get<UIAchievementItem>()->Setup(achievement->Config.ID);
    const IGamesPlatform* platform = RoomAbove<IGamesPlatform>();
    btPlatform->SetActive(platform && platform->IsThere());
    AchievementsManager::Instance()->OnAchievementRewardCollected.WhileActive(this, [this](const Achievement&, int) { ShowTitle(); });
    ShowTitle();
}

void UIAchievementsPopup::InvokeHideEnd() {
    GameUtils::DestroyChildren(*list, true);
    UIPopup::InvokeHideEnd();
}

void UIAchievementsPopup::ShowTitle() {
    const AchievementsManager& all = *AchievementsManager::Instance();
    tfTitle->SetText(Translation::Text("achievements_title") + " " + std::to_string(all.GetCompletedAchievementsCount()) + "/" +
                     std::to_string(all.GetTotalAchievementsCount()));
}

void UIAchievementsPopup::Signal_OnPlatformRelease() {
    RoomAbove<IGamesPlatform>()->ShowAchievementsUI();
}
