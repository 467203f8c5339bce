#pragma once

#include <memory>
#include <string>

#include "engine/device/Window.h"
#include "engine/objects/World.h"

/// The whole game, ready to run: files, window, renderer, world and its first scene.
class Game {
public:
    enum class Show { Nothing, Offscreen, Window };

    struct Options {
        Show show = Show::Window;
        int width = 0, height = 0;  // of the screen in pixels; 0 chooses a phone that fits the desktop
        std::string assets;         // folder of the built assets; beside the program when empty
        std::string playerFolder;   // what the game keeps; the user's data folder when empty

        // Where to play; when empty as the last time, and the first time with what the game was built with
        std::string server;       // host:port of the game server
        std::string files;        // base address of the configuration and content files
        std::string trustedRoot;  // PEM file of a root certificate to trust beside the system's own
        std::string firstScene = "start";
        std::string course;  // only this hole, without login and server: "forest_practice"
        int copies = 0;      // balls that repeat each shot there a little otherwise
    };

    explicit Game(const Options& options);
    ~Game();
    Game(const Game&) = delete;

    /// One frame, and the wait for the next one. False when the player has quit.
    bool RunFrame();
    /// One frame at once, for journeys and captures.
    void RunFrameNow();

    World& TheWorld() { return *world; }

private:
    static void ChooseServers(const Options& options);
    void OpenScreen(const Options& options);
    static void ReadAssets(const std::string& folder);
    static void RefuseToPlay();
    static void LetPlayerAnswerForServices();
    /// What changed in this frame: a game that is killed loses nothing.
    void SaveSettings();

    std::unique_ptr<Window> window;
    std::unique_ptr<World> world;
    bool isShown = false;  // the window
    double nextFrame = 0, nextSave = 0;
};
