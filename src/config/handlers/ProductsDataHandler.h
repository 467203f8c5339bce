#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "config/CustomizationEnumerations.h"
#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"
#include "config/player/CostData.h"

/// Something that can be bought or granted. Screens also make some of their own, for offers that the server defines.
struct ProductData {
    std::string ID;
    std::string PurchaseType;  // "soft_purchase" or, for real money, "inapp_purchase"
    std::string ShopSection;
    int PurchasePrice = 0;
    int PreviousPrice = 0;
    std::string PurchaseCurrency;
    int ProductId = 0;  // what the buyer gets
    std::string ProductType;
    int Amount = 0;
    int PreviousAmount = 0;
    int FreePercentage = 0;
    std::string PurchaseImage;
    std::string PromotionType;
    std::string PurchaseUIParticles;

    CostData::CurrencyTypes CurrencyType() const { return CostData::TypeOf(PurchaseCurrency); }
};

class ProductsDataHandler final : public ConfigHandler {
public:
    void OnConfigFileProcessed() override;

    /// Null when there is no such product.
    const ProductData* GetProductData(std::string_view id) const { return products.Find(id); }
    /// Of the first product that grants this one; empty for none.
    std::string GetProductStringId(int product_id) const;
    const RecordTable<std::string, ProductData>& GetProductsDictionary() const { return products; }

private:
    RecordTable<std::string, ProductData> products;
};

/// What a pack holds.
struct ProductExtraData {
    std::string ID;
    int NumberOfProducts = 0;
    RecordTable<std::string, int> ExtraProducts;  // amounts by product id
    std::vector<std::string> ProductIds;          // the same products, in the order of the sheet
};

class ExtraProductsConfigHandler final : public ConfigHandler {
public:
    void OnConfigFileProcessed() override;

    bool ProductIsPackPurchase(std::string_view productId) const { return packs.Has(productId); }
    /// Null when the product is no pack.
    const ProductExtraData* GetExtraProductsForPurchase(std::string_view productId) const { return packs.Find(productId); }
    const RecordTable<std::string, ProductExtraData>& Packs() const { return packs; }

private:
    RecordTable<std::string, ProductExtraData> packs;
};

/// A product that stands for a random item.
struct RandomItemConfig {
    enum class ItemType { club, skins };

    int ID = 0;
    ItemType Type = ItemType::club;
    CustomizationItemRarity Rarity = CustomizationItemRarity::common;
    bool isRandom = false;
    int Quantity = 0;

    bool IsVip() const { return Rarity == CustomizationItemRarity::vip; }
    bool IsClub() const { return Type == ItemType::club; }
};
using RandomItemType = RandomItemConfig::ItemType;
VALUE_NAMES(RandomItemType, club, skins)

class ProductsPlaceholdersHandler final : public ConfigHandler {
public:
    void OnConfigFileProcessed() override;
    /// Null when there is none.
    const RandomItemConfig* GetItem(int id) const { return placeholders.Find(id); }

private:
    RecordTable<int, RandomItemConfig> placeholders;
};
