#include <gmock/gmock.h>

#include "TestWorld.h"
#include "core/persistence/GenericSerializer.h"
#include "core/persistence/LocalPersistenceService.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;
using enum OfferState;
using Corvalen::Persistence::LocalPersistenceService;
using Corvalen::Persistence::PersistenceScope;
using Corvalen::Persistence::PersistenceService;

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
    ~OfferStates() override {
        engine.reset();
        Assets::UnloadAll();
    }

    /// Such an offer, at these moments one after the other.
    Offer& Play(
        const std::string& attributes, const std::vector<int64_t>& times, const std::string& inside = "",
        const std::function<void(Offer&)>& look = [](Offer&) {}) {
        const auto read = Assets::LoadText(
            "<assets><OfferConfig name='x" + std::to_string(++count) + "' " + attributes + ">" + inside + "</OfferConfig></assets>",
            "test");
        engine.reset();
        engine = std::make_unique<PromoManager>(
            PromoManager::Delegates{std::make_unique<ActionDelegate>(), std::make_unique<Properties>(), std::make_unique<Content>(), "me"});
        engine->LoadCampaign({read.front().As<OfferConfig>().Get()});
        Offer& offer = *engine->GetOffer(read.front()->name);
        for (int64_t time : times) {
            engine->SetCurrentTimestamp(time);
            look(offer);
        }
        return offer;
    }
    std::vector<OfferState> At(const std::string& attributes, const std::vector<int64_t>& times, const std::string& inside = "") {
        std::vector<OfferState> states;
        Play(attributes, times, inside, [&](Offer& offer) { states.push_back(offer.State()); });
        return states;
    }

    std::unique_ptr<PromoManager> engine;
    int count = 0;
    TestWorld world;
    TemporaryPlayerFolder folder;
};

using States = std::vector<OfferState>;

const std::string startsByEvent =
    "<startTriggerConfig type='TriggerOnEventConfig'><activationEventConfig EventsNames='go'/></startTriggerConfig>";
std::string After(const char* slot, int seconds, const char* more = "") {
    return "<" + std::string(slot) + "TriggerConfig type='TriggerOnDeltaTimeConfig' DeltaTime='" + std::to_string(seconds) + "' " + more +
           "/>";
}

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

TEST_F(OfferStates, GoOnWhateverTheirTriggersLeadTo) {
    const std::string passed = "TriggerConfig type='TriggerOnDateConfig' ActivationDates='500'/>";
    EXPECT_EQ(At("", {1000, 2000}, "<kill" + passed), (States{Killed, Killed})) << "killed as it begins: it stays so";
    EXPECT_EQ(At("", {1000, 1100, 5000}, "<start" + passed + After("badgeEnd", 100) + After("wakeUp", 100)),
              (States{Active, WaitWakeUpTrigger, Active}))
        << "what has passed counts as now";

    LogCapture log;
    EXPECT_FALSE(Play("", {1000, 1001}, "<badgeEnd" + passed).IsOfferActive());
    EXPECT_TRUE(log.Contains("without end")) << "it ends as it begins";
    constexpr int64_t years = 1'000'000'000;
    EXPECT_EQ(Play("startDate='0'", {years}, After("badgeEnd", 1) + After("wakeUp", 1)).State(), Active) << "nobody saw those rounds";
}

// A device may lose the key of what it keeps, or a part of its disk.
TEST_F(OfferStates, BeginAnewAfterTheirFilesWereDamaged) {
    Play("", {1000});
    engine.reset();
    LocalPersistenceService nextStart;
    nextStart.SetSelfAsImplementation();
    const std::string kept = folder.Path() + "/kr1/";
    for (const std::string& file : Files::List(kept)) Files::Write(kept + file, "damaged");
    {
        const LogCapture quiet;
        EXPECT_EQ(At("", {1000}), (States{Active}));
        engine.reset();
    }
    EXPECT_THAT(nextStart.GetDomainKeys("DefaultPack", PersistenceScope::User, "me"), testing::Contains("x2"));
    PersistenceService::SetImplementation(nullptr);
}

