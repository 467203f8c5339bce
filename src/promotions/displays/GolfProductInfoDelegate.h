#pragma once

#include <string>
#include <vector>

#include "engine/data/Enumeration.h"

/// What the layouts of offers say about what they sell. A transaction is a row of the sheet "purchasesList", a product one of the things
/// that it brings. Empty for what isn't known.
namespace GolfProductInfoDelegate {

enum class ProductInfoOperation {
    None = -1,
    GetPrice,
    GetTransactionDescription,
    GetProductDescription,
    GetAmount,
    GetUndiscountedPrice,
    GetDiscountPercentage
};
VALUE_NAMES(ProductInfoOperation, None, GetPrice, GetTransactionDescription, GetProductDescription, GetAmount, GetUndiscountedPrice,
            GetDiscountPercentage)

std::string Get(ProductInfoOperation operation, const std::string& transactionId, const std::string& productId);

std::string GetPrice(const std::string& transactionId);
std::string GetUndiscountedPrice(const std::string& transactionId);
std::string GetDiscountPercentage(const std::string& transactionId);
std::string GetTransactionDescription(const std::string& transactionId);
std::string GetProductDescription(const std::string& productId);
std::string GetAmount(const std::string& productId, const std::string& transactionId);
/// What it brings, in the order of the sheet.
std::vector<std::string> GetTransactionProductIds(const std::string& transactionId);

}  // namespace GolfProductInfoDelegate
