#include "promotions/PromoExtraData.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/PromotionsConfigurationHandlers.h"

namespace PromoExtraData {

static bool Get(const std::string& promoId, bool PromoExtraInfo::*flag, bool otherwise) {
    const PromoExtraInfo* info = ConfigurationHandlers::Current().PromoExtraDataConfigHandler->infoByPromoId.Find(promoId);
    return info ? info->*flag : otherwise;
}

bool PromoHasBubble(const std::string& promoId) {
    return Get(promoId, &PromoExtraInfo::hasBubble, true);
}
bool PromoBlocksTierPromo(const std::string& promoId) {
    return Get(promoId, &PromoExtraInfo::blocksTierPromo, true);
}
bool BelongsToPomPromoSystem(const std::string& promoId) {
    return Get(promoId, &PromoExtraInfo::belongsToPomPromoSystem, false);
}
bool PopupCanBeDismissedOnTap(const std::string& promoId) {
    return Get(promoId, &PromoExtraInfo::popupCanBeDismissedOnTap, true);
}

}  // namespace PromoExtraData
