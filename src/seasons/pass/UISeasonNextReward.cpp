#include "seasons/pass/UISeasonNextReward.h"

#include "config/handlers/SeasonConfigurationHandler.h"
#include "seasons/pass/SeasonItemData.h"

REGISTER(UISeasonNextReward) {
    FIELDS(rootContainer, background, picture);
}

void UISeasonNextReward::Hide() {
    rootContainer->SetActive(false);
}

void UISeasonNextReward::Init(const SeasonBundleData* theme) {
    Hide();
    const SeasonManager& season = *SeasonManager::Instance();
    if (const SeasonProgressionConfigData* next = season.RankRow(season.Rank()); theme && next && next->premiumPrizeId > 0)
        SetupNextReward(*theme, SeasonItemDataFactory::OfRank(*next, PrizeType::PREMIUM1));
}

/// What players wear has a picture of its kind: its own may still be on its way.
void UISeasonNextReward::SetupNextReward(const SeasonBundleData& theme, const UISeasonItemData& prize) {
    Sprite* sprite = prize.itemSprite;
    if (prize.itemType == UISeasonItemType::BALL) sprite = theme.nextRewardBallIcon.Get();
    if (prize.itemType == UISeasonItemType::TRAIL) sprite = theme.nextRewardTrailIcon.Get();
    if (prize.itemType == UISeasonItemType::HOLE) sprite = theme.nextRewardHoleEffectIcon.Get();
    background->SetSprite(theme.nextRewardBackground.Get());
    background->Object().SetActive(prize.itemType == UISeasonItemType::TRAIL || prize.itemType == UISeasonItemType::HOLE);
    picture->SetSprite(sprite);
    rootContainer->SetActive(sprite != nullptr);
}
