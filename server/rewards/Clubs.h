#pragma once

#include "protocol/Player.h"
#include "protocol/Shop.h"
#include "server/Player.h"
#include "server/Sheets.h"

/// What a player holds in its hands.
namespace Clubs {

/// One level more, for the price of the sheet and enough cards. Brings some cash, too.
golf::upgrade_product_result Upgrade(Player& player, int club, const Sheets& sheets);
/// Without what the player doesn't own, and with one club for each terrain.
golf::customization_info Wearable(const Player& player, const golf::customization_info& wished, const Sheets& sheets);

}  // namespace Clubs
