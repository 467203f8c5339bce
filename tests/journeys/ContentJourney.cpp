// Content that comes from the server while the player is in the menus already.
#include "content/PackPictures.h"
#include "flow/home/UIMain.h"
#include "journeys/Journey.h"
#include "ui/screens/UIManager.h"

TEST(ContentJourney, NobodyWaitsForPictures) {
    Journey journey;
    const auto isHome = [&] { return journey.IsSignedIn() && UIManager::Instance->FindShown("UIMain"); };
    constexpr int ticketToTheFirstTier = 88001;
    const auto hasTicket = [] { return PackPictures::FreeTicket(ticketToTheFirstTier) != nullptr; };

    for (const FileAnswer answer : {FileAnswer::Never, FileAnswer::Altered}) {
        journey.Files().Answer("free_tickets", answer);
        journey.StartGame();
        ASSERT_TRUE(journey.Until(isHome));
        journey.Pass(60);  // the menus go on as ever
        EXPECT_FALSE(hasTicket());
        if (answer == FileAnswer::Never) journey.EndGame();
    }
    journey.Files().AnswerRight();
    EXPECT_TRUE(journey.Until(hasTicket, 60));

    journey.EndGame();
    journey.Files().Answer("free_tickets", FileAnswer::Missing);
    journey.StartGame();
    EXPECT_TRUE(journey.Until(hasTicket)) << "the device has kept them";
}
