#include "game/Game.h"

#include <chrono>
#include <stdexcept>
#include <thread>

#include "ads/UIPracticeAd.h"
#include "content/packs/PackFiles.h"
#include "core/text/Translation.h"
#include "engine/canvas/CanvasAssets.h"
#include "engine/data/Log.h"
#include "engine/device/CompanyPages.h"
#include "engine/device/Device.h"
#include "engine/device/OutsideApps.h"
#include "engine/device/Screen.h"
#include "engine/device/SocialNetwork.h"
#include "engine/device/StoreRating.h"
#include "engine/objects/Graveyard.h"
#include "engine/objects/Layers.h"
#include "engine/objects/Layout.h"
#include "engine/picture/Picture.h"
#include "engine/sound/Sound.h"
#include "engine/storage/Files.h"
#include "engine/storage/GameFiles.h"
#include "engine/storage/ProtectedSettings.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "engine/time/FrameRate.h"
#include "engine/web/Http.h"
#include "engine/web/TlsStream.h"
#include "flow/start/DrivingRange.h"
#include "gameplay/course/CourseLayers.h"
#include "services/news/UIPracticeNews.h"
#include "ui/popups/UINativeDialog.h"

namespace {

constexpr int phoneWidth = 720, phoneHeight = 1280;

void Sleep(double seconds) {
    if (seconds > 0) std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

}  // namespace

Game::Game(const Options& options) {
    if (!options.assets.empty()) Files::SetGameFolder(options.assets);
    if (!options.playerFolder.empty()) Files::SetPlayerFolder(options.playerFolder);
    Settings::Reopen();
    const bool isKept = Settings::Player().IsKept() && ProtectedSettings::Player().IsKept();
    if (!isKept && options.show == Show::Nothing)
        throw std::runtime_error("The game can't read or write its folder " + Files::PlayerFolder());
    ChooseServers(options);
    if (!options.trustedRoot.empty()) {
        Http::TrustAlso(options.trustedRoot);
        TlsStream::TrustAlso(options.trustedRoot);
    }
    CourseLayers::Define();
    Layers::Define(12, "UI3D");  // the scenes behind the menus
    OpenScreen(options);
    ReadAssets(Files::GameFolder());
    if (!options.course.empty()) PackFiles::AddUnpackedCourses();
    world = std::make_unique<World>();
    if (options.show != Show::Nothing) NativeDialog::SetPresenter(UINativeDialog::Present);
    if (options.show == Show::Window) LetPlayerAnswerForServices();
    if (!isKept) {
        RefuseToPlay();
        return;
    }
    Scenes::LoadNow(options.course.empty() ? options.firstScene : "range");
    if (!options.course.empty()) world->FindFirst<DrivingRange>()->Open(options.course, options.copies);
    FrameClock::SkipElapsed();
}

Game::~Game() {
    NativeDialog::SetPresenter({});
    world->Quit();
    world.reset();
    Layout::ForgetAll();
    GameFiles::ForgetAll();
    Assets::UnloadAll();
    Graveyard::Clear();
    Http::Stop();
    Sound::CloseDevice();
    Picture::DrawNothing();
    Settings::Reopen();  // saves them while a failure can still be told
}

/// Ads, news, the store and the social network are stand-ins. In a window they show themselves, and can be refused.
void Game::LetPlayerAnswerForServices() {
    UIPracticeAd::Serve();
    UIPracticeNews::Serve();
    Services::Script<SocialNetworkStandIn>().asksPlayer = true;
    Services::Script<RatePopupStandIn>().asksPlayer = true;
}

/// Without what it keeps, a known player would begin anew, as somebody else.
void Game::RefuseToPlay() {
    Log::Error("The game can't read or write its folder {}", Files::PlayerFolder());
    Scenes::LoadNow("refusal");
    NativeDialog::Show({.message = Translation::Text("device_full"), .pausesGame = false},
                       [](const std::string&) { World::Current().Quit(); });
}

/// As if the player had typed them on the page for developers: they stay until others are chosen.
void Game::ChooseServers(const Options& options) {
    const auto choose = [](const std::string& value, const std::string& address) {
        if (address.empty()) return;
        Settings::Player().SetInt(value + "_use_custom", 1);
        Settings::Player().SetText(value + "_custom_data", address);
    };
    choose("bcd_server_data", options.server);
    choose("bcd_configuration_data", options.files);
    choose("bcd_asset_bundle_path_data", options.files);
    if (options.files.starts_with("http://127.0.0.1:")) {
        Services::Script<CompanyPagesStandIn>().address = options.files + "/pages/";
        Services::Script<SocialNetworkStandIn>().graphAddress = options.files + "/people";
    }
    if (options.server.starts_with("localhost:")) Device::PretendNetwork(Reachability::LocalNetwork);  // this machine may have no other
}

void Game::OpenScreen(const Options& options) {
    int width = options.width > 0 ? options.width : phoneWidth, height = options.height > 0 ? options.height : phoneHeight;
    if (options.show == Show::Window) {
        window = Window::Open({.width = options.width, .height = options.height, .hidden = true});
        if (!window || !window->NativeHandle())
            throw std::runtime_error("There is no display to open a window on (--picture FILE.png draws without one)");
    }
    if (window) {
        Picture::DrawOnWindow(window->NativeHandle(), window->Width(), window->Height());
        Sound::OpenDevice();
        return;
    }
    Screen::SetSize(width, height);
    Picture::SetSize(width, height);
    if (options.show != Show::Nothing) Picture::DrawOffscreen(width, height);
}

void Game::ReadAssets(const std::string& folder) {
    CanvasAssets::Load();
    Sound::LoadFolder(folder + "/sounds");
    for (const char* part : {"clips", "data", "graphs"}) Assets::LoadFolder(folder + "/" + part);
    for (const char* part : {"objects", "screens", "scenes", "courses"}) Layout::AddFolder(folder + "/" + part);
}

bool Game::RunFrame() {
    if (window) {
        window->ReadEvents();
        Picture::SetSize(window->Width(), window->Height());
    }
    if (world->IsQuitting()) return false;
    const double frameSeconds = 1.0 / FrameRate::Target();
    if (world->IsPaused()) {
        SaveSettings();  // a phone may end a game that is paused at any time
        Sleep(frameSeconds);
        return true;
    }
    RunFrameNow();
    if (window && !std::exchange(isShown, true)) window->Show();  // before its first picture it would be black

    double now = RealTime::Now();
    nextFrame = std::max(nextFrame + frameSeconds, now - frameSeconds);  // catches up after one slow frame, not after a long stop
    Sleep(nextFrame - now);
    return !world->IsQuitting();
}

void Game::RunFrameNow() {
    Http::DeliverFinished();
    world->RunFrame();
    SaveSettings();
}

void Game::SaveSettings() {
    constexpr double patience = 10;  // seconds, when the disk is full
    if (RealTime::Now() >= nextSave && !Settings::Player().Save()) nextSave = RealTime::Now() + patience;
}
