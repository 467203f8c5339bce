#include "journeys/Journey.h"

#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "config/ConfigurationVersion.h"
#include "config/player/PlayerData.h"
#include "content/packs/Pack.h"
#include "content/packs/ZOAssetBundlesCaching.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"
#include "engine/device/ConsentService.h"
#include "engine/device/Input.h"
#include "engine/device/OutsideApps.h"
#include "engine/device/Screen.h"
#include "engine/device/Services.h"
#include "engine/objects/Fault.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "engine/web/Http.h"
#include "flow/game/GameManager.h"
#include "flow/start/Preloader.h"
#include "flow/tutorial/TutorialManager.h"
#include "net/GolfNetworkManager.h"
#include "net/TaskExecutorScript.h"
#include "net/session/OnSessionState.h"
#include "protocol/Message.h"
#include "rewards/boxes/BoxesManager.h"
#include "server/Client.h"
#include "server/people/Cast.h"

namespace {

constexpr double frame = 1.0 / 60;

SceneObject* FindActive(SceneObject& object, const std::string& name) {
    if (!object.IsActive() || object.Scale().x == 0) return nullptr;
    if (object.name == name) return &object;
    for (SceneObject* child : object.Children())
        if (SceneObject* found = FindActive(*child, name)) return found;
    return nullptr;
}

}  // namespace

Journey::Journey(Game::Show show, Player player) : show(show), files(std::make_unique<FileServer>(folder.Path() + "/files")) {
    Faults::Handle([](const std::string& fault) { ADD_FAILURE() << fault; });
    TutorialManager::TUTORIAL = player == Player::New;
    files->Publish(DEFAULT_LATEST, ASSETS "/config");
    files->PublishPacks(ASSETS "/../packs/served");
    files->PublishPages(ASSETS "/pages");
    Browser::Redirect([this](const std::string& address) { pagesOpened.push_back(address); });
    files->PublishFaces(ASSETS "/../faces", &Cast::FaceOf);
    StartServer();
    place = TheServers();
}

Journey::Journey(Place place) : isInRealTime(true), place(std::move(place)) {
    Faults::Handle([](const std::string& fault) { ADD_FAILURE() << fault; });
    Browser::Redirect([this](const std::string& address) { pagesOpened.push_back(address); });
    TutorialManager::TUTORIAL = false;
}

Journey::~Journey() {
    const testing::TestInfo* test = testing::UnitTest::GetInstance()->current_test_info();
    if (game && test && testing::Test::HasFailure()) TakePicture(std::string("failed_") + test->test_suite_name() + "_" + test->name());
    EndGame();
    Browser::Redirect(nullptr);
    Faults::Handle({});
}

void Journey::StartServer() {
    const char* chance = std::getenv("CHANCE");
    const std::uint32_t first = chance ? static_cast<std::uint32_t>(std::atoi(chance)) : 1;
    server = std::make_unique<PracticeServer>(PracticeServer::Options{
        .folder = folder.Path() + "/server", .port = port, .seed = first + 1000 * serversStarted++, .isClockMoved = true});
    port = server->Port();
}

void Journey::CutBehind(golf::req::type_enum type) {
    server->Run([&] {
        server->CutAfter = [type, isCut = false](Fault::Direction, const golf::req& message) mutable {
            return message.type == type && !std::exchange(isCut, true);
        };
    });
}

void Journey::ComeBack() {
    ASSERT_TRUE(Until([&] { return Sees("btRetry"); }, 20));
    Pass(0.5);
    Tap("btRetry");
    ASSERT_TRUE(Until([&] { return IsSignedIn() && !Sees("UINetworkPopup"); }));
    Pass(1);
}

void Journey::StartGame() {
    Services::Reset();
    if (!isAskedForConsents) Services::Script<ConsentServiceStandIn>().records = {{0, 3, false, true}, {1, 3, false, true}};
    OnSessionState::previousUserId.clear();
    game = std::make_unique<Game>(
        Game::Options{.show = show,
                      .assets = ASSETS,
                      .playerFolder = folder.Path() + "/player",
                      .server = "localhost:" + std::to_string(place.port) + place.files.substr(place.files.rfind(':')),
                      .files = place.files,
                      .trustedRoot = place.trustedRoot});
}

void Journey::EndGame() {
    game.reset();
}

void Journey::StayAway(double seconds) {
    Expect(!game, "the game still runs");
    clocks.Advance(seconds);
    server->Advance(seconds);
    clocks.SetWall(server->WallClock());
    FrameClock::SkipElapsed();
}

