// What designers have written about offers in campaigns, sheets and rules fits together.
#include <gtest/gtest.h>

#include <filesystem>

#include "config/handlers/ProductsDataHandler.h"
#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "customization/Wardrobe.h"
#include "engine/data/Log.h"
#include "promotions/GolfPromoDelegates.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/offers/OfferConfig.h"

using namespace Corvalen::PromoSystem;

TEST(Campaigns, NameOnlyWhatIsThere) {
    Wardrobe world;
    LogCapture log;
    const std::filesystem::path packs = std::filesystem::canonical(ASSETS "/screens").parent_path() / "packs/promotions";
    const auto read = [&](const std::string& pack, const char* file) {
        return Assets::LoadText(Files::Read((packs / pack / file).string()).value_or(""), pack);
    };
    const auto lists = read("campaigns_info", "campaigns.xml");
    std::map<std::string, OfferConfig*> offers;
    for (const PromoPackageInfo& campaign : lists.at(0).As<PackageFile>()->Packages)
        for (const Ref<Asset>& asset : read(campaign.CampaignId, "offers.xml"))
            if (OfferConfig* offer = asset.As<OfferConfig>().Get()) {
                EXPECT_EQ(offer->campaignId, campaign.CampaignId);
                offers[offer->name] = offer;
            }
    EXPECT_GE(offers.size(), 6u);
    const auto isOffer = [&](std::string_view name) { return offers.contains(std::string(name)); };

    std::set<std::string> published;
    for (const auto& [name, offer] : offers) published.merge(offer->Events().published);
    for (const auto& [name, offer] : offers) {
        SCOPED_TRACE(name);
        for (const std::string& event : offer->Events().awaited)
            EXPECT_TRUE(published.contains(event) || GolfPromoEvents::IsKnown(event, isOffer)) << event;
        for (const PromotionDisplayConfig& display : offer->displayConfigs)
            EXPECT_TRUE(std::filesystem::exists(packs / GolfDeliveryDelegate::PackOf(display.AssetPath) / display.AssetPath))
                << display.AssetPath;
        for (const ActionConfig& action : offer->actionConfigs)
            EXPECT_TRUE(action.MethodName != "Purchase" ||
                        ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(action.Parameter))
                << action.Parameter;
    }
    for (const auto& rule : ConfigurationHandlers::Current().ruledActionConfigurationHandler->rules) {
        const Json actions = Json::Parse(rule.RuleAction).value_or(Json());
        for (const Json& action : actions.Items()) {
            const Json* start = action.Find("TriggerPromoActivationAction");
            EXPECT_TRUE(!start || isOffer((*start)["value"].AsText())) << rule.RuleAction;
        }
    }
    EXPECT_EQ(log.Count(LogLevel::Warning), 0) << log.Lines().back().text;
    Assets::UnloadAll();
}
