#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "config/document/RecordTable.h"
#include "engine/objects/Event.h"
#include "protocol/Player.h"

namespace golf {
struct session_state;
}

struct ProductInfo {
    int id = 0, quantity = 0;
    bool isEquipped = false;
    bool isNew = false;  // the player hasn't looked at it yet
};

/// What the player owns. Boxes, clubs, ball powers and badges are handed on to the rooms that own them.
class UserProducts {
public:
    /// After every change of the number of golden lucky shots.
    static Event<>& changeLuckyShotDelegate();

    UserProducts() = default;
    explicit UserProducts(const golf::session_state& sessionData);

    bool IsProductOwned(int productId) const { return productsOwned.Has(productId); }
    /// Null when it isn't owned.
    const ProductInfo* GetProductInfo(int id) const { return productsOwned.Find(id); }
    int GetFreeTicketsAmount(int freeTicketId) const;

    /// Applies one change that the server reports; amounts are those after it, but for boxes: so many come on top.
    void UpdateProduct(int productId, golf::user_info_update::type_enum type, uint64_t finalAmount, bool shouldEquip);

    int GetLuckyShotsOwned() const { return luckyShotAvailable; }
    void SetLuckyShotOwned(int quantity);
    void UpdateLuckyShotOwned(int delta);

    // Items that the player hasn't looked at yet, in the order in which they came. Remembered for each player.
    void OnNewItem(int equipId);
    void UpdateNewItems(int equipId);  // looked at now
    void FreeNewItems();
    bool IsNewItem(int equipId) const;
    int NewItemsCount() const { return static_cast<int>(isNewItems.size()); }
    const std::vector<int>& GetNewItemsList() const { return isNewItems; }
    /// Reads what was remembered, once it is known who plays.
    void ParseNewItem();

    /// "12,7", or "-1" for none.
    std::string SetupNewItemsString() const;
    void ReadNewItemsString(std::string_view text);

private:
    void TakeProduct(const golf::product_info& product, const std::vector<golf::product_info>& all);
    /// To the room that owns such products; false for what is kept here.
    bool HandOn(int id, int amount);
    void HandleProduct(int productId, int finalAmount, bool shouldEquip);
    void HandleCustomizationItem(int productId, int finalAmount, bool shouldEquip);
    void HandleClubCards(int productId, int finalAmount, bool shouldEquip);
    void UpdateProductsOwnedDict(int productId, int finalAmount);
    void NewItemsChanged() const;

    RecordTable<int, ProductInfo> productsOwned;
    std::vector<int> isNewItems;
    int luckyShotAvailable = 0;
};
