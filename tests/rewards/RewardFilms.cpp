// Strips of small pictures, for those who animate boxes and cards:
//     FILM=1 test_rewards --gtest_filter=RewardFilms*
//     montage pictures/film/bag_*.png -tile 12x -geometry 180x+2+2 bag.png
#include <cstdlib>

#include "config/player/ProductIdsMapper.h"
#include "rewards/AfterMatch.h"
#include "ui/screens/UIFader.h"

namespace {

constexpr int coins = ProductIdsMapper::SoftCurrency, gems = ProductIdsMapper::HardCurrency;

void FilmOf(RewardWorld& world, int& picture, const std::string& name, float seconds, float between) {
    for (float passed = 0; passed < seconds; passed += between) {
        world.RunFor(between);
        char number[8];
        std::snprintf(number, sizeof number, "_%03d", picture++);
        world.Capture("film/" + name + number);
    }
}

class RewardFilms : public testing::Test {
protected:
    void SetUp() override {
        if (!std::getenv("FILM")) GTEST_SKIP() << "only for those who want to see it";
    }

    void Film(const std::string& name, float seconds, float between = 0.08f) { FilmOf(world, picture, name, seconds, between); }
    /// A club or a ball skin of this rarity.
    int Club(CustomizationItemRarity rarity) const {
        int id = 0;
        for (const ::Club& club : world.clubs->GetClubList())
            if (club.Config->Rarity == rarity) id = club.Config->QuantityId;
        return id;
    }

    RewardWorld world{360, 640};
    int picture = 0;
};

TEST_F(RewardFilms, Box) {
    world.boxes->InitTimedBoxes({world.Bag(1, golf::user_timed_bag::ready, 3111)}, 0);
    world.boxes->currentSelectedSlot = 0;
    world.boxes->OpenTimedBox();
    Film("box", 1);
    world.TapAnywhere();
    world.AnswerWith({world.Won(coins, 1250), world.Won(Club(CustomizationItemRarity::vip), 2),
                      world.Won(Club(CustomizationItemRarity::premium), 14), world.Won(gems, 12)});
    Film("box", 3.2f);
    for (int tap = 0; tap < 6; tap++) {
        world.TapAnywhere();
        Film("box", 1.2f);
    }
}

/// Each kind falls in, shakes, and bursts.
TEST_F(RewardFilms, Kinds) {
    for (unsigned box : {3101u, 3102u, 3103u}) {
        world.OpenBox({world.Won(coins, 100), world.Won(Club(CustomizationItemRarity::vip), 2)}, box);
        for (float moment : {0.75f, 0.15f, 0.12f, 0.3f}) Film("kinds", moment, moment);
        world.Screens().HideAll<UIPage>();
        world.RunFor(0.5f);
    }
    world.boxes->AddBoxes(3000, 1);
    world.boxes->AddBoxes(3001, 1);
    world.boxes->AddBoxes(3002, 1);
    for (BoxCategory category : {BoxCategory::common, BoxCategory::premium, BoxCategory::vip}) {
        world.boxes->OpenBox(category, BoxOpening::NONE, category == BoxCategory::common);
        Film("kinds", 1, 1);
        world.TapAnywhere();
        for (float moment : {0.8f, 0.2f, 0.3f}) Film("kinds", moment, moment);
        world.Screens().HideAll<UIPage>();
        world.RunFor(0.5f);
    }
}

TEST_F(RewardFilms, ImpatientFinger) {
    UIOpenBoxPage& page = world.OpenBox({world.Won(coins, 1250), world.Won(gems, 12), world.Won(Club(CustomizationItemRarity::vip), 2)});
    for (int tap = 0; tap < 8; tap++) {
        world.TapAnywhere();
        Film("impatient", 0.16f);
    }
    page.OnCollectAllRelease();
    Film("impatient", 3);
}

/// From the last putt to the buttons, as it comes behind the flow's fade: each place on another shape of screen.
TEST(MatchFilms, EndOfAMatch) {
    if (!std::getenv("FILM")) GTEST_SKIP() << "only for those who want to see it";
    struct Case {
        int place, width, height;
    };
    for (const auto& [place, width, height] : {Case{1, 360, 780}, {2, 600, 800}, {3, 360, 640}, {5, 360, 540}}) {
        AfterMatch world(width, height);
        world.Finish(place);
        MatchResultsData& results = *world.match->LastMatchResults;
        results.BoxEarned = place <= 3 ? 3101 : -1;
        int picture = 0;
        UIFader& fader = *world.Screens().Fader;
        fader.FadeIn(0.01f);
        world.RunFor(0.1f);
        world.Screens().Show<UIRewardPage>();
        fader.FadeOut(0.3f);
        FilmOf(world, picture, "won" + std::to_string(place), place == 5 ? 4 : 9, 0.1f);
    }
}

}  // namespace
