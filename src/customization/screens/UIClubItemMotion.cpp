// What moves on a club's card: cards that are counted, and the upgrade.

#include <algorithm>

#include "config/player/PlayerData.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/screens/Progress.h"
#include "customization/screens/UIClubItem.h"
#include "customization/screens/UIClubRarityData.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "customization/screens/Views.h"
#include "engine/math/Easing.h"
#include "menu/UICurrencyFeedback.h"
#include "menu/UIHeader.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

namespace {

constexpr float secondsPerCard = 0.42f, growSeconds = 0.12f, mostSecondsOfCounting = 2.5f;
constexpr float fadeSeconds = 0.2f, bounceSeconds = 0.15f, drainSeconds = 0.45f, popSeconds = 0.5f, refillSeconds = 0.35f,
                lightSeconds = 0.45f;

}  // namespace

// Cards come in

void UIClubItem::AnimateExpFromPrevToCurrent() {
    const ::Club* club = GetClub();
    if (!club || club->Quantity <= club->PrevQuantity) return;
    movement.Stop();
    movement = Start(AddExp(club->getQuantity(true), club->Quantity - club->PrevQuantity));
}

void UIClubItem::AnimateExpFromCurrentToActual() {
    countingLater.Stop();
    countingLater = Start(CountWhenIdle());
}

Routine UIClubItem::CountWhenIdle() {
    while (IsBusy()) co_await NextFrame();
    const ::Club* club = GetClub();
    const int amount = club ? club->getQuantity(false) - shownCards : 0;
    if (amount <= 0) co_return;
    movement.Stop();
    movement = Start(AddExp(shownCards, amount));
}

Routine UIClubItem::AddExp(int from, int amount) {
    const ::Club* club = GetClub();
    if (club->Level >= club->MaxLevel()) {
        RefreshStatus();
        co_return;
    }
    isCounting = true;
    Views::Show(UpgradeGO, false);
    Views::Show(expRoot, true);
    const int needed = club->getQuantityForTheNextLevel();
    const float step = std::min(secondsPerCard, mostSecondsOfCounting / static_cast<float>(amount));
    for (int i = 1; i <= amount; i++) {
        if (ExpAnim) ExpAnim->Restart();
        GameSounds::Play("card_count");
        ShowCards(from + i, needed, false);
        for (Progress growth(std::min(growSeconds, step)); growth.Next(); co_await NextFrame())
            FillBar((static_cast<float>(from + i - 1) + growth.part) / static_cast<float>(needed));
        co_await Seconds(step - std::min(growSeconds, step));
        if (from + i != needed || !BarLightFX) continue;
        BarLightFX->SetActive(true);  // its clip plays when it comes
        co_await Seconds(lightSeconds);
        BarLightFX->SetActive(false);
    }
    isCounting = false;
    RefreshStatus();
    if (const ::Club* now = GetClub(); now->CanLevelUp()) ToggleUpgradeUi(*now, true, true);
}

// The upgrade

void UIClubItem::Signal_UpgradeClubRemote() {
    if (isUpgrading || !GetClub()) return;
    movement.Stop();
    movement = Start(UpgradingClub(0));
}

