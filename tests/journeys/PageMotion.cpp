// How pages come and go: without a hitch, and never half built.
//
// Who looks after the screens gets a strip of pictures of each, and how long the frames took with drawing:
//     LOOK=1 journeys --gtest_filter=PageMotion*
#include <cstdlib>
#include <ctime>

#include "engine/device/Input.h"
#include "journeys/Journey.h"
#include "seasons/leaderboards/LeaderboardListAdapter.h"
#include "ui/screens/UIManager.h"

namespace {

constexpr double frame = 1.0 / 60;
constexpr double hitch = 0.25;  // seconds in one frame; everybody sees that. Sanitizers take most of it.

/// What this thread has worked: other programs on the machine don't count.
double WorkedSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

class PageMotion : public testing::Test {
protected:
    PageMotion() {
        journey.StartGame();
        EXPECT_TRUE(journey.Until([&] { return journey.IsSignedIn() && UIManager::Instance->FindShown("UIMain"); }, 60));
        journey.Pass(1.5);
    }

    void Watch(const std::string& name, const std::function<void()>& open) {
        constexpr int frames = 40;
        double longest = 0;
        int longestFrame = 0;
        for (int i = 0; i < frames; i++) {
            const double before = WorkedSeconds();
            if (i == 0) open();
            journey.Pass(frame);
            const double worked = WorkedSeconds() - before;
            if (worked > longest) longestFrame = i;
            longest = std::max(longest, worked);
            if (isWatched && i % 3 == 0) journey.TakePicture("motion/" + name + "_" + std::to_string(10 + i));
        }
        EXPECT_LT(longest, hitch) << name << ", frame " << longestFrame;
        if (isWatched) std::printf("%-34s %5.1f ms in frame %d\n", name.c_str(), longest * 1000, longestFrame);
        std::fflush(stdout);
    }

    const bool isWatched = std::getenv("LOOK") != nullptr;
    Journey journey{isWatched ? Game::Show::Offscreen : Game::Show::Nothing};
};

TEST_F(PageMotion, HasNoHitch) {
    const auto tap = [&](const std::string& name) { return [&, name] { journey.Tap(name); }; };
    const auto back = [] { Input::Press(Key::Back); };
    for (const char* time : {"_first", "_again"}) {
        for (const auto& [name, button] : {std::pair{"classic", "btClassic"}, {"friends", "Friends"}, {"options", "OptionsElement"}}) {
            Watch(std::string(name) + time, tap(button));
            Watch(std::string(name) + "_left" + time, back);
        }
        Watch(std::string("shop") + time, tap("Shop"));
        Watch(std::string("rankings") + time, tap("Leaderboard"));
        Watch(std::string("customize") + time, tap("Customize"));
        Watch(std::string("customize_left") + time, tap("Home"));
    }
}

/// A hundred players, with their faces and frames, under a quick finger.
TEST_F(PageMotion, ALongListScrollsSmoothly) {
    journey.Tap("Leaderboard");
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("newScroller") && !journey.Sees("LoadingFillScroller"); }, 10));
    journey.Pass(1);
    auto& list = *journey.Find("newScroller")->Get<LeaderboardListAdapter>();
    ASSERT_GE(list.ItemCount(), 100);
    double longest = 0;
    for (int i = 0; i < 200; i++) {
        const double before = WorkedSeconds();
        list.SetOffset(i * 45);  // units
        journey.Pass(frame);
        longest = std::max(longest, WorkedSeconds() - before);
    }
    EXPECT_LT(longest, hitch / 5);
    if (isWatched) std::printf("%-34s %5.1f ms\n", "list", longest * 1000);
}

}  // namespace
