/*
 * Reads three sheets about things for sale, each for a handler of its own: the purchases, the
 * packs that contain several products, and the placeholders that describe an item by type and
 * rarity. All three become tables keyed by the id of the row. Packs need more than plain columns,
 * because the number of their product columns depends on a cell in the same row.
 */
#include "config/handlers/ProductsDataHandler.h"

#include <algorithm>

#include "config/document/Sheet.h"

namespace {

Sheet<ProductData> ProductSheet() {
    return Sheet<ProductData>("purchasesList")
        .Column("id", &ProductData::ID)
        .Column("purchaseType", &ProductData::PurchaseType)
        .Column("shopSection", &ProductData::ShopSection)
        .Column("price", &ProductData::PurchasePrice)
        .Column("previousPrice", &ProductData::PreviousPrice)  // "none" reads as 0
        .Column("currency", &ProductData::PurchaseCurrency)
        .Column("productId", &ProductData::ProductId)
        .Column("productType", &ProductData::ProductType)
        .Column("amount", &ProductData::Amount)
        .Column("previousAmount", &ProductData::PreviousAmount)
        .Column("freePercentage", &ProductData::FreePercentage)
        .Column("image", &ProductData::PurchaseImage)
        .Column("promotionType", &ProductData::PromotionType)
        .Column("particles", &ProductData::PurchaseUIParticles);
}

// The step behind the columns uses NumberOfProducts, so that column must have been read before it
// runs.
Sheet<ProductExtraData> ProductExtraSheet() {
    return Sheet<ProductExtraData>("purchasesExtraProducts")
        .Column("id", &ProductExtraData::ID)
        .Column("numberOfProducts", &ProductExtraData::NumberOfProducts)
        .Also([](const ConfigurationRow& row, ProductExtraData& pack) {
            // The columns are numbered from 1: a count of 2 reads "bundleProductID1" and
            // "bundleProductID2" with their amounts. A count of 0 leaves the pack empty.
            for (int i = 1; i <= pack.NumberOfProducts; i++) {
                const std::string number = std::to_string(i);
                // Refuses a row whose count is higher than the products it names, instead of
                // adding a product without a name.
                if (!row.Has("bundleProductID" + number)) throw BadCell("names fewer products than \"numberOfProducts\" says");
                const std::string product = row.GetString("bundleProductID" + number);
                // A product enters ProductIds only if AddUnique took it, so a repeated product is
                // listed once and the list keeps the order of the columns.
                if (pack.ExtraProducts.AddUnique(product, row.GetInt("bundleProductAmount" + number))) pack.ProductIds.push_back(product);
            }
        });
}

Sheet<RandomItemConfig> RandomItemSheet() {
    return Sheet<RandomItemConfig>("productsPlaceholders")
        .Column("id", &RandomItemConfig::ID)
        .Column("type", &RandomItemConfig::Type)
        .Column("rarity", &RandomItemConfig::Rarity);
}

}  // namespace

void ProductsDataHandler::OnConfigFileProcessed() {
    products = ProductSheet().ReadTable(&ProductData::ID);
}

// The table is keyed by the text id of a purchase, so the numeric product id needs a walk through
// all rows. If several purchases sell the same product, the first in the table is taken; if none
// does, the result is empty.
std::string ProductsDataHandler::GetProductStringId(int product_id) const {
    auto found =
        std::find_if(products.begin(), products.end(), [&](const ProductData& product) { return product.ProductId == product_id; });
    return found == products.end() ? std::string() : found->ID;
}

void ExtraProductsConfigHandler::OnConfigFileProcessed() {
    packs = ProductExtraSheet().ReadTable(&ProductExtraData::ID);
}

void ProductsPlaceholdersHandler::OnConfigFileProcessed() {
    placeholders = RandomItemSheet().ReadTable(&RandomItemConfig::ID);
}
