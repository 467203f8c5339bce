// What stands beside the customize page.
#include "config/handlers/GameplayFeaturesHandlers.h"
#include "config/handlers/ShopConfigurationHandler.h"
#include "customization/Wardrobe.h"
#include "customization/looks/ResourcesUnloaderManager.h"
#include "customization/screens/CharacterCustomizationUIManager.h"
#include "customization/screens/UIBallPowerItem.h"
#include "engine/device/Device.h"
#include "gameplay/ball/BallPowerManager.h"
#include "ui/scrolling/UISectionScroller.h"

namespace {

TEST(ResourcesUnloader, WaitsForTheNextPage) {
    Wardrobe world;
    int count = 0;
    auto& unloader = SceneObject::Create("Unloader").Add<ResourcesUnloaderManager>();
    Device::LowMemory().Do(&unloader, [&] { count++; });
    world.RunFrame();
    for (float delay : {1.0f, 2.0f, 0.0f}) unloader.RequestUnloadUnusedAssets(delay);
    world.RunFrame();
    unloader.OnPageChanged();
    world.RunFor(2.8);
    EXPECT_EQ(count, 0) << "delays add up";
    world.RunFor(0.4);
    EXPECT_EQ(count, 1) << "one does for all";
    unloader.OnPageChanged();
    world.RunFor(1);
    EXPECT_EQ(count, 1) << "nobody asked";
    unloader.RequestUnloadUnusedAssetsNow();
    EXPECT_EQ(count, 2);
}

TEST(CustomizationUIManager, RemembersWhatWasLookedAt) {
    using Manager = CharacterCustomizationUIManager;
    Wardrobe world;
    auto& manager = SceneObject::Create("Manager").Add<Manager>();
    EXPECT_EQ(Manager::LastSelectedUICategory(), EquipmentUICategories::style);
    EXPECT_EQ(Manager::GetLastSelectedUIGroup(EquipmentUICategories::addon), EquipmentUIGroups::skins);
    Manager::SetLastSelectedUICategory(EquipmentUICategories::addon);
    Manager::SetLastSelectedUIGroup(EquipmentUICategories::addon, EquipmentUIGroups::ballTrail);
    EXPECT_EQ(Manager::LastSelectedUICategory(), EquipmentUICategories::addon);
    EXPECT_EQ(Manager::GetLastSelectedUIGroup(EquipmentUICategories::addon), EquipmentUIGroups::ballTrail);
    EXPECT_EQ(Manager::GetLastSelectedUIGroup(EquipmentUICategories::style), EquipmentUIGroups::skins);

    EXPECT_EQ(manager.HowManyNewEquipsByUICategories(EquipmentUICategories::style), 0);
    manager.AllEquipsInUIGroups[EquipmentUIGroups::skins] = {0, 6, 11};
    world.Own(6);
    EXPECT_EQ(manager.HowManyNewEquipsByUICategories(EquipmentUICategories::style), 1);
}

// Every power in rows of three; a tap puts on what the player has.
TEST(BallPowerSection, ShowsThemAll) {
    Wardrobe world;
    auto& powers = SceneObject::Create("Powers").Add<BallPowerManager>();
    powers.initialize();
    SceneObject& shown = world.Show(R"(
        <place name="section" type="UICustomizationBallPowerSection" size="600 100">
          <text name="tfSectionName"/> <place name="childContainer"/>
          <touchArea name="myTemplate" active="false" size="100 120">
            <Button tap="OnItemRelease"/> <UIBallPowerItem/>
            <text name="TfQuantity"/> <place name="EquippedIcon"/> <place name="DisableObj"/>
          </touchArea>
        </place>)");
    auto& section = *shown.GetInChildren<UICustomizationBallPowerSection>();
    const EquipmentsSectionConfig config{.SectionName = "stat_power", .SectionDescription = "none"};
    section.OnCreate(&config, SceneObject::Create("scroller").Add<UISectionScroller>());
    for (int phase = 0; !section.OnInstantiate(phase);) phase++;
    const auto items = section.Object().GetAllInChildren<UIBallPowerItem>(true);
    const size_t count = ConfigurationHandlers::Current().BallPowersConfigs->AllBallPowerList().size();
    ASSERT_EQ(items.size(), count + 1) << "and the template";
    EXPECT_EQ(section.Object().GetAllInChildren<UIBallPowerItem>().size(), 0u) << "out of sight";
    for (int phase = 0; !section.OnShow(phase, true);) phase++;
    EXPECT_EQ(section.Object().GetAllInChildren<UIBallPowerItem>().size(), count);
    EXPECT_EQ(section.tfSectionName->GetText(), "Power");
}

}  // namespace
