#include "seasons/pass/UISeasonScrollerPrizeRow.h"

#include "config/handlers/SeasonConfigurationHandler.h"
#include "seasons/pass/UISeasonMenu.h"
#include "seasons/pass/UISeasonPassPopup.h"
#include "seasons/pass/UISeasonSkipRankPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UISeasonScrollerPrizeRow) {
    FIELDS(bg, bgGradient, bgTop, bgRight, rankImg, glow, flagIcon, skipRankBg, currentRankFxGlow, verticalBarExternal, verticalBarInternal,
           verticalBarAdditiveCustomSprite, separators, separatorShadows, skipRankFxMask, tfRank, tfSkipCost, lockedObj, currentRankFx,
           freeItemRect, premiumItemRect, rankAnim, currentRankAnim, skipRankAnim, btFree, btPremium);
    METHODS(OnFreeClick, OnPremiumClick, OnSkipRankClick);
}

static SeasonManager& Season() {
    return *SeasonManager::Instance();
}

// What it shows

void UISeasonScrollerPrizeRow::Setup(const SeasonProgressionConfigData& rank, UISeasonItemPool& pool, const Place& place) {
    data = &rank;
    itemPool = &pool;
    Paint();
    SetLockedObj(place.locked);
    tfRank->Object().SetActive(rank.rank != 0);
    tfRank->SetText(std::to_string(rank.rank));
    flagIcon->Object().SetActive(rank.rank == 0);
    rankAnim->Reset();

    currentRankAnim->Object().SetActive(place.isCurrent);
    currentRankFx->SetActive(place.isCurrent);
    currentRankAnim->Stop();
    currentRankAnim->SampleAtNormalized("SeasonActualRankAppear@", 1);

    ShowPrize(PrizeType::PREMIUM1, place.usePreviousItemsState);
    ShowPrize(PrizeType::FREE, place.usePreviousItemsState);
    UpdateButtons();

    tfSkipCost->SetText(std::to_string(rank.SkipCost));
    HideSkipRank();
    if (!place.isSkippable) return;
    skipRankAnim->Object().SetActive(true);
    skipRankAnim->SampleAtNormalized("Season_SkipRankAppear@", 1);
}

void UISeasonScrollerPrizeRow::Paint() {
    const SeasonBundleData* look = Season().GetBundleData();
    if (!look) return;
    glow->SetColor(look->PrizeRowRankGlowColor);
    rankImg->SetMaterial(look->RankIconMaterial);
    flagIcon->SetColor(look->PrizeRowRankFlagColor);
    tfRank->SetColor(look->ProgressBarRankTextColor);
    const float length = data->isMaxRank ? 0.5f : 1;  // the track ends at the last rank
    for (const auto& [bar, color] : {std::pair(verticalBarExternal, look->PrizeRowVerticalBarExternalColor),
                                     std::pair(verticalBarInternal, look->PrizeRowVerticalBarInternalColor)}) {
        bar->SetColor(color);
        bar->SetFill(length);
    }
    verticalBarAdditiveCustomSprite->SetSprite(look->VerticalLinePrizeRowSprite.Get());
    verticalBarAdditiveCustomSprite->SetFill(length);
    bg->SetColor(look->RowBgColor);
    bgGradient->SetColor(look->RowBgGradientColor);
    bgTop->SetColor(look->RowBgTopAndRightColor);
    bgRight->SetColor(look->RowBgTopAndRightColor);
    skipRankBg->SetSprite(look->SkipRankBgSprite.Get());
    skipRankFxMask->SetSprite(look->SkipRankFxMaskSprite.Get());
    skipRankFxMask->Place().SetAnchoredPosition(look->SkipRankFxMaskPos);
    skipRankFxMask->Place().SetSize(look->SkipRankFxMaskSize);
    currentRankFxGlow->SetColor(look->PrizeRowRankFxGlowColor);
    for (const Ref<ImageView>& line : separators) line->SetColor(look->RowStartSeparatorColor);
    for (const Ref<ImageView>& shadow : separatorShadows) shadow->SetColor(look->RowShadow);
}

// Prizes

UISeasonItemData UISeasonScrollerPrizeRow::DataOf(PrizeType type) const {
    return SeasonItemDataFactory::OfRank(*data, type, type == PrizeType::FREE ? btFree.Get() : btPremium.Get());
}

