#include <gmock/gmock.h>

#include "TestWorld.h"
#include "config/Sheets.h"
#include "net/heartbeat/PingPangHandler.h"

namespace {

struct Listener final : Tracked {
    std::vector<int> warnings;
    int timeouts = 0;
    void Warn(int unanswered) { warnings.push_back(unanswered); }
    void TimeOut() { timeouts++; }
};

}  // namespace

TEST(Heartbeat, WarnsBeforeItGivesTheLinkUp) {
    TestWorld world;
    PingPangHandler& heart = SceneObject::Create("Heart").Add<PingPangHandler>();
    Listener listener;
    heart.OnPingPangWarning.Add(&listener, &Listener::Warn);
    heart.PingTimeout.Add(&listener, &Listener::TimeOut);
    heart.StartPingPangLoop();
    EXPECT_EQ(heart.GetPingResponseNotArrived(), 1) << "the first one goes out at once";
    world.RunFor(10.5);
    EXPECT_THAT(listener.warnings, testing::ElementsAre(4, 5, 6, 7, 8, 9, 10, 11));
    EXPECT_EQ(listener.timeouts, 1);
    EXPECT_EQ(heart.GetPingResponseNotArrived(), 0);
}

TEST(Heartbeat, MeasuresTheRoundTrip) {
    UseSheets("{}");
    TestWorld world;
    PingPangHandler& heart = SceneObject::Create("Heart").Add<PingPangHandler>();
    for (double seconds : {0.2, 0.05}) {
        heart.StartPingPangLoop();
        world.clocks.Advance(seconds);
        heart.TcpPingPangRECEIVED();
    }
    EXPECT_NEAR(heart.GetRawRTT(), 50, 0.1);
    EXPECT_NEAR(heart.GetRTTLERP(), 75, 0.1) << "half of the way from 100";

    heart.UpdateMAXRTT(275);
    EXPECT_NEAR(heart.ComputeSyncWaitTime(), 0.1, 0.001);
    heart.UpdateMAXRTT(10'000);
    EXPECT_EQ(heart.ComputeSyncWaitTime(), 2) << "nobody waits longer";
}
