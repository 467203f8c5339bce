#pragma once

#include <cstdlib>
#include <filesystem>

#include "config/texts/LocalizationManager.h"
#include "core/time/TimeManager.h"
#include "engine/canvas/CanvasWorld.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

/// The game's screens with its texts, and a finger to tap them. What is heard stands in `heard`.
class UiWorld : public CanvasWorld, public GameSounds, public Tracked {
public:
    explicit UiWorld(int width = 720, int height = 1280) : CanvasWorld(width, height) {
        Assets::LoadFolder(ASSETS "/clips");
        for (const char* part : {"objects", "screens"}) Layout::AddFolder(std::string(ASSETS "/") + part);
        ServeRoomsBelow<GameSounds>(this);
        SceneObject::Create("Texts").Add<LocalizationManager>();
        Layout::Create("screens");
        TimeManager::Instance();
        RunFrame();
    }

    ~UiWorld() override { Picture::Rest(); }

    static UIManager& Screens() { return *UIManager::Instance; }

    /// Writes what the player sees to a PNG of this name in the build's folder "pictures", for those who look at it. Nothing without a
    /// renderer, or with NO_PICTURES in the environment. Only this frame is drawn.
    void Capture(const std::string& name) {
        if (std::getenv("NO_PICTURES") || !Picture::DrawOffscreen(Screen::Width(), Screen::Height())) return;
        RunFrame();
        const std::filesystem::path file = std::filesystem::path(ASSETS "/../pictures") / (name + ".png");
        std::filesystem::create_directories(file.parent_path());
        EXPECT_TRUE(Picture::Capture(file.string()));
        Picture::Rest();
    }

    /// A layout that only this test has.
    void AddLayout(const std::string& name, const std::string& text) {
        Files::Write(folder.Path() + "/layouts/" + name + ".xml", text);
        Layout::AddFolder(folder.Path() + "/layouts");
    }

    void PlaySound(std::string_view name, float, bool) override { heard += (heard.empty() ? "" : " ") + std::string(name); }
    std::string heard;

private:
    TemporaryPlayerFolder folder;
};