/// One that has changed since it was shown last moves now, unless a rank-up is about to show that.
void UISeasonScrollerPrizeRow::ShowPrize(PrizeType type, bool usePreviousState) {
    UISeasonItemData prize = DataOf(type);
    ItemDataStatus previous = prize.itemStatus;
    const bool isRemembered = Season().GetPreviousItemStatus(data->rank, type, previous);
    const ItemDataStatus now = prize.itemStatus;
    if (isRemembered && usePreviousState) prize.itemStatus = previous;
    itemPool->Show(PoolDataOf(type), prize, previous, type == PrizeType::FREE ? *freeItemRect : *premiumItemRect);
    if (!usePreviousState) Season().SyncPreviousItemStatus(data->rank, type, now);
}

void UISeasonScrollerPrizeRow::RefreshPrize(PrizeType type, ItemDataStatus previous) {
    const UISeasonItemData prize = DataOf(type);
    itemPool->Show(PoolDataOf(type), prize, previous, type == PrizeType::FREE ? *freeItemRect : *premiumItemRect);
}

void UISeasonScrollerPrizeRow::Refresh() {
    ShowPrize(PrizeType::PREMIUM1, false);
    ShowPrize(PrizeType::FREE, false);
    UpdateButtons();
}

void UISeasonScrollerPrizeRow::RefreshOnPlayerBecomePremium() {
    RefreshPrize(PrizeType::PREMIUM1, ItemDataStatus::LOCKED);
    UpdateButtons();
}

void UISeasonScrollerPrizeRow::ReleaseSeasonItems() {
    if (!itemPool) return;
    itemPool->Return(premiumItemData);
    itemPool->Return(freeItemData);
}

/// A prize that can't be had yet answers with a hint, one that needs the pass with the offer of it. One that was claimed is dead.
void UISeasonScrollerPrizeRow::UpdateButtons() {
    for (PrizeType type : {PrizeType::FREE, PrizeType::PREMIUM1})
        (type == PrizeType::FREE ? btFree : btPremium)
            ->SetInteractable(Season().GetItemStatus(data->rank, type) != ItemDataStatus::CLAIMED);
}

// Taps

static bool MayTap() {
    const UISeasonMenu* menu = UIManager::Instance->Get<UISeasonMenu>();
    return !menu->IsShown() || menu->AreInputsEnabled();
}

void UISeasonScrollerPrizeRow::OnPrizeClick(PrizeType type) {
    if (!MayTap()) return;
    switch (Season().GetItemStatus(data->rank, type)) {
        case ItemDataStatus::CLAIMABLE: return Season().SendClaimPrizeRequest(data->rank, type);
        case ItemDataStatus::LOCKED: return UISeasonPassPopup::Offer();
        case ItemDataStatus::UNCLAIMABLE:
            if (PoolDataOf(type).item) PoolDataOf(type).item->PlayBubbleAnimation();
            return;
        case ItemDataStatus::CLAIMED: return;
    }
}

void UISeasonScrollerPrizeRow::OnSkipRankClick() {
    if (MayTap()) UIManager::Instance->Show<UISeasonSkipRankPopup>();
}

// The steps of a rank-up

void UISeasonScrollerPrizeRow::SetLockedObj(bool active) {
    lockedObj->SetActive(active);
    glow->Object().SetActive(!active);
}

void UISeasonScrollerPrizeRow::ShowSkipRank() {
    skipRankAnim->Object().SetActive(true);
    skipRankAnim->Restart("Season_SkipRankAppear@");
}
void UISeasonScrollerPrizeRow::HideSkipRank() {
    skipRankAnim->Object().SetActive(false);
}
void UISeasonScrollerPrizeRow::StartHideSkipRank() {
    if (skipRankAnim->Object().IsActive()) skipRankAnim->Restart("Season_SkipRankDisappear@");
}

void UISeasonScrollerPrizeRow::StartHidingCurrentRank() {
    currentRankAnim->Object().SetActive(true);
    currentRankAnim->Restart("SeasonActualRankDisappear@");
    currentRankFx->SetActive(false);
}
void UISeasonScrollerPrizeRow::StartShowingCurrentRank() {
    currentRankAnim->Object().SetActive(true);
    currentRankAnim->Restart("SeasonActualRankAppear@");
}
void UISeasonScrollerPrizeRow::StartRankGlowAnim() {
    rankAnim->Restart();
}