Routine UIClubItem::UpgradingClub(int gems) {
    isUpgrading = true;
    gemsToShow = gems;
    UICustomizationTabsPage::AddAnimation();
    const ::Club* club = GetClub();
    const int needed = club->getQuantityForTheNextLevel(), levelBefore = club->Level;

    Views::Show(UpgradeFX, true);
    for (Progress fade(fadeSeconds); fade.Next(); co_await NextFrame())
        if (UpgradeGO) UpgradeGO->SetAlpha(1 - fade.part);
    Views::Show(UpgradeGO, false);
    if (UpgradeGO) UpgradeGO->SetAlpha(1);
    for (Progress bounce(bounceSeconds); upgradeArrow && bounce.Next(); co_await NextFrame())
        upgradeArrow->SetLocalScale(Vector3{1, 1, 1} * Easing::EaseInBounce(bounce.part, 1, -1, 1));
    Views::Show(upgradeArrow, false);
    Views::Show(expRoot, true);
    for (Progress drain(drainSeconds); drain.Next(); co_await NextFrame()) {
        ShowCards(static_cast<int>((1 - drain.part) * static_cast<float>(needed)), needed, false);
        FillBar(1 - drain.part);
    }

    if (gems > 0) ShowUpgradeGemFeedback(gems);
    // The new level is shown when the server has agreed.
    while (ClubsManager::Instance()->IsUpgrading(clubId)) co_await NextFrame();
    club = GetClub();
    if (club->Level > levelBefore) {
        GameSounds::Play("menu_number_stats");
        if (LevelAnim) LevelAnim->Restart();
        if (AnswerAnim) AnswerAnim->Restart();
        Views::Show(UpgradeFX, false);  // it bursts once more
        Views::Show(UpgradeFX, true);
        Views::Write(TfLevel, std::to_string(club->Level));
        Routine gaining = GainStats(levelBefore);
        co_await gaining;
        co_await Seconds(popSeconds);
        club = GetClub();
    }
    const bool isFull = club->Level >= club->MaxLevel();
    const int cards = club->getQuantity(false), next = club->getQuantityForTheNextLevel();
    if (!isFull && cards > 0)
        for (Progress refill(refillSeconds); refill.Next(); co_await NextFrame()) {
            ShowCards(static_cast<int>(refill.part * static_cast<float>(cards)), next, false);
            FillBar(refill.part * static_cast<float>(cards) / static_cast<float>(next));
        }
    UICustomizationTabsPage::RemoveAnimation();
    isUpgrading = false;
    RefreshStatus();
    if (const ::Club* now = GetClub(); now->CanLevelUp() && !isFull) ToggleUpgradeUi(*now, true, true);
}

Routine UIClubItem::GainStats(int levelBefore) {
    struct Stat {
        const Ref<UIClubStatBar>& bar;
        const char* name;
        int before, now;
    };
    const ::Club& club = *GetClub();  // not after the first wait: each session makes the clubs anew
    const int back = levelBefore - club.Level;
    const Stat stats[] = {{statBarPower, "stat_power", club.GetPowerLevel(back), club.GetPowerLevel()},
                          {statBarAccuracy, "stat_accuracy", club.GetAccuracyLevel(back), club.GetAccuracyLevel()},
                          {statBarGuideline, "stat_guideline", club.GetGuidelineLevel(back), club.GetGuidelineLevel()}};
    for (const Stat& stat : stats)
        if (stat.bar) stat.bar->Setup(UIClubRarityData::Of(club), stat.name, stat.before);
    int gained = 0;
    for (const Stat& stat : stats) {
        if (!stat.bar || stat.before >= stat.now) continue;
        StatGains.Raise(stat.name);
        Routine gaining = stat.bar->Gain(stat.before, stat.now, gained);
        co_await gaining;
        gained += stat.now - stat.before;
    }
}

void UIClubItem::ShowUpgradeGemFeedback(int gems) {
    gemsToShow = 0;
    const Vector3 from = UpgradeGO ? UpgradeGO->Object().Position() : Object().Position();
    const int balance = static_cast<int>(PlayerData::Instance()->CurrenciesData->HardCurrency);
    UIManager::Instance->Show<UICurrencyFeedback>()->AddCurrency(balance - gems, gems, UICurrencyFeedback::CurrencyTypes::Hard, from, true);
}

/// Its waits end with it: what they would have settled is settled here.
void UIClubItem::OnDisable() {
    isCounting = false;
    if (!std::exchange(isUpgrading, false)) return;
    UICustomizationTabsPage::RemoveAnimation();
    if (std::exchange(gemsToShow, 0) > 0) UIManager::Instance->Get<UIHeader>()->UpdateCurrency();
    if (UpgradeGO) UpgradeGO->SetAlpha(1);
}
