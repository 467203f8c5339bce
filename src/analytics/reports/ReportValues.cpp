/*
 * Prepares values for the reports: 2.5 is sent as 2 and 3.5 as 4, and ids that are no club
 * quantity pass unchanged.
 */
#include "analytics/reports/ReportValues.h"

#include "config/player/ProductIdsMapper.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/data/Numbers.h"

Json Rounded(double number) {
    return static_cast<std::int64_t>(Numbers::RoundHalfToEven(number, 0));
}

int ItemOf(int productId) {
    return ProductIdsMapper::ProductIsClubQuantity(productId) ? ClubsManager::Instance()->GetClubByQuantityId(productId)->ID() : productId;
}
