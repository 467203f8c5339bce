#include "shop/freerewards/LadderPrizes.h"

#include <algorithm>

#include "config/player/ProductIdsMapper.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Numbers.h"
#include "menu/CollectCurrency.h"
#include "protocol/Boxes.h"
#include "rewards/boxes/BoxesManager.h"
#include "shop/screen/UIShopPopup.h"
#include "ui/screens/UIManager.h"

using Ids = ProductIdsMapper;

const golf::item_won* LadderPrizes::Next(const golf::video_progressive* ladder) {
    if (!ladder || ladder->prize_index < 1 || ladder->prize_index > static_cast<int>(ladder->prize_list.size())) return nullptr;
    return &ladder->prize_list[static_cast<size_t>(ladder->prize_index - 1)];
}

bool LadderPrizes::IsBox(const golf::item_won& prize) {
    return !Ids::ProductIsHardCurrency(prize.items_id) && !Ids::ProductIsSoftCurrency(prize.items_id);
}

Sprite* LadderPrizes::Picture(const golf::item_won& prize, int size) {
    if (IsBox(prize)) return Sprite::Find("sp_BoxTimedCommon");
    const std::string kind = Ids::ProductIsHardCurrency(prize.items_id) ? "sp_HardCurrency_" : "sp_SoftCurrency_";
    Sprite* picture = Sprite::Find(kind + std::to_string(size));
    return picture ? picture : Sprite::Find(kind + "1");
}

std::string LadderPrizes::Amount(const golf::item_won& prize) {
    return IsBox(prize) ? "x" + std::to_string(prize.quantity) : Numbers::Grouped(prize.quantity);
}

void LadderPrizes::Collect(IVideoLadder::Prize& prize, const Vector3& from, bool isInShop) {
    if (!prize.boxId) {
        for (const auto& each : prize.goods) CollectCurrency(each->earning, from);
        return;
    }
    UIShopPopup::AreaToBeShownAtStartup = "DailyOffers";
    BoxesManager& boxes = *BoxesManager::Instance();
    boxes.OpenBox(BoxCategory::timedCommon, BoxOpening::ProgressiveReward, false, isInShop);
    boxes.OnProgressiveChestResponse(std::exchange(prize.goods, {}), false);
}
