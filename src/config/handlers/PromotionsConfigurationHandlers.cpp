/*
 * Fills the handlers for promotions, offers and ruled actions from their sheets. Pom promotions
 * are spread over two sheets, so the promotions are read first and each product is then hung into
 * the one that it names. Rows of offers and of their extra data also check themselves, and throw
 * BadCell when something is missing that the rest relies on. Rules are taken over as they were
 * written, their scripts still plain text.
 */
#include "config/handlers/PromotionsConfigurationHandlers.h"

#include "config/ConfigurationHandlers.h"
#include "config/document/Sheet.h"
#include "core/time/UnixTime.h"

using Orv_Pom::PomPromoItem;
using Orv_Pom::PomPromotion;
using Orv_RuledActions::Utils::RuleConfiguration;

namespace {

Sheet<PomPromotion> PomPromotionSheet() {
    return Sheet<PomPromotion>("pomRewards")
        .Column("promoId", &PomPromotion::promoId)
        .Column("rewardProductId", &PomPromotion::rewardItemId)
        .Column("promoBagCardsCount", &PomPromotion::numCardsForPrize)
        .Column("promoBagCategory", &PomPromotion::bagCategory)
        .Column("promoRewardTable", &PomPromotion::rewardTable)
        .Column("promoRewardPage", &PomPromotion::rewardPage);
}

Sheet<PomPromoItem> PomPromoItemSheet() {
    return Sheet<PomPromoItem>("pomProductsList")
        .Column("promoId", &PomPromoItem::promoId)
        .Column("productId", &PomPromoItem::itemId)
        .Column("productNeededQuantity", &PomPromoItem::numRequiredItems)
        .Column("valueMultiplier", &PomPromoItem::multiplierValue)
        .Column("discountValue", &PomPromoItem::discountValue)
        .Column("actionId", &PomPromoItem::actionId);
}

Sheet<PromoExtraInfo> PromoExtraInfoSheet() {
    return Sheet<PromoExtraInfo>("promoExtraData")
        .Column("promoId", &PromoExtraInfo::promoId)
        .Column("hasBubble", &PromoExtraInfo::hasBubble)
        .Column("blocksTierPromo", &PromoExtraInfo::blocksTierPromo)
        .Column("belongsToPomPromoSystem", &PromoExtraInfo::belongsToPomPromoSystem)
        .Column("popupCanBeDismissedOnTap", &PromoExtraInfo::popupCanBeDismissedOnTap)
        .Also([](const ConfigurationRow&, PromoExtraInfo& info) {
            // The table is keyed by promoId, so an info without one could not be looked up for its
            // offer.
            if (info.promoId.empty()) throw BadCell("it names no \"promoId\"");
        });
}

void ReadOffer(const ConfigurationRow& row, LobbyButtonExtraData& offer) {
    // Both dates are needed, and promoId must already have been filled by its column. The checks
    // come before the conversion because that dereferences the two optionals.
    const std::optional<DateTime> start = row.ParseDate("startDate"), end = row.ParseDate("endDate");
    if (offer.promoId.empty() || !start || !end) throw BadCell("it lacks its \"promoId\" or one of its dates");
    offer.startDateTimeStamp = Orv_ServicesUtils::UnixTimeStampUtil::ConvertToLongSeconds(*start);
    offer.endDateTimeStamp = Orv_ServicesUtils::UnixTimeStampUtil::ConvertToLongSeconds(*end);
    // Compares whole seconds and refuses equal ones too, so an accepted offer lasts at least one
    // second.
    if (offer.startDateTimeStamp >= offer.endDateTimeStamp) throw BadCell("it ends before it starts");

    const std::string androidId = row.GetString("appBundleIdAndroid");
    // The id for Android wins; the general one only stands in when that cell is empty.
    offer.applicationBundleId = androidId.empty() ? row.GetString("appBundleId") : androidId;
    offer.isOneTimeOnly = row.GetBool("isOneTimeOnly", false);
    offer.shouldExistAbtest = row.GetABTestValueIfExists("shouldExist");
    // A cell with an A/B test sets shouldExist to true whatever the groups in it say, and is then
    // not read as a bool, since || stops at the first true. Whoever needs the answer for a
    // player's group has to ask shouldExistAbtest.
    offer.shouldExist = offer.shouldExistAbtest || row.GetBool("shouldExist");
}

Sheet<LobbyButtonExtraData> LobbyButtonSheet() {
    return Sheet<LobbyButtonExtraData>("lobbyButtonExtraData").Column("promoId", &LobbyButtonExtraData::promoId).Also(ReadOffer);
}

Sheet<RuleConfiguration> RuleSheet() {
    return Sheet<RuleConfiguration>("ruledActions", Gate::Strict)
        .Column("eventName", &RuleConfiguration::EventName)
        .Column("isEnabled", &RuleConfiguration::IsEnabled)
        .Column("ruleAction", &RuleConfiguration::RuleAction)
        .Column("rule", &RuleConfiguration::RuleJson)
        .Column("suppressionRule", &RuleConfiguration::SuppressionRuleJson)
        .RowNumber(&RuleConfiguration::Row);
}

}  // namespace

void PomConfigurationHandler::OnConfigFileProcessed() {
    promotions = PomPromotionSheet().ReadTable(&PomPromotion::promoId, Twice::LastCounts);
    // The promotions must be in the table by now. A product whose promotion isn't there is logged
    // and left out, and the others go on.
    for (PomPromoItem& item : PomPromoItemSheet().Read()) {
        PomPromotion* promotion = promotions.Find(item.promoId);
        if (!promotion) {
            Log::Warning("Sheet pomProductsList: there is no promotion \"{}\"", item.promoId);
            continue;
        }
        // The size before the push is the place that the item is about to get: 0 for the first
        // product of its promotion, 1 for the second, even when rows of other promotions stand
        // between them. It has to be set before the item is moved away.
        item.buttonIndex = static_cast<int>(promotion->items.size());
        promotion->items.push_back(std::move(item));
    }
}

void PromoExtraDataHandler::OnConfigFileProcessed() {
    infoByPromoId = PromoExtraInfoSheet().ReadTable(&PromoExtraInfo::promoId);
    // The old table is handed over with std::move, so don't count on what the other handler holds
    // afterwards.
    if (infoByPromoId.IsEmpty()) infoByPromoId = std::move(ConfigurationHandlers::Current().PromoExtraDataConfigHandler->infoByPromoId);
}

void LobbyButtonExtraDataHandler::OnConfigFileProcessed() {
    lobbyButtonExtraDataByPromoId = LobbyButtonSheet().ReadTable(&LobbyButtonExtraData::promoId, Twice::LastCounts);
}

void RuledActionConfigurationHandler::OnConfigFileProcessed() {
    // A list and not a table, because one event may have several rules. IsEnabled is only stored
    // here; this handler doesn't act on it.
    rules = RuleSheet().Read();
}
