#pragma once

#include <string>

#include "protocol/Shop.h"
#include "server/Player.h"
#include "server/Sheets.h"

/// What coins and cash buy: boxes, coins and golden shots. What costs money is bought elsewhere.
namespace Purchases {

/// A row of the sheet "purchasesList".
golf::purchase_product_result Buy(Player& player, const std::string& id, const Sheets& sheets);

}  // namespace Purchases
