#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>

#include "engine/objects/World.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/time/Clocks.h"
#include "game/Game.h"
#include "net/link/Connection.h"
#include "server/PracticeServer.h"
#include "server/files/FileServer.h"

/// A player with the real game and servers of their own. All clocks follow the frames, so that long waits are short here.
///
///     Journey journey;
///     journey.StartGame();
///     ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn(); }));
///     journey.Tap("btPlay");
///
/// A fault in any component fails the test. What was on the screen when a test failed is in the pictures, as failed_SUITE_TEST.
class Journey {
public:
    /// A new player begins with the tutorial; the others know the game.
    enum class Player { Known, New };
    explicit Journey(Game::Show show = Game::Show::Nothing, Player player = Player::Known);
    /// Where to find servers that somebody else keeps.
    struct Place {
        std::uint16_t port = 0;
        std::string files, trustedRoot;
    };
    /// Time is real there, as on every phone beside another one.
    explicit Journey(Place place);
    ~Journey();

    // The other side. The game server keeps its port and its players when it goes away and comes back.
    PracticeServer& Server() { return *server; }
    FileServer& Files() { return *files; }
    void StopServer() { server.reset(); }
    /// What it draws is the same in every run. CHANCE=7 journeys … draws other things.
    void StartServer();
    /// The link breaks behind the next message of this type, once. The player notices, tries again, and has a new session.
    void CutBehind(golf::req::type_enum type);
    void ComeBack();
    Place TheServers() const { return {port, files->Url(), folder.Path() + "/server/root.pem"}; }

    // The game. What the player's folder keeps is there again at the next start.
    void StartGame();
    void EndGame();
    /// The game stays closed for so many seconds. Afterwards phone and server agree about the calendar.
    void StayAway(double seconds);
    /// While the game is closed, the phone makes room: all packs must come anew.
    void LoseDownloads();
    /// Who starts for the first time is asked about privacy and ads. Here he has agreed to both already, unless a test wants to answer.
    bool isAskedForConsents = false;
    World& TheWorld() { return game->TheWorld(); }

    /// Frames as long as they really take, until this holds; false when it doesn't in time. A busy machine has more time.
    bool Until(const std::function<bool()>& condition, double seconds = 30);
    /// The same in seconds of the game, as fast as frames can be run: a match takes a moment. The server's time passes with them, and a
    /// message takes a few frames.
    bool Play(const std::function<bool()>& condition, double seconds = 300);
    /// So many seconds in the game, as fast as frames can be run: nothing that comes over the network keeps up with it.
    void Pass(double seconds);
    /// Many minutes in which nothing moves, with long frames.
    bool PassQuickly(const std::function<bool()>& condition, double seconds);
    /// What others do meanwhile.
    std::function<void()> EachFrame;
    /// Others play on a clock of their own: all of them run so many times as fast as a real one.
    bool isInRealTime = false;
    static constexpr double realPace = 4;
    /// The player leaves the game for a while, as for a phone call.
    void Leave(double seconds);

    // The player's eyes and hands
    /// An active object of that name, anywhere.
    SceneObject* Find(const std::string& name) const;
    bool Sees(const std::string& name) const { return Find(name) != nullptr; }
    /// What a text says; empty when it can't be seen.
    std::string Read(const std::string& name) const;
    /// Touches the middle of what has this name; fails the test when something else gets the tap. An offer that stands over it is closed.
    void Tap(const std::string& name);
    void Tap(const SceneObject& object);
    /// Boxes are on the screen, or come in a moment: opens them, and leaves once they are empty.
    void OpenBoxes();
    /// A PNG in the folder "pictures" of the build; nothing without a renderer. Only this frame is drawn: the others cost next to nothing.
    /// They are half of what journeys take in all, so NO_PICTURES in the environment leaves them out.
    void TakePicture(const std::string& name);

    /// What the browser would have shown.
    std::vector<std::string> pagesOpened;

    /// Has a session and a profile, and the game has let the player into the menus.
    bool IsSignedIn() const;
    /// What everything comes to in the end: coins, gems, clubs, items and boxes are the same on both sides, and what was reported is sound.
    void ExpectWhatTheServerKnows();

private:
    void RunFrame(double seconds);
    void LetLinkAnswer();
    bool Watch(const std::function<bool()>& condition, double seconds);

    Game::Show show = Game::Show::Nothing;
    TemporaryPlayerFolder folder;
    ManualClocks clocks;
    std::unique_ptr<FileServer> files;
    std::unique_ptr<PracticeServer> server;
    std::uint16_t port = 0;
    std::uint32_t serversStarted = 0;
    double serverIsBehind = 0;  // seconds of the game
    NetStats beforeLink;        // what the game had counted when its present link began
    /// What is on its way to the game or the server.
    struct Underway {
        NetStatus link = NetStatus::NotConnected;
        std::int32_t toServer = 0, toGame = 0;  // bytes
        int packs = 0;                          // and whatever else is downloaded or read
        bool operator==(const Underway&) const = default;
    };
    Underway LookAtLink();
    Underway lost;  // nobody waits for that any more
    Place place;    // of the servers that the game uses
    std::unique_ptr<Game> game;
};
