#include <gmock/gmock.h>

#include "TestWorld.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;
using enum OfferState;

namespace {

bool isAllowed = true;

class Properties final : public DataAccessDelegate {
    PropertyValue Execute(int, const std::vector<Json>&) override { return isAllowed; }
};
class Content final : public DeliveryDelegate {
    void RequestVisualAssets(OfferConfig&) override {}
    void UnloadAll() override {}
};

class OfferStates : public testing::Test {
protected:
    ~OfferStates() override { Assets::UnloadAll(); }

    /// The states of such an offer at these moments.
    std::vector<OfferState> At(const std::string& attributes, const std::vector<int64_t>& times, const std::string& inside = "") {
        const auto read = Assets::LoadText(
            "<assets><OfferConfig name='x" + std::to_string(++count) + "' " + attributes + ">" + inside + "</OfferConfig></assets>",
            "test");
        PromoManager engine({std::make_unique<ActionDelegate>(), std::make_unique<Properties>(), std::make_unique<Content>(), "me"});
        engine.LoadCampaign({read.front().As<OfferConfig>().Get()});
        std::vector<OfferState> states;
        for (int64_t time : times) {
            engine.SetCurrentTimestamp(time);
            states.push_back(engine.FindOffer(read.front()->name)->State());
        }
        return states;
    }

    int count = 0;
    TestWorld world;
    TemporaryPlayerFolder folder;
};

using States = std::vector<OfferState>;

}  // namespace

TEST_F(OfferStates, FollowTheirDates) {
    EXPECT_EQ(At("startDate='1000'", {999, 1000}), (States{NotStarted, Active}));
    EXPECT_EQ(At("endDate='3000'", {2999, 3000, 5000}), (States{Active, Killed, Killed}));

    const std::string late = "<startTriggerConfig type='TriggerOnDeltaTimeConfig' DeltaTime='500'/>";
    const std::string end = "<badgeEndTriggerConfig type='TriggerOnDeltaTimeConfig' DeltaTime='100'/>";
    EXPECT_EQ(At("endOfActivationDate='2000'", {1600, 2000}, late), (States{WaitStartTrigger, Killed})) << "too late to begin";
    EXPECT_EQ(At("endOfActivationDate='2000'", {1950, 2000, 2050}, end), (States{Active, Active, Killed})) << "what has begun goes on";
    EXPECT_EQ(At("", {1000, 1599, 1600}, late + end), (States{WaitStartTrigger, Active, WaitStartTrigger})) << "counted from 1500";
}

TEST_F(OfferStates, StandStillWhileTheyAreNotMeantForThePlayer) {
    const std::string forSome = R"(<DataAccessDictionary><access PropertyName="IsEnabled" jsonSerializedData='
        {"MethodId": 1, "Entries": [{"UserPropertyInfo": {"BoolUserPropertyInfo": {"Expected": true}}, "Value": true}], "Value": false}'/>
        </DataAccessDictionary>)";
    isAllowed = false;
    EXPECT_EQ(At("", {1000, 2000}, forSome), (States{WaitStartTrigger, WaitStartTrigger}));
    isAllowed = true;
    EXPECT_EQ(At("", {1000}, forSome), (States{Active}));
}
