#pragma once

#include <functional>
#include <string>

#include "config/player/PlayerData.h"
#include "journeys/Journey.h"
#include "server/Client.h"
#include "ui/screens/UIManager.h"

/// For journeys of one player who knows the game and begins on his home page.
class AtHome : public testing::Test {
protected:
    AtHome() { StartGame(); }
    void StartGame() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain"); }));
        journey.Pass(1);
    }
    void StartAnew() {
        journey.EndGame();
        StartGame();
    }
    /// On the server: the game hears of most of it at its next start.
    void ChangePlayer(const std::function<void(Player&)>& change) {
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] { change(journey.Server().Find(id)->player); });
    }

    static bool IsUp(const std::string& screen) { return UIManager::Instance && UIManager::Instance->FindShown(screen); }
    /// It has come, and stands still.
    bool Shows(const std::string& screen, double seconds = 10) {
        return journey.Play([&] { return IsUp(screen) && !UIManager::Instance->FindShown(screen)->IsAnimating(); }, seconds);
    }

    Journey journey;
};
