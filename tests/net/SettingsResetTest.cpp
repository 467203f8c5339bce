#include "TestWorld.h"
#include "config/RoomsAbove.h"
#include "config/player/PlayerData.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "net/GolfNetworkManager.h"
#include "net/SettingsReset.h"
#include "net/TaskExecutorScript.h"
#include "net/login/GolfLoginFlow.h"

TEST(SettingsReset, ForgetsEverythingAndLogsInAnew) {
    TemporaryPlayerFolder folder;
    TestWorld world;
    struct Packs final : Tracked, IContentPackCache {
        bool Clear() override { return cleared = true; }
        bool cleared = false;
    } packs;
    Corvalen::Core::ServiceImplementationHolder<IContentPackCache>::SetImplementation(&packs);
    SceneObject& object = SceneObject::Create("Connection");
    object.Add<TaskExecutorScript>();
    object.Add<PlayerData>();
    auto& connection = object.Add<GolfNetworkManager>();
    auto& login = object.Add<GolfLoginFlow>().Persistence();
    const auto beginSession = [&] { login.SaveSessionData(IdSource::Guest, "token", ""); };
    beginSession();
    Settings::Player().SetInt("music", 0);

    GameUtils::ClearSettingsWithoutRestart();
    Settings::Reopen();
    EXPECT_FALSE(Settings::Player().Has("music") || Settings::Player().Has("token_guest_id"));
    EXPECT_TRUE(packs.cleared);
    EXPECT_TRUE(connection.IsTryToLoginWaiting());

    beginSession();
    EXPECT_TRUE(Settings::Player().Has("token_guest_id")) << "the account that plays on would be lost at the next start";
}
