#pragma once

#include <string>

/// How an offer behaves on the screens, by the sheet "promoExtraData". One that isn't there is like most of them.
namespace PromoExtraData {

/// It counts for the shop's badge, and daily offers make room for it.
bool PromoHasBubble(const std::string& promoId);
bool PromoBlocksTierPromo(const std::string& promoId);
/// The prize promotion runs it, see GolfPom.
bool BelongsToPomPromoSystem(const std::string& promoId);
/// A tap beside its popup closes it.
bool PopupCanBeDismissedOnTap(const std::string& promoId);

}  // namespace PromoExtraData
