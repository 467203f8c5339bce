#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/device/Services.h"

/// The platform's shop, where products cost real money.
class ProductStore : public OutsideService {
public:
    struct Product {
        std::string id;
        std::string price;     // as the player reads it: "€ 4.99"
        std::string oldPrice;  // before a discount, mostly empty
        std::string description;
        bool available = true;
    };

    /// Nothing when the shop doesn't know the product or can't be reached.
    virtual std::optional<Product> Find(const std::string& productId) const = 0;
    virtual void Buy(std::string productId, std::function<void(bool bought)> done) = 0;

    static std::unique_ptr<ProductStore> MakeStandIn();
};

class ProductStoreStandIn final : public ProductStore {
public:
    using Interface = ProductStore;

    std::vector<Product> products;
    bool reachable = true, sells = true;
    float delay = 0;
    std::vector<std::string> bought;

    std::optional<Product> Find(const std::string& productId) const override;
    void Buy(std::string productId, std::function<void(bool)> done) override;
};
