// The film that the README shows: the last seconds of a real hole. tools/film.sh makes it.
#include <cstdlib>
#include <filesystem>

#include "engine/device/Screen.h"
#include "engine/picture/Picture.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "net/GameStatus.h"
#include "ui/screens/UIManager.h"

TEST(MatchFilm, IsMade) {
    if (!std::getenv("FILM")) GTEST_SKIP() << "only for tools/film.sh";
    Journey journey(Game::Show::Offscreen);
    Golfer golfer(journey);
    journey.StartGame();
    Screen::SetSize(360, 640);
    ASSERT_TRUE(Picture::DrawOffscreen(360, 640));
    ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && UIManager::Instance->FindShown("UIMain"); }));
    journey.Pass(1);
    journey.Tap("btClassic");
    journey.Pass(2);
    journey.Tap("TierLogo");
    ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->IsPlayingMatches(); }, 60));
    journey.Pass(4);  // the flight over the hole

    const std::string folder = PICTURES "/film";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    constexpr int eachFrame = 5;  // 12 pictures a second
    int frames = 0;
    journey.EachFrame = [&] {
        if (frames++ % eachFrame == 0) Picture::Capture(folder + "/" + std::to_string(10000 + frames) + ".png");
    };
    ASSERT_TRUE(golfer.PlayUntil([] { return Match::Instance()->ThePlayer->IsInHole; }, 150));
    journey.Pass(2.5);  // his joy
}
