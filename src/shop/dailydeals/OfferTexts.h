#pragma once

#include "core/text/Translation.h"
#include "engine/data/Numbers.h"
#include "rewards/prizes/ProductPicture.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"

/// The words of an offer. Its "$" is what is sold, or how many.
namespace OfferTexts {

inline std::string Title(const DailyOffer& offer) {
    const OfferItemData& item = offer.items.front();
    const ProductPicture picture = ProductPicture::Of(item.productId);
    return Translation::Text(offer.titleTag, {{"$", picture.isCurrency ? Numbers::Grouped(item.productQuantity) : picture.name}});
}
inline std::string Description(const DailyOffer& offer) {
    return Translation::Text(offer.descriptionTag, {{"$", Numbers::Grouped(offer.items.front().productQuantity)}});
}

}  // namespace OfferTexts
