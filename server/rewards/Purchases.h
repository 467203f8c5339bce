#pragma once

#include <string>

#include "protocol/Shop.h"
#include "server/Player.h"
#include "server/Sheets.h"

/// What coins and cash buy: boxes, coins and golden shots; and what a store was paid for.
namespace Purchases {

/// A row of the sheet "purchasesList". What costs real money needs the store's receipt, and each receipt is good for one time.
golf::purchase_product_result Buy(Player& player, const golf::purchase_product& order, const Sheets& sheets);

}  // namespace Purchases
