#include "seasons/pass/SeasonItemData.h"

#include "config/handlers/SeasonConfigurationHandler.h"
#include "config/player/ProductIdsMapper.h"
#include "content/downloads/SpriteManagers.h"
#include "core/text/Translation.h"
#include "engine/data/Numbers.h"
#include "rewards/prizes/ProductPicture.h"

using Ids = ProductIdsMapper;

UISeasonItemType SeasonItemDataFactory::TypeOfProduct(int id) {
    if (Ids::ProductIsSoftCurrency(id) || Ids::ProductIsHardCurrency(id)) return UISeasonItemType::CURRENCY;
    if (Ids::ProductIsLuckyShot(id)) return UISeasonItemType::LUCKYSHOT;
    if (Ids::ProductIsBadge(id)) return UISeasonItemType::BADGE;
    if (Ids::ProductIsSkin(id)) return UISeasonItemType::BALL;
    if (Ids::ProductIsTrail(id)) return UISeasonItemType::TRAIL;
    if (Ids::ProductIsHole(id)) return UISeasonItemType::HOLE;
    return UISeasonItemType::CHEST;
}

Sprite* SeasonItemDataFactory::PictureOf(int id) {
    if (!Ids::ProductIsBadge(id)) return ProductPicture::Of(id).sprite;
    const BadgesDownloadManager* badges = BadgesDownloadManager::Get();
    const BadgeData* badge = badges ? badges->GetBadgeData(id) : nullptr;
    return badge ? badge->sprite.Get() : nullptr;
}

UISeasonItemData SeasonItemDataFactory::CreateSeasonItemData(int itemId, int itemQuantity, PrizeType prizeType, int itemRank,
                                                             Button* btInteraction) {
    const SeasonManager& season = *SeasonManager::Instance();
    UISeasonItemData data;
    data.itemId = itemId;
    data.itemType = TypeOfProduct(itemId);
    data.rarity = prizeType;
    data.itemStatus = season.GetItemStatus(itemRank, prizeType);
    data.itemSprite = PictureOf(itemId);
    if (data.itemType == UISeasonItemType::TRAIL || data.itemType == UISeasonItemType::HOLE)
        data.itemName = ProductPicture::Of(itemId).name;
    if (itemQuantity > 0) data.itemQuantity = Numbers::Grouped(itemQuantity);
    if (const SeasonProgressionConfigData* row = season.RankRow(itemRank)) {
        const std::string& tag = prizeType == PrizeType::FREE ? row->freeExclusiveTag : row->premiumExclusiveTag;
        if (!tag.empty()) data.exclusiveText = Translation::Text(tag);
    }
    data.btInteraction = btInteraction;
    data.look = season.GetBundleData();
    return data;
}

UISeasonItemData SeasonItemDataFactory::OfRank(const SeasonProgressionConfigData& rank, PrizeType type, Button* btInteraction) {
    const bool isFree = type == PrizeType::FREE;
    return CreateSeasonItemData(isFree ? rank.freePrizeId : rank.premiumPrizeId, isFree ? rank.freePrizeAmount : rank.premiumPrizeAmount,
                                type, rank.rank, btInteraction);
}
