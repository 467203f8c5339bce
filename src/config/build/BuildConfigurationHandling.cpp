#include "config/build/BuildConfigurationHandling.h"

#include "config/build/ServerData.h"

namespace {

using enum BuildConfigurationPredefinedSet;
using Choice = BuildConfigurationData::Choice;

const std::string contentServer = "https://content.example.com";
const std::string storageService = "https://storage.example.com";

constexpr BuildConfigurationPredefinedSet thisPlatformPredefinedSet = LIVE;

BuildConfigurationHandling::Value Make(const char* id, std::vector<Choice> choices) {
    return std::make_unique<BuildConfigurationData>(id, std::move(choices), thisPlatformPredefinedSet);
}

std::vector<Choice> ServerChoices(const std::vector<ServerData>& servers) {
    std::vector<Choice> choices;
    for (const ServerData& server : servers)
        choices.push_back({Name(server.Category), {server.Url, {server.DefaultForSet1, server.DefaultForSet2, server.DefaultForSet3}}});
    if (choices.empty()) choices.push_back({Name(ServerCategory::Live), {"", {LIVE}}});
    return choices;
}

}  // namespace

void BuildConfigurationHandling::SetupConfigs(const std::vector<struct ServerData>& servers) {
    ServerData = Make("bcd_server_data", ServerChoices(servers));
    ConfigurationData = Make("bcd_configuration_data", {{"LIVE", {contentServer, {LIVE, TEST_BUNDLES}}}, {"LIVE https", {contentServer}}});
    AssetBundlePathData =
        Make("bcd_asset_bundle_path_data", {{"LIVE", {contentServer, {LIVE, TEST_CONFIG}}},
                                            {"LIVE https", {contentServer}},
                                            {"LIVE no cdn", {storageService + "/golf-live-configuration/v1", {TEST_BUNDLES}}}});
    AssetBundlePostfixData = Make("bcd_asset_bundle_postfix_data",
                                  {{"GFX-1", {"gfx-3", {EDITOR, DEVELOPMENT, TEST_BUNDLES, LIVE}}}, {"GFX-TEST", {"gfx-test"}}});
    LatestFileNameData = Make("bcd_local_file_name_data", {{"LATEST", {"latest.txt", {EDITOR, DEVELOPMENT, TEST_BUNDLES, LIVE}}},
                                                           {"LATEST_LOCAL", {"latest_local.txt"}},
                                                           {"LATEST_LIVE_TEST", {"latest_live_test.txt", {TEST_CONFIG}}}});
    BTLData = Make("bcd_btl_data", {{"STANDARD", {"STANDARD", {EDITOR, DEVELOPMENT, TEST_BUNDLES, LIVE}}}});
    TimestampData = Make("bcd_timestamp_data", {{"DEVICE", {"DEVICE", {EDITOR, DEVELOPMENT, TEST_BUNDLES, LIVE}}}});
}

void BuildConfigurationHandling::RestorePredefinedDataSet(BuildConfigurationPredefinedSet predefinedSet) {
    for (const Value* value :
         {&ServerData, &ConfigurationData, &AssetBundlePathData, &AssetBundlePostfixData, &LatestFileNameData, &BTLData})
        (*value)->OverrideWithPredefinedSet(predefinedSet);
    TimestampData->SavePrefs();
}

void BuildConfigurationHandling::SaveAllPrefs() {
    for (const Value* value :
         {&ServerData, &ConfigurationData, &AssetBundlePathData, &AssetBundlePostfixData, &LatestFileNameData, &BTLData, &TimestampData})
        (*value)->SavePrefs();
}
