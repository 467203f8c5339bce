// Missions in a player's hands: they count in a match, are claimed and replaced, and fill the big chest; also when the link breaks in
// the middle. After each way both sides know the same.
#include <atomic>

#include "config/ConfigurationHandlers.h"
#include "content/downloads/SpriteManagers.h"
#include "core/gameevents/AchievementEvent.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/device/GamesService.h"
#include "journeys/AtHome.h"
#include "journeys/Golfer.h"
#include "journeys/Phones.h"
#include "journeys/TextFaults.h"
#include "net/GameStatus.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/missions/GolfMissionsManager.h"
#include "progression/missions/UIMissionItem.h"
#include "protocol/Message.h"
#include "protocol/Missions.h"

using golf::req;

namespace {

class MissionsJourney : public AtHome {
protected:
    struct Dealt {
        const char* id;
        std::uint32_t progress = 0, goal = 1;
        golf::prize prize = {.type = golf::prize::coins, .amount = 50};
        std::uint32_t points = 5;
    };

    /// The player comes back with these missions.
    void Begin(const std::vector<Dealt>& dealt, std::uint32_t chestPoints = 0) {
        golf::get_missions_response held;
        held.missions.push_back({.slot_id = "big_chest", .id = "big_chest", .current_progression = chestPoints, .goal = 40});
        held.missions.back().prizes.push_back({.type = golf::prize::product, .amount = 1, .product_id = 3102});
        for (const Dealt& one : dealt)
            held.missions.push_back({.slot_id = "slot_" + std::to_string(held.missions.size()),
                                     .id = one.id,
                                     .current_progression = one.progress,
                                     .goal = one.goal,
                                     .prizes = {one.prize},
                                     .big_chest_points = one.points});
        const std::string id = PlayerData::Instance()->Id();
        journey.EndGame();
        journey.Server().Run([&] {
            Client& client = *journey.Server().Find(id);
            client.player.state.user_level = 2;
            client.player.Remember("missions", held);
            client.player.records.erase("missions_replaced");
            journey.Server().Save(client);
        });
        StartGame();
        ASSERT_TRUE(journey.Play([] { return Missions().GetStatus() != nullptr; }, 10));
        journey.Pass(4);  // notices of what counted at once
    }

    static GolfMissionsManager& Missions() { return *GolfMissionsManager::Instance(); }
    static bool Playing() { return GameStatus::Instance()->IsPlayingMatches(); }
    static std::uint32_t Points() { return Missions().GetStatus()->bigPrizeStatus->progress; }
    static std::uint64_t Coins() { return PlayerData::Instance()->CurrenciesData->SoftCurrency; }
    static std::uint64_t Gems() { return PlayerData::Instance()->CurrenciesData->HardCurrency; }

