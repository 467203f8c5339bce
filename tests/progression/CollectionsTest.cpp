#include <gtest/gtest.h>

#include "TestWorld.h"
#include "config/BuiltInConfiguration.h"
#include "config/ConfigurationHandlers.h"
#include "config/handlers/CustomizationDataHandler.h"
#include "progression/collections/GolfCollectionsManager.h"

// Every thing that the catalogue gives to a collection is in that one, and nowhere else.
TEST(Collections, AreMadeOfTheCatalogue) {
    TestWorld world;
    UseBuiltInConfiguration();
    auto& manager = SceneObject::Create("Collections").Add<GolfCollectionsManager>();
    size_t given = 0, kept = 0;
    for (const CustomizationItemConfig& item : ConfigurationHandlers::Current().CustomizationConfigs->GetItems()) {
        if (item.CollectionId < 1) continue;
        given++;
        const auto* collection = manager.GetCollections().Find(static_cast<uint32_t>(item.CollectionId));
        ASSERT_NE(collection, nullptr) << item.Tag;
        EXPECT_EQ(std::ranges::count(collection->ItemsList, static_cast<uint32_t>(item.ID)), 1) << item.Tag;
    }
    manager.SetupItemInCollectionsData(1, 1);  // it is there already
    for (const ZOCollections::CollectionsConfigData& collection : manager.GetCollections()) kept += collection.ItemsList.size();
    EXPECT_GT(given, 0u);
    EXPECT_EQ(kept, given);
}

TEST(Collections, AddUpToATier) {
    using ZOCollections::CollectionsStatus;
    constexpr ZOCollections::CollectionPerk bonus = GolfCollectionPerk::LeaderBoardMultiplier;
    CollectionsStatus status;
    EXPECT_EQ(status.GetCollectionTierIdByPerk(bonus), 0u);
    EXPECT_EQ(status.GetFirstTierIdToClaim(), 0u);
    status.UserStatus = {{1, {{bonus, 1.25}}}, {2, {{bonus, 0.5}}}, {3, {}}};
    EXPECT_FLOAT_EQ(static_cast<float>(status.GetCurrentValueByPerk(bonus)), 1.75f);
    EXPECT_EQ(status.GetCollectionTierIdByPerk(bonus), 1u);
    status.UnclaimedPrizes = {5, 3, 9};  // as a claim's answer may have them
    EXPECT_EQ(status.GetFirstTierIdToClaim(), 3u);
}
