#include "seasons/pass/UISeasonBar.h"

#include "core/text/Translation.h"
#include "seasons/pass/SeasonManager.h"

REGISTER(UISeasonBar) {
    FIELDS(background, fill, rankIcon, tfValue, tfRank, valueOutline);
}

void UISeasonBar::Init(const SeasonBundleData* theme) {
    const SeasonManager& season = *SeasonManager::Instance();
    const SeasonManager::ProgressionData& now = season.ActualProgressionData;
    const bool isComplete = season.SeasonCompleted();
    tfRank->SetText(std::to_string(isComplete ? now.rank - 1 : now.rank));
    tfValue->SetText(isComplete ? Translation::Text("battle_pass_progress_completed")
                                : std::to_string(now.progressionStep) + "/" + std::to_string(now.progressionStepCap));
    const int most = now.progressionStepCap;
    fill->SetFill(isComplete || most <= 0 ? 1 : static_cast<float>(now.progressionStep) / static_cast<float>(most));
    if (!theme) return;
    background->SetColor(theme->ProgressBarBgColor);
    fill->SetSprite((isComplete ? theme->ProgressBarCompletedSprite : theme->ProgressBarProgressionSprite).Get());
    tfValue->SetColor(theme->ProgressBarValueTextColor);
    if (valueOutline) valueOutline->SetColor(theme->ProgressBarValueTextOutlineColor);
    tfRank->SetColor(theme->ProgressBarRankTextColor);
    rankIcon->SetMaterial(theme->RankIconMaterial);
}
