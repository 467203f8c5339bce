#include "seasons/pass/UISeasonCongratulationsPopup.h"

#include "config/handlers/SeasonConfigurationHandler.h"
#include "content/downloads/SpriteManagers.h"
#include "seasons/pass/SeasonItemData.h"
#include "seasons/pass/UISeasonPassPopup.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UISeasonCongratulationsPopup, UIPopup) {
    FIELDS(tfCompleted, tfDescription, loading, icon);
    METHODS(Signal_OnContinueRelease);
}

void UISeasonCongratulationsPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    const SeasonManager& season = *SeasonManager::Instance();
    tfDescription->SetKey(season.IsPremiumUser() ? "battle_pass_next_season" : "battle_pass_unlock_all_prizes");
    if (const SeasonConfigData* config = season.Config()) tfCompleted->SetKey(config->CompletedTag);
    const SeasonProgressionConfigData* last = season.RankRow(season.MaxRank());
    ID = last ? last->freePrizeId : -1;
    ShowBadge(SeasonItemDataFactory::PictureOf(ID));
    if (auto* badges = BadgesDownloadManager::Get())
        badges->OnBundleLoadedInRam.WhileActive(this, &UISeasonCongratulationsPopup::OnBadgeLoaded);
}

void UISeasonCongratulationsPopup::ShowBadge(Sprite* badge) {
    icon->SetSprite(badge);
    icon->Object().SetActive(badge != nullptr);
    loading->SetActive(!badge);
}

void UISeasonCongratulationsPopup::OnBadgeLoaded(int badgeId, const BadgeData& badge) {
    if (badgeId == ID) ShowBadge(badge.sprite.Get());
}

void UISeasonCongratulationsPopup::Signal_OnContinueRelease() {
    if (IsHiding()) return;
    GameSounds::Play("lucky_ball_in_area_ok");
    UIManager::Instance->Hide(*this);
    if (!SeasonManager::Instance()->IsPremiumUser()) UISeasonPassPopup::OfferWithPrizes("");
}
