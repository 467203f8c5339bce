#include "seasons/pass/UISeasonItemPool.h"

#include "engine/objects/Layout.h"

REGISTER(UISeasonItemPool) {}

static std::string_view LayoutOf(UISeasonItemType type) {
    switch (type) {
        case UISeasonItemType::BALL: return "seasonItemBall";
        case UISeasonItemType::TRAIL:
        case UISeasonItemType::HOLE: return "seasonItemEffect";
        case UISeasonItemType::CURRENCY: return "seasonItemCurrency";
        case UISeasonItemType::LUCKYSHOT: return "seasonItemLuckyShot";
        case UISeasonItemType::BADGE: return "seasonItemBadge";
        default: return "seasonItemChest";
    }
}

UISeasonItemPool::Items& UISeasonItemPool::PoolOf(UISeasonItemType type) {
    const std::string layout(LayoutOf(type));
    std::unique_ptr<Items>& pool = (*pools)[layout];
    if (!pool) pool = std::make_unique<Items>(*Layout::Load(layout)->Get<UISeasonItem>(), &Object(), 0);
    return *pool;
}

void UISeasonItemPool::Show(SeasonItemPoolData& loan, const UISeasonItemData& data, ItemDataStatus prevItemStatus, SceneObject& place) {
    if (loan.item && LayoutOf(loan.type) != LayoutOf(data.itemType)) Return(loan);
    if (!loan.item) loan = {&PoolOf(data.itemType).GetItemFromPool(), data.itemType};
    SceneObject& view = loan.item->Object();
    if (view.Parent() != &place) view.SetParent(&place, Keep::Local);
    loan.item->Setup(data, prevItemStatus);
}

void UISeasonItemPool::Return(SeasonItemPoolData& loan) {
    if (!loan.item) return;
    PoolOf(loan.type).ReleaseItem(*loan.item);
    loan.item->Object().SetParent(&Object(), Keep::Local);  // whoever had it may be destroyed
    loan.item = nullptr;
}
