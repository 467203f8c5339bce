// What an upgrade feels like: on the club's card, and in the next match.
//
// Who looks after it gets pictures 50 ms apart:
//     LOOK=1 journeys --gtest_filter=UpgradeJourney*
#include <cstdlib>

#include "config/player/PlayerData.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "journeys/Golfer.h"
#include "net/GameStatus.h"
#include "server/Client.h"
#include "ui/screens/UIManager.h"

namespace {

constexpr int greenkeeper = 500, itsCards = 6000;

class UpgradeJourney : public testing::Test {
protected:
    UpgradeJourney() {
        StartGame();
        const std::string id = PlayerData::Instance()->Id();
        journey.EndGame();
        journey.Server().Run([&] {
            Client& client = *journey.Server().Find(id);
            client.player.Give(itsCards, 12);
            client.player.Give(8000, 20'000);
            journey.Server().Save(client);
        });
        StartGame();
    }
    void StartGame() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain"); }));
        journey.Pass(1);
    }
    static bool IsUp(const std::string& screen) { return UIManager::Instance && UIManager::Instance->FindShown(screen); }

    /// Runs until this holds, and keeps what is seen meanwhile.
    bool Film(const std::string& name, const std::function<bool()>& isOver, double seconds) {
        constexpr double step = 0.05;
        int picture = 100;
        for (double passed = 0; passed < seconds && !isOver(); passed += step) {
            journey.Play([] { return false; }, step);
            if (isFilmed) journey.TakePicture("upgrade/" + name + "_" + std::to_string(picture++));
        }
        return isOver();
    }
    static const UIClubItem& Card() {
        for (const UIClubItem* card : UIManager::Instance->Get<UICustomizationTabsPage>()->Object().GetAllInChildren<UIClubItem>())
            if (card->ClubId() == greenkeeper && card->IndexInScroller > 0) return *card;
        throw std::runtime_error("the club has no card");
    }
    void StartMatch() {
        journey.Tap("btClassic");
        ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
        journey.Pass(1);
        journey.Tap("TierLogo");
        ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->IsPlayingMatches(); }, 60));
        ASSERT_TRUE(journey.Play([&] { return journey.Sees("RankGO"); }, 20));
    }

    const bool isFilmed = std::getenv("LOOK") != nullptr;
    Journey journey{isFilmed ? Game::Show::Offscreen : Game::Show::Nothing};
};

TEST_F(UpgradeJourney, IsFeltOnTheCardAndInTheNextMatch) {
    journey.Tap("Customize");
    journey.Pass(1);
    const ::Club& club = *ClubsManager::Instance()->GetClub(greenkeeper);
    const int accuracy = club.GetAccuracyLevel();
    journey.Tap(*Card().Object().Find("upgrade"));
    CharacterCustomizationManager::Instance()->Rebuilt.Raise();  // a pack comes just then
    ASSERT_TRUE(Film(
        "card", [] { return !Card().IsBusy(); }, 8));
    EXPECT_GT(club.GetAccuracyLevel(), accuracy);
    EXPECT_FLOAT_EQ(Card().statBarAccuracy->slots->Fill() * UIClubStatBar::MostPoints, static_cast<float>(club.GetAccuracyLevel()));
    journey.Tap("Home");
    journey.Pass(1);

    ASSERT_NO_FATAL_FAILURE(StartMatch());
    EXPECT_TRUE(Film(
        "match", [&] { return journey.Sees("gainPlate"); }, 8))
        << "nobody says what the upgrade is good for";
    Film(
        "match_then", [] { return false; }, isFilmed ? 1.5 : 0);
    EXPECT_EQ(ClubsManager::Instance()->LevelInLastMatch(club), club.Level) << "it would be said again";
}

}  // namespace
