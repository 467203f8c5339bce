// What analytics hears of an ad, from the load to its end.
#include "ads/Placement.h"
#include "config/player/PlayerData.h"
#include "core/events/EventDispatcher.h"
#include "engine/device/Device.h"
#include "ui/UiWorld.h"

using Adcenter::PlacementConfig;
using Adcenter::PlacementType;

namespace {

class EventReportTest : public testing::Test {
protected:
    EventReportTest() {
        Device::PretendNetwork(Reachability::LocalNetwork);
        Dispatcher::GlobalInstance().AddSubscriber(
            "analytics_event",
            [this](const std::string&, const std::vector<std::any>& event) { events.push_back(std::any_cast<Json>(event.front())); }, this);
    }
    ~EventReportTest() override {
        Dispatcher::GlobalInstance().RemoveSubscriber("analytics_event", this);
        Services::Reset();
        Device::Reset();
    }
    using Dispatcher = Corvalen::Core::EventDispatcher<>;

    /// The steps since the last time; "|" where another request begins.
    std::string Steps() {
        std::string steps;
        for (const Json& event : std::exchange(events, {})) {
            const std::string& id = event["payload"]["request_id"].AsText();
            if (!lastId.empty() && id != lastId) steps += "| ";
            lastId = id;
            steps += event["payload"]["step"].AsText() + " ";
        }
        return steps;
    }

    UiWorld world;
    PlayerData& player = SceneObject::Create("Player").Add<PlayerData>();
    MobileAdsStandIn& network = Services::Script<MobileAdsStandIn>();
    std::vector<Json> events;
    std::string lastId;
};

TEST_F(EventReportTest, FollowsEachRequestToItsEnd) {
    Placement video(std::make_shared<PlacementConfig>(PlacementConfig{"main", PlacementType::RewardedVideo, "unit-7"}));
    video.Report.RewardedVideosButtonPress("progressiveReward");
    video.Preload({});
    world.RunFor(0.5);
    video.Show("progressiveReward", "token");
    world.RunFor(1.5);
    EXPECT_TRUE(video.IsRewarded());
    EXPECT_EQ(network.shown.front().customData, "token");
    EXPECT_EQ(events[3]["payload"].Write({.ascii = true}), Json::Object({{"request_id", events[0]["payload"]["request_id"]},
                                                                         {"mediator", "AdMob"},
                                                                         {"step", "show"},
                                                                         {"network", "Google"},
                                                                         {"ad_unit_id", "unit-7"},
                                                                         {"tech_version", "3.0.5"}})
                                                               .Write({.ascii = true}));
    EXPECT_EQ(events[3]["event_name"].AsText(), "video_ad_funnel");
    EXPECT_EQ(Steps(), "press_button start_load end_load_success show reward_trigger dismiss ");

    network.loads = false;
    video.Preload({});
    world.RunFor(0.5);
    network.loads = true;
    network.shows = false;
    video.Preload({});
    world.RunFor(0.5);
    video.Show("progressiveReward", "token");
    world.RunFor(0.5);
    EXPECT_EQ(Steps(), "| start_load end_load_failure | start_load end_load_success unavailable ");
}

TEST_F(EventReportTest, AnInterstitialTellsItsPlaceAndClicks) {
    network.clicks = true;
    network.adapter = "com.example.Other";
    Placement ad(std::make_shared<PlacementConfig>(PlacementConfig{"between", PlacementType::Interstitial, "unit-9"}));
    ad.Preload({});
    world.RunFor(0.5);
    ad.Show("interstitial", "");
    world.RunFor(1.5);
    const Json& show = events[2]["payload"];
    EXPECT_EQ(events[2]["event_name"].AsText(), "interstitial_banner_funnel");
    EXPECT_EQ(show["placement_name"].AsText(), "interstitial");
    EXPECT_EQ(show["type"].AsText(), "interstitial");
    EXPECT_FALSE(show.Has("network")) << "nobody knows it";
    EXPECT_EQ(Steps(), "start_load end_load_success show click dismiss ");
}

}  // namespace
