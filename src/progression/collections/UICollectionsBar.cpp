#include "progression/collections/UICollectionsBar.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "core/utils/GameUtils.h"
#include "menu/doors/CollectionFrame.h"
#include "progression/collections/GolfCollectionsManager.h"

REGISTER(UICollectionsBar) {
    FIELDS(scrollRect, cellsContainer, balloon, cell, fill, boxImage);
}

void UICollectionsBar::ShowPlayer() {
    const GolfCollectionsManager* manager = GolfCollectionsManager::Instance();
    const int tiers = GolfCollectionsManager::GetTiersCount();
    if (!manager || tiers < 1) return;
    const int inSight = ConfigurationHandlers::Current().GeneralConfigs->GetIntValue("collectionBarMaxVisibleTiers", 16);
    const float window = RectPlace::Of(scrollRect->Object()).Width(), width = window / static_cast<float>(std::clamp(inSight, 1, tiers));
    scrollRect->content->SetWidth(width * static_cast<float>(tiers));
    MakeCells(tiers, width);

    const double progress = manager->GetMultiplierProgression();
    fill->SetFill(static_cast<float>(progress));
    const float next = width * static_cast<float>(static_cast<int>(progress * tiers) + 1);  // where the next prize waits
    balloon->Object().SetActive(progress < 1);
    const float half = balloon->Width() / 2;
    balloon->SetAnchoredPosition(
        {std::clamp(next, half, std::max(half, scrollRect->content->Width() - half)), balloon->AnchoredPosition().y});
    boxImage->SetSprite(manager->GetUserNextPrizeSpriteByMultiplier());
    scrollRect->ScrollTo({next - window / 2, 0});
    Object().GetInChildren<ICollectionFrame>(true)->SetupWithMultiplier(manager->LeaderBoardMultiplier() + 1);
}

void UICollectionsBar::MakeCells(int count, float width) {
    if (std::exchange(cells, count) == count) return;
    cell->SetActive(false);
    GameUtils::DestroyChildren(cellsContainer->Object(), true);
    for (int i = 1; i < count; i++) {
        SceneObject& line = SceneObject::Clone(*cell, &cellsContainer->Object());
        line.SetActive(true);
        RectPlace::Of(line).SetAnchoredPosition({width * static_cast<float>(i), 0});
    }
}
