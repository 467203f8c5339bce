#pragma once

#include <vector>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Button.h"
#include "seasons/pass/UISeasonItemPool.h"

struct SeasonProgressionConfigData;

/// A rank on the season's track, with the free prize on one side and that of the pass on the other.
class UISeasonScrollerPrizeRow final : public Component {
public:
    Ref<ImageView> bg, bgGradient, bgTop, bgRight, rankImg, glow, flagIcon, skipRankBg, currentRankFxGlow;
    Ref<ImageView> verticalBarExternal, verticalBarInternal, verticalBarAdditiveCustomSprite;
    std::vector<Ref<ImageView>> separators, separatorShadows;  // the line below the current rank
    Ref<ImageView> skipRankFxMask;                             // flashes over the button
    Ref<Text> tfRank, tfSkipCost;
    Ref<SceneObject> lockedObj, currentRankFx, freeItemRect, premiumItemRect;
    Ref<ClipPlayer> rankAnim, currentRankAnim, skipRankAnim;
    Ref<Button> btFree, btPremium;

    int IndexInScroller = 0;  // from 1

    /// How a row is told apart from the others.
    struct Place {
        bool isCurrent = false;              // the last rank that the player has completed
        bool isSkippable = false;            // the one that he is on
        bool locked = false;                 // not completed
        bool usePreviousItemsState = false;  // its prizes look as they did before the rank-up that is still to be shown
    };
    void Setup(const SeasonProgressionConfigData& rank, UISeasonItemPool& pool, const Place& place);
    /// Its prizes move into what they have become.
    void Refresh();
    void RefreshOnPlayerBecomePremium();
    void ReleaseSeasonItems();

    // Steps of the rank-up that the season's page shows
    void Lock() { SetLockedObj(true); }
    void Unlock() { SetLockedObj(false); }
    void ShowSkipRank();
    void HideSkipRank();
    void StartHideSkipRank();
    void StartHidingCurrentRank();
    void StartShowingCurrentRank();
    void StartRankGlowAnim();
    void ShowCurrentRankFx() { currentRankFx->SetActive(true); }

    void OnFreeClick() { OnPrizeClick(PrizeType::FREE); }
    void OnPremiumClick() { OnPrizeClick(PrizeType::PREMIUM1); }
    void OnSkipRankClick();

private:
    void SetLockedObj(bool active);
    void Paint();
    void ShowPrize(PrizeType type, bool usePreviousState);
    void RefreshPrize(PrizeType type, ItemDataStatus previous);
    void UpdateButtons();
    void OnPrizeClick(PrizeType type);
    UISeasonItemPool::SeasonItemPoolData& PoolDataOf(PrizeType type) { return type == PrizeType::FREE ? freeItemData : premiumItemData; }
    UISeasonItemData DataOf(PrizeType type) const;

    const SeasonProgressionConfigData* data = nullptr;
    Ref<UISeasonItemPool> itemPool;
    UISeasonItemPool::SeasonItemPoolData freeItemData, premiumItemData;
};
