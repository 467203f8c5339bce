#include "promotions/displays/GolfProductInfoDelegate.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "engine/data/Numbers.h"
#include "menu/doors/Purchases.h"
#include "rewards/prizes/ProductPicture.h"

namespace GolfProductInfoDelegate {

static const ProductData* Find(const std::string& transactionId) {
    return ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(transactionId);
}

/// What the platform's store says of it; nothing for what is paid with coins or gems.
static IPurchases::Offer InStore(const ProductData& product) {
    const IPurchases* store = RoomAbove<IPurchases>();
    if (product.PurchaseType != "inapp_purchase" || !store) return {};
    return store->Find(product.ID).value_or(IPurchases::Offer{});
}

std::string Get(ProductInfoOperation operation, const std::string& transactionId, const std::string& productId) {
    switch (operation) {
        case ProductInfoOperation::GetPrice: return GetPrice(transactionId);
        case ProductInfoOperation::GetTransactionDescription: return GetTransactionDescription(transactionId);
        case ProductInfoOperation::GetProductDescription: return GetProductDescription(productId);
        case ProductInfoOperation::GetAmount: return GetAmount(productId, transactionId);
        case ProductInfoOperation::GetUndiscountedPrice: return GetUndiscountedPrice(transactionId);
        case ProductInfoOperation::GetDiscountPercentage: return GetDiscountPercentage(transactionId);
        default: return {};
    }
}

std::string GetPrice(const std::string& transactionId) {
    const ProductData* product = Find(transactionId);
    if (!product) return {};
    return product->PurchaseType == "inapp_purchase" ? InStore(*product).price : std::to_string(product->PurchasePrice);
}

std::string GetUndiscountedPrice(const std::string& transactionId) {
    const ProductData* product = Find(transactionId);
    if (!product || product->FreePercentage <= 0 || product->FreePercentage >= 100) return {};
    if (product->PurchaseType == "inapp_purchase") return InStore(*product).oldPrice;
    if (product->PreviousPrice > 0) return std::to_string(product->PreviousPrice);
    return Numbers::Fixed(Numbers::RoundHalfToEven(product->PurchasePrice * 100.0 / (100 - product->FreePercentage), 0), 0);
}

std::string GetDiscountPercentage(const std::string& transactionId) {
    const ProductData* product = Find(transactionId);
    return product && product->FreePercentage > 0 ? std::to_string(product->FreePercentage) + "%" : "";
}

std::string GetTransactionDescription(const std::string& transactionId) {
    const ProductData* product = Find(transactionId);
    return product ? InStore(*product).description : "";
}

std::string GetProductDescription(const std::string& productId) {
    const std::optional<int> id = Numbers::ParseInt(productId);
    return id ? ProductPicture::Of(*id).name : "";
}

std::string GetAmount(const std::string& productId, const std::string& transactionId) {
    const ProductData* product = Find(transactionId);
    if (!product) return {};
    if (Numbers::ParseInt(productId).value_or(0) == product->ProductId) return Numbers::Grouped(product->Amount);
    const ProductExtraData* pack = ConfigurationHandlers::Current().ExtraProductsConfigs->GetExtraProductsForPurchase(transactionId);
    const int* amount = pack ? pack->ExtraProducts.Find(productId) : nullptr;
    return amount ? Numbers::Grouped(*amount) : "";
}

std::vector<std::string> GetTransactionProductIds(const std::string& transactionId) {
    if (const ProductExtraData* pack = ConfigurationHandlers::Current().ExtraProductsConfigs->GetExtraProductsForPurchase(transactionId))
        return pack->ProductIds;
    const ProductData* product = Find(transactionId);
    return product ? std::vector{std::to_string(product->ProductId)} : std::vector<std::string>();
}

}  // namespace GolfProductInfoDelegate
