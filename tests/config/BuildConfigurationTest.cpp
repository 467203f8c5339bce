#include <gtest/gtest.h>

#include "config/build/BuildConfigurationHandling.h"
#include "config/build/ServerData.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"

using Build = BuildConfigurationHandling;

class BuildConfiguration : public testing::Test {
protected:
    TemporaryPlayerFolder folder;
};

TEST_F(BuildConfiguration, PresetsFitTheKindOfBuild) {
    ServerData test, live;
    test.Category = ServerCategory::Test, test.DefaultForSet2 = BuildConfigurationPredefinedSet::TEST_CONFIG;
    live.Url = "play.example.com", live.DefaultForSet1 = BuildConfigurationPredefinedSet::LIVE;
    Build::SetupConfigs({test, live});
    EXPECT_EQ(Build::ServerData->GetCurrentKey(), "Live");
    EXPECT_EQ(Build::AssetBundlePostfixData->GetCurrentValue(), "gfx-3");
    EXPECT_EQ(Build::LatestFileNameData->GetCurrentValue(), "latest.txt");

    Build::RestorePredefinedDataSet(BuildConfigurationPredefinedSet::TEST_CONFIG);
    EXPECT_EQ(Build::ServerData->GetCurrentKey(), "Test");
    EXPECT_EQ(Build::LatestFileNameData->GetCurrentKey(), "LATEST_LIVE_TEST");
    EXPECT_EQ(Build::AssetBundlePostfixData->GetCurrentKey(), "GFX-1") << "without a preset it keeps its choice";
}

TEST_F(BuildConfiguration, ChoicesOutliveTheGame) {
    Build::SetupConfigs({});
    Build::ConfigurationData->SetCustomData("http://here");
    EXPECT_FALSE(Build::LatestFileNameData->SetKey("NOTHING"));
    EXPECT_TRUE(Build::LatestFileNameData->SetKey("LATEST_LOCAL"));
    Settings::Player().SetText("bcd_btl_data_key", "a choice of an older game");

    Build::SetupConfigs({});
    EXPECT_EQ(Build::ConfigurationData->LogValueState(), "Custom data: 'http://here'");
    EXPECT_EQ(Build::ConfigurationData->GetCurrentKey(), std::nullopt);
    EXPECT_EQ(Build::LatestFileNameData->LogValueState(), "LATEST_LOCAL: 'latest_local.txt'");
    EXPECT_EQ(Build::BTLData->GetCurrentValue(), "STANDARD");
    EXPECT_TRUE(Build::ConfigurationData->SetKey("LIVE"));
    EXPECT_FALSE(Build::ConfigurationData->IsUsingCustomData());
}
