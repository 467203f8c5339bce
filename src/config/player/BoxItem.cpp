#include "config/player/BoxItem.h"

#include "config/player/ProductIdsMapper.h"

namespace {

BoxItem::BoxItemType TypeOfProduct(int id) {
    if (ProductIdsMapper::ProductIsCustomizationItem(id)) return BoxItem::customization;
    if (ProductIdsMapper::ProductIsSoftCurrency(id)) return BoxItem::softCurr;
    if (ProductIdsMapper::ProductIsHardCurrency(id)) return BoxItem::hardCurr;
    if (ProductIdsMapper::ProductIsClubQuantity(id)) return BoxItem::clubQuantity;
    if (ProductIdsMapper::ProductIsBallPower(id)) return BoxItem::ballPower;
    if (ProductIdsMapper::ProductIsTierFreeTicket(id)) return BoxItem::freeTicket;
    if (ProductIdsMapper::ProductIsLuckyShot(id)) return BoxItem::goldenShot;
    if (ProductIdsMapper::ProductIsPiggyBank(id)) return BoxItem::piggyBank;
    return BoxItem::none;
}

}  // namespace

std::shared_ptr<BoxItem> BoxItem::Announce(int id, int quantity) {
    auto item = Make(id, quantity);
    item->earning = {};
    return item;
}

std::shared_ptr<BoxItem> BoxItem::Make(int id, int quantity, int duplicateId, SpecialCardType specialCardType) {
    auto item = std::make_shared<BoxItem>();
    item->id = id;
    item->quantity = quantity;
    item->type = TypeOfProduct(id);
    item->specialCardType = specialCardType;
    item->earning = Earning(id, quantity);
    if (duplicateId > 0) {
        item->duplicateItem = Make(duplicateId, 1);
        item->duplicateItem->IsDuplicate = true;
        item->duplicateItem->swapItem = item.get();
    }
    return item;
}
