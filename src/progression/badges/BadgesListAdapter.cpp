#include "progression/badges/BadgesListAdapter.h"

#include <algorithm>

#include "content/downloads/SpriteManagers.h"

REGISTER(UIBadgeItem) {
    FIELDS(badgeIcon, loadingIcon);
}
REGISTER(BadgesListAdapter, RecyclingList) {
    FIELDS(maxItemsCount);
}

// A badge

void UIBadgeItem::Setup(int badgeId) {
    id = badgeId;
    Refresh();
}

void UIBadgeItem::OnEnable() {
    if (BadgesDownloadManager* packs = BadgesDownloadManager::Get())
        packs->OnBundleLoadedInRam.WhileActive(this, &UIBadgeItem::OnBadgeLoaded);
    Refresh();
}

void UIBadgeItem::OnBadgeLoaded(int badgeId, const BadgeData& /*badge*/) {
    if (badgeId == id) Refresh();
}

void UIBadgeItem::Refresh() {
    const BadgesDownloadManager* packs = BadgesDownloadManager::Get();
    const BadgeData* badge = packs ? packs->GetBadgeData(id) : nullptr;
    badgeIcon->Object().SetActive(badge != nullptr);
    loadingIcon->SetActive(!badge);
    if (!badge) return;
    badgeIcon->SetSprite(badge->sprite.Get());
    badgeIcon->Object().SetLocalScale(Vector3::one * badge->scrollerScaleCoeff);
}

// The strip

struct BadgeItemViewsHolder final : RowHolder {
    Ref<UIBadgeItem> badgeItem;
    void CollectViews() override { badgeItem = root->Get<UIBadgeItem>(); }
};

void BadgesListAdapter::ShowBadges(std::vector<int> badges) {
    Object().SetActive(!badges.empty());
    if (badges.empty()) return;
    std::ranges::sort(badges, std::greater());
    const int count = static_cast<int>(badges.size()), seen = std::min(count, maxItemsCount);
    const bool hasMore = count > maxItemsCount;  // the next one peeps out
    const float wide = static_cast<float>(seen) + (hasMore ? 0.5f : 0);
    RectPlace::Of(Object()).SetWidth(padding.Across() + spacing * static_cast<float>(seen - 1) + DefaultItemSize() * wide);
    dragEnabled = hasMore;
    Data.ResetItems(std::move(badges));
}

std::unique_ptr<RowHolder> BadgesListAdapter::CreateViewsHolder(int itemIndex) {
    return NewHolder<BadgeItemViewsHolder>(itemIndex);
}

void BadgesListAdapter::UpdateViewsHolder(RowHolder& row) {
    dynamic_cast<BadgeItemViewsHolder&>(row).badgeItem->Setup(Data[row.itemIndex]);
}