    void OpenPopup() {
        journey.Tap("btMissions");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMissionPopup"); }, 3));
        journey.Pass(1);
    }
    void Photograph(const char* name) {
        journey.Pass(0.5);
        journey.TakePicture(name);
    }
    void OpenTheBox() {
        journey.OpenBoxes();
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMissionPopup"); }, 5)) << "back where the player was";
        journey.Pass(4);
    }
    void ExpectTheSameMissions() {
        golf::get_missions_response known;
        ChangePlayer([&](const Player& player) { known = player.Recall<golf::get_missions_response>("missions"); });
        const ZOMissions::MissionsStatusServerData& status = *Missions().GetStatus();
        EXPECT_EQ(status.missions.size() + 1, known.missions.size());
        for (const golf::mission& one : known.missions) {
            if (one.slot_id == "big_chest") {
                EXPECT_EQ(status.bigPrizeStatus->progress, one.current_progression);
                continue;
            }
            const ZOMissions::Mission* mission = Missions().GetMissionByMissionId(one.id);
            ASSERT_TRUE(mission) << one.id;
            EXPECT_EQ(mission->progress, one.current_progression) << one.id;
        }
        journey.ExpectWhatTheServerKnows();
    }
};

/// A new player hasn't any, and the button says when they come.
TEST_F(MissionsJourney, ComeWithTheirLevel) {
    const auto hasPicture = [](const std::string& icon) { return MissionsDownloadManager::Get()->GetMissionBundleData(icon) != nullptr; };
    journey.Pass(3);
    EXPECT_FALSE(hasPicture("mission_log_in")) << "nobody needs it yet";
    journey.Tap("btMissions");
    EXPECT_EQ(journey.Read("tfUnlock"), "Missions from level 2");
    Photograph("home_missions_locked");
    EXPECT_FALSE(IsUp("UIMissionPopup"));

    ChangePlayer([](Player& player) { player.state.user_level = 2; });
    PlayerData::Instance()->ActivityDetails->SetLevel(2);
    ASSERT_TRUE(journey.Play([] { return Missions().CompletedMissions() == 1; }, 10)) << "the login counts, whenever it was";
    EXPECT_EQ(Missions().GetMissionByMissionId("equip_item")->progress, 0u);
    Photograph("home_missions");
    ExpectTheSameMissions();
    ASSERT_TRUE(journey.Until([&] { return hasPicture("mission_log_in"); }));
    for (const GolfMissionConfigData& mission : ConfigurationHandlers::Current().MissionsConfigs->missions)
        EXPECT_TRUE(hasPicture(mission.icon)) << mission.ID << " has no picture";
}

/// The server draws three of them; the others come one day.
TEST_F(MissionsJourney, CanAllBeRead) {
    Begin({{"log_in"}});
    OpenPopup();
    UIMissionItem* row = journey.Find("UIMissionPopup")->GetInChildren<UIMissionItem>();
    ASSERT_TRUE(row);
    for (const Phone& phone : phones) {
        phone.Use();
        for (const GolfMissionConfigData& mission : ConfigurationHandlers::Current().MissionsConfigs->missions) {
            SCOPED_TRACE(mission.ID + phone.Name());
            const Sheets::Row* dealt = journey.Server().sheets.Find("dailyMissions", "missionId", mission.ID);
            ASSERT_TRUE(dealt);
            const golf::mission told{.slot_id = "slot_1",
                                     .id = mission.ID,
                                     .goal = static_cast<std::uint32_t>(dealt->Number("goal")),
                                     .prizes = {{.type = golf::prize::coins, .amount = 1000}}};
            row->Setup(std::make_shared<ZOMissions::Mission>(mission, told, [](ZOMissions::Mission&, std::uint32_t) {}));
            journey.Pass(0.05);
            ExpectTextsFit(row->Object());
        }
    }
    Screen::SetSize(720, 1280);
}

TEST_F(MissionsJourney, AreClaimedAndReplaced) {
    Begin({{"log_in", 1}, {"play_matches", 1, 3}, {"equip_item"}});
    OpenPopup();
    Photograph("missions");
    journey.Tap("btnClaimAvailable");
    ASSERT_TRUE(journey.Play([] { return Coins() == 1050; }, 5));
    Photograph("missions_claim");
    journey.Pass(3);
    EXPECT_EQ(Points(), 5u);
    Photograph("missions_next");

    // Once for nothing, then for gems; and a new one before its time.
    journey.Tap("btnSkip");
    journey.Pass(0.5);
    journey.Tap("btYes");
    ASSERT_TRUE(journey.Play([] { return !Missions().GetMissionByMissionId("play_matches"); }, 5));
    EXPECT_EQ(Gems(), 100u);
    journey.Pass(2);
    journey.Tap("btnSkip");
    Photograph("missions_replace");
    journey.Tap(*UIManager::Instance->FindShown("UIBuyReplaceMissionPopup")->Object().FindDeep("priced"));
    ASSERT_TRUE(journey.Play([] { return Gems() == 85 && Missions().AreInputsEnabled(); }, 5));
    journey.Pass(2);
    journey.Tap("priced");
    ASSERT_TRUE(journey.Play([] { return Missions().GetStatus()->missions.size() == 3; }, 5));
    journey.Pass(2);
    EXPECT_EQ(Gems(), 60u);
    Photograph("missions_new");
    ExpectTheSameMissions();

    journey.Tap("btClose");
    Photograph("home_missions_begun");
    EXPECT_FALSE(IsUp("UIMissionPopup"));

    // The next day comes while the game stays open.
    ChangePlayer([](Player& player) { player.records.erase("missions_replaced"); });
    journey.Pass(11);
    OpenPopup();
    journey.Tap("btnSkip");
    journey.Pass(0.5);
    journey.Tap("btYes");
    journey.Pass(2);
    EXPECT_EQ(Gems(), 60u) << "for nothing again";
    EXPECT_FALSE(Missions().GetStatus()->CanReplace);
    ExpectTheSameMissions();
}

TEST_F(MissionsJourney, FillTheBigChest) {
    Begin({{"level_up", 1, 1, {.type = golf::prize::product, .amount = 1, .product_id = 3101}, 15}, {"log_in", 1}, {"equip_item"}}, 25);
    OpenPopup();
    journey.Tap("btnClaimAvailable");  // a box
    OpenTheBox();
    Photograph("missions_chest_full");
    journey.Tap("btClose");
    Photograph("home_missions_full");
    OpenPopup();
    EXPECT_EQ(Points(), 40u);
    journey.Tap("btnClaimBlocked");
    Photograph("missions_chest_first");
    ASSERT_TRUE(IsUp("UIClaimRewardPopup"));
    journey.Tap("btOk");
    journey.Pass(0.5);
    journey.Tap("claimRoot");
    OpenTheBox();
    EXPECT_EQ(Points(), 0u);
    EXPECT_EQ(Missions().GetStatus()->missions.size(), 2u);
    Photograph("missions_chest_next");
    ExpectTheSameMissions();
}

TEST_F(MissionsJourney, CountInAMatch) {
    Begin({{"play_matches", 1, 3}, {"first_in_hole", 0, 99}, {"spend_coins", 0, 100}});
    journey.Tap("btClassic");
    ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
    journey.Pass(1);
    journey.Tap("TierLogo");
    bool hasFlown = false, hasNotice = false;
    journey.EachFrame = [&] {
        if (std::exchange(hasFlown, hasFlown || IsUp("UIFlyerMissionFeedback")) != hasFlown) journey.TakePicture("missions_flyer");
        hasNotice = hasNotice || (journey.Sees("MissionProgress") && Playing());
    };
    Golfer golfer(journey);
    ASSERT_TRUE(golfer.PlayUntil([] { return IsUp("UIRewardPage"); }));
    journey.EachFrame = {};
    EXPECT_FALSE(hasNotice) << "nobody is disturbed while he plays";
    EXPECT_EQ(hasFlown, Missions().GetMissionByMissionId("first_in_hole")->progress > 0);
    EXPECT_EQ(Missions().GetMissionByMissionId("play_matches")->progress, 2u);
    EXPECT_GT(Missions().GetMissionByMissionId("spend_coins")->progress, 0u);
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("MissionProgress"); }, 30));
    Photograph("missions_notice");
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("BtBack"); }, 60));
    journey.Pass(1);
    journey.Tap("BtBack");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }, 10));
    ExpectTheSameMissions();
}