// Of a damaged record as much counts as possible: what was bought isn't sold again.
TEST_F(OfferStates, ComeBackAsTheyWere) {
    for (const auto& [state, expected] : {std::pair("Killed", Killed), {"WaitWakeUpTrigger", Active}, {"Nonsense", Active}}) {
        const std::string record = GenericSerializer::detail::ToXml(Json::Object({{"OfferState", state}}), "Offer");
        PersistenceService::Set("x" + std::to_string(count + 1), record, "DefaultPack", PersistenceScope::User, "me");
        LogCapture log;
        EXPECT_EQ(At("", {1000}), (States{expected})) << state;
        EXPECT_EQ(log.Contains("begins anew"), expected == Active) << state;
    }
}

TEST_F(OfferStates, StandAsideForAWhile) {
    std::vector<bool> isActive;
    Play("", {1000, 1100, 1149, 1150, 1249, 1250, 1299, 1300}, After("interrupt", 100) + After("resume", 50),
         [&](Offer& offer) { isActive.push_back(offer.IsOfferActive()); });
    EXPECT_EQ(isActive, (std::vector<bool>{true, false, false, true, true, false, false, true}));
}

TEST_F(OfferStates, NoticesComeWhileTheyAreTrue) {
    struct Case {
        const char* what;
        const char* type;
        int delta;
        int64_t now, expected;  // seconds from now; -1 for never
        std::string attributes, inside;
    };
    const std::string lasts = After("badgeEnd", 2000), rests = lasts + After("wakeUp", 1000);
    for (const auto& [what, type, delta, now, expected, attributes, inside] : std::vector<Case>{
             {"it begins at a date", "BeforeBegin", 600, 1000, 3400, "startDate='5000'", ""},
             {"it begins too soon for that", "BeforeBegin", 600, 4500, -1, "startDate='5000'", ""},
             {"it begins after its last call", "BeforeBegin", 600, 1000, -1, "startDate='5000' endDate='9000' endOfActivationDate='5100'",
              After("start", 200)},
             {"nobody knows when it begins", "BeforeBegin", 0, 1000, -1, "endDate='9000'", startsByEvent},
             {"it comes back", "BeforeBegin", 100, 3500, 400, "startDate='1000' endDate='9000'", rests},
             {"it is there", "AfterBegin", 3600, 2000, 2600, "startDate='1000'", ""},
             {"it was long there", "AfterBegin", 3600, 4600, -1, "startDate='1000'", ""},
             {"it will have ended by then", "AfterBegin", 3600, 1500, -1, "startDate='1000'", lasts},
             {"it ends", "BeforeEnd", 600, 1500, 900, "startDate='1000'", lasts},
             {"it has ended", "BeforeEnd", 600, 3100, -1, "startDate='1000'", rests},
             {"it has no end", "BeforeEnd", 600, 1500, -1, "", ""},
             {"it waits", "AfterStartDate", 600, 1200, 400, "startDate='1000' endDate='9000'", startsByEvent},
             {"it has been there", "AfterStartDate", 5000, 3100, -1, "startDate='1000' endDate='9000'", rests},
             {"its last day", "BeforeEndDate", 600, 9000, 400, "startDate='1000' endDate='10000'", ""},
             {"its last day, if it still begins", "BeforeEndDate", 600, 9000, 400,
              "startDate='1000' endDate='10000' endOfActivationDate='9500'", startsByEvent},
             {"its last day, when it can't begin any more", "BeforeEndDate", 600, 9000, -1,
              "startDate='1000' endDate='10000' endOfActivationDate='9300'", startsByEvent},
             {"it isn't for this player", "BeforeEndDate", 600, 9000, -1, "startDate='1000' endDate='10000' isEnabled='false'", ""},
             {"it is over", "BeforeEndDate", 600, 10'000, -1, "startDate='1000' endDate='10000'", ""}}) {
        const auto time = Play(attributes, {now - 1, now}, inside).TimeOf({.Type = *Parse<NotificationType>(type), .DeltaTime = delta});
        EXPECT_EQ(time ? time->from - now : -1, expected) << type << ": " << what;
    }

    Play("", {PromoTime::Now()},
         After("badgeEnd", 3600) +
             "<notificationConfigs><notice Identifier='ends' NotificationType='BeforeEnd' DeltaTime='600'/></notificationConfigs>");
    for (int i = 0; i < 100; i++) {
        const int seconds = engine->GetAllNotifications().at(0).TimeOffset;
        EXPECT_GE(seconds, 3000);
        EXPECT_LE(seconds, 3600) << "spread, but not beyond the end";
    }
}
