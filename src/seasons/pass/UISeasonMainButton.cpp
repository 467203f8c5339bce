#include "seasons/pass/UISeasonMainButton.h"

#include "config/handlers/SeasonConfigurationHandler.h"
#include "core/time/TimeManager.h"
#include "engine/canvas/Button.h"
#include "seasons/pass/SeasonManager.h"
#include "seasons/pass/UISeasonMenu.h"
#include "ui/screens/UIManager.h"

REGISTER(UISeasonMainButton) {
    FIELDS(root, tfTitle, tfClaim, tfComingSoon, tfEnded, claimGroup, otherGroup, activeGroup, comingSoonGroup, endedGroup, timerBadge,
           barBackground, bar, countdown, nextReward, button, outlines);
    METHODS(Signal_OnRelease);
}

void UISeasonMainButton::OnWake() {
    root->SetActive(false);
}

void UISeasonMainButton::Show() {
    SeasonManager* season = SeasonManager::Instance();
    if (!season) return;
    season->OnSeasonStatusChanged.WhileActive(this, &UISeasonMainButton::Show);
    const SeasonBundleData* theme = season->GetBundleData();
    const bool isWanted = season->State != SeasonState::INACTIVE;
    themeMissedAt = isWanted && !theme ? TimeManager::time() : -1;
    root->SetActive(isWanted && theme);
    if (!isWanted || !theme) return;

    button->SetInteractable(season->State != SeasonState::COMINGSOON);
    const bool hasPrizes = season->State != SeasonState::COMINGSOON && season->HowManyClaimablesPrizes() > 0;
    claimGroup->SetActive(hasPrizes);
    otherGroup->SetActive(!hasPrizes);
    nextReward->Hide();
    tfTitle->SetKey(season->Config()->TitleTag);
    timerBadge->SetActive(season->IsSeasonTimerBadgeVisible());
    barBackground->SetSprite(theme->MainBtnBgImage.Get());
    if (hasPrizes)
        tfClaim->SetKey("battle_pass_claim_reward");
    else
        ShowPhase(*theme);
}

void UISeasonMainButton::ShowPhase(const SeasonBundleData& theme) {
    SeasonManager& season = *SeasonManager::Instance();
    const bool isComing = season.State == SeasonState::COMINGSOON;
    const bool hasEnded = !isComing && (season.State == SeasonState::EXTENDED || season.SeasonCompleted());
    comingSoonGroup->SetActive(isComing);
    endedGroup->SetActive(hasEnded);
    activeGroup->SetActive(!isComing && !hasEnded);
    for (const Ref<Outline>& line : outlines) line->SetColor(theme.menuComingSoonShadowColor);
    tfComingSoon->SetColor(theme.ComingSoonTextColor);
    tfEnded->SetColor(theme.EndedTextColor);
    if (isComing) {
        countdown->SetRemainigTime(season.GetComingSoonTimer());
    } else if (hasEnded) {
        tfEnded->SetKey(season.IsActive() ? "battle_pass_progress_completed" : "battle_pass_season_ends_without_claim");
    } else {
        bar->Init(&theme);
        nextReward->Init(&theme);
    }
}

void UISeasonMainButton::OnFrame() {
    constexpr double lookAgainAfter = 1;  // seconds
    if (themeMissedAt >= 0 && TimeManager::time() > themeMissedAt + lookAgainAfter) Show();
}

void UISeasonMainButton::OnDisable() {
    themeMissedAt = -1;
}

void UISeasonMainButton::Signal_OnRelease() {
    UIManager::Instance->Show<UISeasonMenu>();
}