/// Five boxes, two of them before the game was started anew, and the link breaks at the last one.
TEST_F(MissionsJourney, AnAchievementIsReachedOverTwoSessionsAndAskedForOnce) {
    constexpr int treasureHunter = 6, firstLevel = 60;
    const auto openBoxes = [](int count) {
        for (int i = 0; i < count; i++) AchievementEvent.Raise("open_chest", {{"chestOpen", 1}, {"chestCategory", 1}});
    };
    const auto completed = [] { return AchievementsManager::Instance()->GetAchievement(treasureHunter)->LocalCompleted(); };
    std::atomic<int> asked = 0;
    journey.Server().Script(req::new_achievements, [&](Client& client, const req& request) {
        if (request.achievement_id == firstLevel) asked++;
        journey.Server().AnswerAsUsual(client, request);
    });
    openBoxes(3);
    journey.EndGame();
    StartGame();
    EXPECT_EQ(completed(), -1);
    GamesServiceStandIn& platform = Services::Script<GamesServiceStandIn>();
    platform.connected = true;
    journey.CutBehind(req::new_achievements);
    openBoxes(2);
    openBoxes(4);
    journey.ComeBack();
    EXPECT_EQ(completed(), 0);
    openBoxes(1);
    journey.Pass(1);
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(platform.achievements["golf_treasure_1"], 100);
    EXPECT_EQ(platform.achievements["golf_treasure_2"], 20);

    // Its reward waits in the player's profile.
    const std::uint64_t coins = Coins();
    journey.Tap("UIUserElement");
    journey.Pass(1);
    Photograph("profile_achievement");
    EXPECT_TRUE(journey.Find("latestAchievements")->FindDeep("first")->IsActive());
    EXPECT_FALSE(journey.Find("latestAchievements")->FindDeep("second")->IsActive());
    journey.Tap("btAchievements");
    Photograph("achievements");
    SceneObject* collect = journey.Find("btCollect");
    ASSERT_TRUE(collect);
    journey.Tap(*collect);
    journey.Tap(*collect);
    ASSERT_TRUE(journey.Play([&] { return Coins() == coins + 100; }, 5));
    Photograph("achievements_collected");
    EXPECT_FALSE(journey.Sees("btCollect"));
    journey.ExpectWhatTheServerKnows();
}

