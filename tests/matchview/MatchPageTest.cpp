/*
 * Plays the pages around a match, from the search for opponents through countdown, ranking and
 * sudden death to pausing and quitting, without anyone hitting a ball. Each test builds its own
 * MatchPages world, seats opponents where it needs them, shows a page and lets time run with
 * RunFor. It then compares the page with the state of the match, the player's money or the sounds
 * heard. Times add up: a check holds for the sum of the RunFor calls since the page was shown or
 * the timer started.
 */
#include <gmock/gmock.h>

#include "matchview/MatchPages.h"
#include "matchview/matchmaking/UIMatchmaking.h"
#include "matchview/page/MatchPopups.h"
#include "matchview/page/UIIngame.h"

namespace {

/// Five others, some with names that want to be more than a name.
void SeatEverybody(MatchPages& world) {
    const char* names[] = {"Anna", "<size=400>BIG</size>", "Maximilian von und zu Hohenstein", "Дмитрий", "<b>$1"};
    // Ids start at 2 because the player has 1, so id 2 takes names[0] and id 6 takes names[4].
    for (std::uint32_t id = 2; id <= 6; id++) world.match->AddPlayer(MatchPages::Opponent(id, names[id - 2]));
}

UIIngame& StartMatch(MatchPages& world, GameStateTypes state) {
    // State and kind of play are set before the page is shown, and must agree: whatever isn't
    // PlayingRush is played as standard. The countdown is given in milliseconds, while RunFor
    // takes seconds.
    world.game->state = state;
    world.game->SelectedGameplayType = state == GameStateTypes::PlayingRush ? GameplayTypes::rush : GameplayTypes::standard;
    UIIngame& page = *world.Screens().Show<UIIngame>();
    page.StartCountdown(3000);
    return page;
}

TEST(MatchPage, CountsDownAndLetsPlay) {
    MatchPages world;
    SeatEverybody(world);
    UIIngame& page = StartMatch(world, GameStateTypes::PlayingStandard);
    world.RunFor(1);
    world.Photograph("ingame_ready");
    EXPECT_TRUE(world.match->IsInCountDown);
    // This makes 3.2 s in all, when the countdown must still hold. At 3.5 s it must be over.
    world.RunFor(2.2);
    EXPECT_TRUE(world.match->IsInCountDown) << "3 s and a moment";
    world.RunFor(0.3);
    EXPECT_FALSE(world.match->IsInCountDown);
    EXPECT_THAT(world.heard, testing::HasSubstr("ready"));
    EXPECT_THAT(world.heard, testing::HasSubstr("go"));
    world.RunFor(1);

    page.IngameRank->Open(true);
    world.Photograph("ingame_ranking");
    // Closing the page must not bring the countdown back.
    world.Screens().Hide(page);
    world.RunFor(0.5);
    EXPECT_FALSE(world.match->IsInCountDown);
}

TEST(MatchPage, WhoLeavesTheMatchLosesThePlace) {
    MatchPages world;
    SeatEverybody(world);
    UIIngame& page = StartMatch(world, GameStateTypes::PlayingStandard);
    world.RunFor(5);
    page.IngameRank->Open(true);
    // Joins the position texts of the rows in the order of their containers, so that one string
    // shows the whole table. A row without a player reads as a dash.
    const auto places = [&] {
        std::string text;
        for (const Ref<SceneObject>& slot : page.IngameRank->LeaderboardContainers)
            for (UIIngameRankItem* row : slot->GetAllInChildren<UIIngameRankItem>()) text += row->TfPosition->GetText();
        return text;
    };
    EXPECT_EQ(places(), "123456");
    // The others close up when somebody leaves: no gap stays in the middle, and the dash comes
    // last.
    world.match->DestroyPlayer(3, true);
    world.RunFor(1);
    EXPECT_EQ(places(), "12345-");
    world.match->DestroyPlayer(2, true);
    world.RunFor(1);
    EXPECT_EQ(places(), "1234--");
    world.Photograph("ingame_left");
}

TEST(MatchPage, ARushLeaderShines) {
    MatchPages world;
    SeatEverybody(world);
    UIIngame& page = StartMatch(world, GameStateTypes::PlayingRush);
    world.RunFor(5);
    EXPECT_FALSE(page.RankGO->IsActive());
    // The rank is 6 already, but without a shot the page must not show it. The first shot makes
    // the number appear.
    world.match->ThePlayer->SetRank(6);
    EXPECT_EQ(page.playerScoreRush->PositionObject->MainText->GetText(), "–") << "nobody has played yet";
    world.match->ThePlayer->SetShotsCount(1);
    // Sets a rank, gives the page 0.1 s to follow, checks the number and returns the colour of the
    // first outline. Rank 1 must have a colour of its own, while 2 and 3 share one.
    const auto look = [&](int rank) {
        world.match->ThePlayer->SetRank(rank);
        world.RunFor(0.1);
        EXPECT_EQ(page.playerScoreRush->PositionObject->MainText->GetText(), std::to_string(rank));
        return page.playerScoreRush->outlinesToChange.front()->GetColor();
    };
    const Color first = look(1);
    world.Photograph("ingame_rush");
    const Color second = look(2);
    EXPECT_NE(first, second);
    EXPECT_EQ(look(3), second);
}

TEST(MatchPage, TheLastSecondsEndTheHole) {
    MatchPages world;
    SeatEverybody(world);
    StartMatch(world, GameStateTypes::PlayingStandard);
    world.RunFor(5);
    world.match->SuddenDeath.Initialize(13);
    world.match->SuddenDeath.Start();
    // The last check compares the whole text, which would otherwise begin with the sounds of the
    // countdown.
    world.heard.clear();
    // At 9.5 s the timer must still run. At 12.5 s it must have ended, after three ticks and one
    // closing sound.
    world.RunFor(9.5);
    world.Photograph("ingame_sudden_death");
    EXPECT_FALSE(world.match->SuddenDeathTimerEnded);
    world.RunFor(3);
    EXPECT_TRUE(world.match->SuddenDeathTimerEnded);
    EXPECT_EQ(world.heard, "time_counter time_counter time_counter times_over");
}

TEST(MatchPage, PauseKeepsTheFingerOffAndLeadsOut) {
    MatchPages world;
    StartMatch(world, GameStateTypes::PlayingStandard);
    world.RunFor(5);
    // Taps the first active object of this name on an active screen, then gives popups 0.6 s to
    // come or go. Empty entries in the list are passed over, and a name found nowhere fails the
    // test.
    const auto tap = [&](const char* name) {
        for (const Ref<UIObject>& screen : std::vector(world.Screens().GetAllActiveObjects()))
            if (SceneObject* found = screen ? screen->Object().FindDeep(name) : nullptr; found && found->IsActive())
                return world.Tap(*found), world.RunFor(0.6);
        ADD_FAILURE() << "there is no " << name;
    };
    tap("pauseBtn");
    EXPECT_TRUE(world.match->IsInPauseMenu);
    world.Photograph("ingame_pause");
    tap("btOptions");
    EXPECT_TRUE(world.match->IsInPauseMenu) << "the next popup has come";
    // Closing the options ends the pause altogether; it doesn't lead back to the first popup.
    tap("btClose");
    EXPECT_FALSE(world.match->IsInPauseMenu);
    tap("pauseBtn");
    tap("btQuitMatch");
    world.Photograph("ingame_quit");
    tap("btQuit");
    EXPECT_EQ(world.game->quits, 1);
}

TEST(Matchmaking, FillsUpAndChargesOnce) {
    for (const auto& [width, height] : {std::pair(640, 960), std::pair(1080, 2340)}) {
        MatchPages world(width, height);
        world.match->CurrentSelectedTierId = 1;
        UIMatchmaking& popup = *world.Screens().Show<UIMatchmaking>();
        world.RunFor(2);
        EXPECT_TRUE(popup.BackButton->IsActive());
        // The list must hold the player as well as the five others: six fill the match.
        std::vector<golf::golf_player> all{MatchPages::Opponent(1, "Robin")};
        all.front().user_id = world.player->Id();
        for (std::uint32_t id = 2; id <= 6; id++)
            all.push_back(MatchPages::Opponent(id, id == 3 ? "<size=400>BIG</size>" : "Maximilian von Hohenstein"));
        all[0].user_id = "Guest_1";
        popup.OnPlayersReceived(all);
        world.RunFor(1);
        world.Photograph("matchmaking_full_" + std::to_string(height));
        EXPECT_FALSE(popup.BackButton->IsActive());
        // 1000 at the start less one charge of 50. A second charge would leave 900.
        EXPECT_EQ(world.player->CurrenciesData->SoftCurrency, 950u);
        for (const Ref<UIMatchmakingInfo>& seat : popup.PlayersInfo) EXPECT_TRUE(seat->PlayerFoundGo->IsActive());
        // This makes 28 s since the popup came, well beyond the 19 to 21 s after which a search
        // without opponents ends.
        world.RunFor(25);
        EXPECT_TRUE(popup.IsShown()) << "nobody gives up once the others are there";
    }
}

TEST(Matchmaking, GivesUpWhenNobodyComes) {
    MatchPages world;
    world.match->CurrentSelectedTierId = 1;
    UIMatchmaking& popup = *world.Screens().Show<UIMatchmaking>();
    // The search must still be on at 19 s and be over at 21 s, and it must cost nothing.
    world.RunFor(19);
    EXPECT_TRUE(popup.IsShown());
    world.RunFor(2);
    EXPECT_FALSE(popup.IsShown());
    EXPECT_EQ(world.player->CurrenciesData->SoftCurrency, 1000u);
}

}  // namespace
