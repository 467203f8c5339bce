#pragma once

#include <string>

#include "content/downloads/PackRecords.h"
#include "seasons/pass/SeasonManager.h"

class Button;
class Sprite;

enum class UISeasonItemType { BALL, TRAIL, HOLE, CURRENCY, CHEST, LUCKYSHOT, BADGE };

/// A prize as the season's screens show it at this moment. Texts are translated; those that a prize doesn't have are empty.
struct UISeasonItemData {
    int itemId = 0;  // product
    UISeasonItemType itemType = UISeasonItemType::CHEST;
    PrizeType rarity = PrizeType::FREE;  // the track that it stands on
    ItemDataStatus itemStatus = ItemDataStatus::UNCLAIMABLE;
    Sprite* itemSprite = nullptr;  // null while its pack isn't here
    std::string itemName, itemQuantity, exclusiveText;
    Button* btInteraction = nullptr;  // of the row that it stands in
    const SeasonBundleData* look = nullptr;
};

namespace SeasonItemDataFactory {

UISeasonItemData CreateSeasonItemData(int itemId, int itemQuantity, PrizeType prizeType, int itemRank, Button* btInteraction = nullptr);
/// Of one of the two prizes of a rank.
UISeasonItemData OfRank(const SeasonProgressionConfigData& rank, PrizeType type, Button* btInteraction = nullptr);
UISeasonItemType TypeOfProduct(int itemId);
Sprite* PictureOf(int itemId);

}  // namespace SeasonItemDataFactory