/// The mission that fills the chest still counts up, and a quick finger is at the chest already.
TEST_F(MissionsJourney, TheChestCanBeOpenedAsSoonAsItIsFull) {
    Begin({{"log_in", 1, 1, {.type = golf::prize::coins, .amount = 50}, 15}, {"equip_item"}}, 25);
    OpenPopup();
    journey.Tap("btnClaimAvailable");
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("claimRoot"); }, 10));
    journey.Pass(0.3);
    journey.Tap("claimRoot");
    OpenTheBox();
    ExpectTheSameMissions();
}

/// Whoever closes the popup while the chest's button grows finds the button when he comes back.
TEST_F(MissionsJourney, AChestThatFillsWhileOneLeavesCanBeOpenedLater) {
    Begin({{"log_in", 1, 1, {.type = golf::prize::coins, .amount = 50}, 15}, {"equip_item"}}, 25);
    OpenPopup();
    journey.Tap("btnClaimAvailable");
    ASSERT_TRUE(journey.Play([&] { return journey.Find("header") && journey.Find("header")->Get<ClipPlayer>()->IsPlaying(); }, 10));
    UIManager::Instance->Hide("UIMissionPopup");
    journey.Pass(1);
    OpenPopup();
    journey.Tap("claimRoot");
    OpenTheBox();
}

/// The link breaks behind a request that the server has heard, or hasn't: it counts once.
TEST_F(MissionsJourney, OutliveABrokenLink) {
    struct Case {
        const char* button;
        req::type_enum request;
    };
    for (const auto& [button, request] : {Case{"btnClaimAvailable", req::claim_mission_request},
                                          {"btnSkip", req::replace_mission_request},
                                          {"claimRoot", req::claim_mission_request}})
        for (bool isHeard : {true, false}) {
            SCOPED_TRACE(std::string(button) + (isHeard ? ", heard" : ", not heard"));
            Begin({{"log_in", 1}, {"play_matches", 1, 3}, {"equip_item"}}, std::string(button) == "claimRoot" ? 40 : 0);
            OpenPopup();
            if (!isHeard) journey.Server().Script(request, [](Client&, const req&) {});
            journey.CutBehind(request);
            journey.Tap(button);
            if (journey.Sees("btYes")) {
                journey.Pass(0.5);
                journey.Tap("btYes");
            }
            journey.ComeBack();
            journey.Server().Script(request, {});
            ExpectTheSameMissions();
            OpenPopup();
            journey.Tap("btClose");
            journey.Pass(0.5);
            if (IsUp("UIMissionPopup")) Photograph((std::string("held_") + button + std::to_string(isHeard)).c_str());
            EXPECT_FALSE(IsUp("UIMissionPopup")) << "nothing holds the player";
        }
}

}  // namespace
