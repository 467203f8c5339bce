#include "engine/device/ProductStore.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"

REGISTER(ProductStore::Product) {
    Field("id", &ProductStore::Product::id);
    Field("price", &ProductStore::Product::price);
    Field("oldPrice", &ProductStore::Product::oldPrice);
    Field("description", &ProductStore::Product::description);
    Field("available", &ProductStore::Product::available);
}
REGISTER(ProductStoreStandIn) {
    Field("products", &ProductStoreStandIn::products);
    Field("reachable", &ProductStoreStandIn::reachable);
    Field("sells", &ProductStoreStandIn::sells);
    Field("delay", &ProductStoreStandIn::delay);
}

std::unique_ptr<ProductStore> ProductStore::MakeStandIn() {
    return std::make_unique<ProductStoreStandIn>();
}

std::optional<ProductStore::Product> ProductStoreStandIn::Find(const std::string& productId) const {
    auto product = std::ranges::find(products, productId, &Product::id);
    return reachable && product != products.end() ? std::optional(*product) : std::nullopt;
}

void ProductStoreStandIn::Buy(std::string productId, std::function<void(bool)> done) {
    std::optional<Product> product = Find(productId);
    bool sold = sells && product && product->available;
    if (sold) bought.push_back(std::move(productId));
    Services::Answer(
        [done = std::move(done), sold] {
            if (done) done(sold);
        },
        delay);
}
