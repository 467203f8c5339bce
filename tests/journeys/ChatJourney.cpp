// What players say after a match, and what the others answer.
#include <map>

#include "chat/ChatManager.h"
#include "config/player/PlayerData.h"
#include "journeys/Golfer.h"
#include "net/GameStatus.h"
#include "server/Client.h"
#include "server/Profile.h"
#include "ui/screens/UIManager.h"

namespace {

/// Hears everything, as the page does.
struct Ear : Tracked {
    Ear() { ChatManager::Instance()->OnGameChatMessageReceived.Add(this, &Ear::Hear); }
    ~Ear() { ChatManager::Instance()->OnGameChatMessageReceived.RemoveAll(this); }
    void Hear(const ChatManager::ChatMessageInfo& line) { lines[line.userId]++; }

    std::map<std::string, int> lines;  // by who said them
};

}  // namespace

TEST(ChatJourney, OthersTalkLikePeople) {
    Journey journey;
    journey.StartGame();
    ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && journey.Sees("UIMain"); }));
    // After the first one, matches have a hole for playoffs.
    journey.Server().Run([&] { Profile::CountMatch(journey.Server().Find(PlayerData::Instance()->Id())->player, {}); });
    journey.Pass(1);
    journey.Tap("btClassic");
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("UITiersPage"); }, 5));
    journey.Pass(1);
    journey.Tap("TierLogo");
    ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->IsPlayingMatches(); }, 60));
    Ear ear;
    ASSERT_TRUE(Golfer(journey).PlayUntil([] { return GameStatus::Instance()->CurrentGameState() == GameStateTypes::Reward; }));
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("btShowChat"); }, 30));
    journey.Pass(1);

    const std::string& player = PlayerData::Instance()->Id();
    for (int i = 0; i < 10; i++) {  // somebody who says a lot
        journey.Tap("btShowChat");
        journey.Pass(0.5);
        journey.Tap(i % 2 ? "phrase2" : "face3");
        journey.Pass(1.5);
        if (i == 2) journey.TakePicture("chat_after_match");
    }
    journey.Pass(60);
    EXPECT_EQ(ear.lines[player], 10);
    int byOthers = 0;
    for (const auto& [who, lines] : ear.lines) {
        if (who == player) continue;
        EXPECT_LE(lines, 2) << who << " says a line of his own, and answers once";
        byOthers += lines;
    }
    EXPECT_GE(byOthers, 1);
    EXPECT_LE(byOthers, 4);
}