void Journey::LoseDownloads() {
    Expect(!game, "the game still runs");
    Files::Delete(Corvalen::ZOAssetBundles::ZOAssetBundlesCaching::GetRootFolderPath());
}

void Journey::RunFrame(double seconds) {
    clocks.Advance(seconds);
    serverIsBehind += seconds;
    if (server && serverIsBehind >= 0.05) server->Advance(std::exchange(serverIsBehind, 0));  // each call waits for its thread
    if (EachFrame) EachFrame();
    game->RunFrameNow();
    LookAtLink();
}

bool Journey::Until(const std::function<bool()>& condition, double seconds) {
    constexpr double hanging = 300;  // another phone can be much slower than this one
    return Watch(condition, isInRealTime ? std::max(seconds, hanging) : seconds);
}

bool Journey::Watch(const std::function<bool()>& condition, double seconds) {
    using Clock = std::chrono::steady_clock;
    constexpr double longFrame = 0.05;  // what a frame takes beyond that is no time in which anything could have come
    const double pace = isInRealTime ? realPace : 1;
    for (Clock::time_point last = Clock::now(); !condition();) {
        if (seconds < 0) return false;
        std::this_thread::sleep_until(last + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(frame / pace)));
        const Clock::time_point now = Clock::now();
        const double passed = std::chrono::duration<double>(now - last).count();
        RunFrame(passed * pace);
        seconds -= std::min(passed, longFrame);
        last = now;
    }
    return true;
}

Journey::Underway Journey::LookAtLink() {
    const GolfNetworkManager* manager = GolfNetworkManager::Instance();
    const int packs = Http::Underway() + Corvalen::ZOAssetBundles::Pack::BeingOpened();
    if (!manager || !server) return {.packs = packs};
    constexpr auto tcp = NetworkManager::ConnectionType::Tcp;
    const NetStatus status = manager->GetNetworkManager().GetConnectionStatus(tcp);
    const NetStats stats = manager->GetNetworkManager().GetStats(tcp);
    if (status != NetStatus::Connected) {
        beforeLink = stats;
        return {.link = status, .packs = packs};
    }
    return {status, stats.bytesSent - beforeLink.bytesSent - server->bytesHeard,
            server->bytesSaid - (stats.bytesReceived - beforeLink.bytesReceived), packs};
}

/// The threads of the connection have no clock that a test moves. So the game's time stands still while something is on its way, also from
/// the disk: on a busy machine an answer would else come many seconds later than on an idle one, or the game would give up the link.
void Journey::LetLinkAnswer() {
    using namespace std::chrono;
    constexpr auto longest = seconds(2);  // what hasn't come by then never will
    const auto begin = steady_clock::now();
    while (TaskExecutorScript::Instance() && TaskExecutorScript::Instance()->Queue().QueueCount() == 0) {
        const Underway now = LookAtLink();
        const bool isChanging = now.link == NetStatus::Connecting || now.link == NetStatus::ClosingConnection;
        if (!isChanging && now.toServer == 0 && now.toGame == 0 && now.packs == 0) lost = now;
        if (now == lost) return;
        if (steady_clock::now() - begin > longest) lost = now;
        std::this_thread::sleep_for(microseconds(50));
    }
}

bool Journey::Play(const std::function<bool()>& condition, double seconds) {
    if (isInRealTime) return Until(condition, seconds);
    for (double passed = 0; !condition(); passed += frame) {
        if (passed > seconds) return false;
        RunFrame(frame);
        LetLinkAnswer();
    }
    return true;
}

void Journey::Pass(double seconds) {
    if (isInRealTime) {
        Watch([] { return false; }, seconds / realPace);
        return;
    }
    for (double passed = 0; passed < seconds; passed += frame) {
        RunFrame(frame);
        LetLinkAnswer();
    }
}

bool Journey::PassQuickly(const std::function<bool()>& condition, double seconds) {
    constexpr double longFrame = 0.1;
    for (double passed = 0; !condition(); passed += longFrame) {
        if (passed > seconds) return false;
        RunFrame(longFrame);
        LetLinkAnswer();
    }
    return true;
}

void Journey::Leave(double seconds) {
    TheWorld().SetPaused(true);
    clocks.Advance(seconds);
    FrameClock::SkipElapsed();
    TheWorld().SetPaused(false);
}

SceneObject* Journey::Find(const std::string& name) const {
    for (const auto& scene : game->TheWorld().Scenes())
        for (SceneObject* root : scene->Roots())
            if (SceneObject* found = FindActive(*root, name)) return found;
    return nullptr;
}

std::string Journey::Read(const std::string& name) const {
    const SceneObject* object = Find(name);
    const Text* text = object ? object->Get<Text>() : nullptr;
    return text ? text->GetText() : "";
}

void Journey::Tap(const std::string& name) {
    const SceneObject* object = Find(name);
    ASSERT_TRUE(object != nullptr) << "nothing to tap is called " << name;
    Tap(*object);
}

void Journey::Tap(const SceneObject& object) {
    const RectPlace& place = RectPlace::Of(const_cast<SceneObject&>(object));
    const Vector2 middle = place.ToScreen(place.Area().Center());
    SceneObject* touched = Pointer::ObjectAt(middle);
    const SceneObject* offer = Find("UIPromoPopup");
    if (offer && touched && touched->IsChildOf(*offer) && !object.IsChildOf(*offer)) {
        Tap(*offer->FindDeep("exitButton"));
        Pass(0.5);
        touched = Pointer::ObjectAt(middle);
    }
    ASSERT_TRUE(touched && (touched->IsChildOf(object) || object.IsChildOf(*touched)))
        << object.name << " is covered by " << (touched ? touched->name : "nothing");
    Input::Tap(middle);
    for (int i = 0; i < 3; i++) RunFrame(frame);
}

void Journey::OpenBoxes() {
    ASSERT_TRUE(Play([&] { return Sees("UIOpenBoxPage"); }, 10));
    for (int tap = 0; tap < 60 && !Sees("btBack"); tap++) {
        Pass(1);
        Input::Tap({static_cast<float>(Screen::Width()) * 0.02f, static_cast<float>(Screen::Height()) * 0.5f});
        Pass(0.1);
    }
    Pass(2);
    Tap("btBack");
    ASSERT_TRUE(Play([&] { return !Sees("UIOpenBoxPage"); }, 5));
    Pass(1);
}

void Journey::TakePicture(const std::string& name) {
    if (std::getenv("NO_PICTURES")) return;
    const bool wasDrawing = Picture::IsDrawing();
    if (!wasDrawing) {
        if (!Picture::DrawOffscreen(Screen::Width(), Screen::Height())) return;
        Pass(0.05);
    }
    std::filesystem::create_directories(PICTURES);
    const std::string path = std::string(PICTURES) + "/" + name;
    const std::string own = path + "." + std::to_string(getpid());  // journeys that run side by side take some pictures both
    EXPECT_TRUE(Picture::Capture(own));
    std::filesystem::rename(own, path + ".png");
    if (!wasDrawing) Picture::Rest();
}

void Journey::ExpectWhatTheServerKnows() {
    const PlayerData& player = *PlayerData::Instance();
    ::Player known;
    server->Run([&] { known = server->Find(player.Id())->player; });
    EXPECT_EQ(player.CurrenciesData->SoftCurrency, known.state.user_coins);
    EXPECT_EQ(player.CurrenciesData->HardCurrency, known.state.user_bucks);
    EXPECT_EQ(player.UserProducts->GetLuckyShotsOwned(), known.Owned(99990));
    for (const Club& club : ClubsManager::Instance()->GetClubList()) {
        if (club.Level < 1) continue;
        EXPECT_EQ(club.Quantity, std::max(known.Owned(club.Config->QuantityId), 1)) << club.Config->Tag;
        EXPECT_EQ(club.Level, known.Owned(club.ID())) << club.Config->Tag;
    }
    for (const CustomizationItemData& item : CharacterCustomizationManager::Instance()->GetAllItems()) {
        if (item.Group == EquipmentUIGroups::clubs) continue;
        EXPECT_EQ(player.UserProducts->IsProductOwned(item.ID()), known.Owned(item.ID()) > 0) << item.Config->Tag;
    }
    for (const auto& [category, box] : {std::pair{BoxCategory::common, 3000}, {BoxCategory::premium, 3001}, {BoxCategory::vip, 3002}})
        EXPECT_EQ(BoxesManager::Instance()->GetBoxAmount(category), known.Owned(box)) << box;
    for (const EventBook::Entry& event : files->Reported().Events())
        EXPECT_TRUE(event.faults.empty()) << event.type << ": " << event.faults.front();
}

bool Journey::IsSignedIn() const {
    const GameManager* manager = GameManager::Instance();
    return manager && manager->SessionStateArrived && manager->UserInfoArrived && Preloader::PreloadEndOperation &&
           !Sees("UIConnectingPage");
}
