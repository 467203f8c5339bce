/*
 * Checks that ticket and tier pictures are fetched only once the session has arrived, and that
 * they can then be looked up by id or package name. A minimal game that reports being in the menus
 * stands in for the real one, and the server first holds back one ticket pack so that the state
 * before its arrival can be seen.
 */
#include <gmock/gmock.h>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/build/BuildConfigurationHandling.h"
#include "config/build/ServerData.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "content/PackPictures.h"
#include "content/downloads/ExternalSpriteDownloadManager.h"
#include "content/packs/PackWorld.h"
#include "content/packs/ZOAssetBundlesOperator.h"
#include "engine/data/Log.h"
#include "net/GameStatus.h"

namespace {

/// In the menus, with a session.
class InMenus final : public GameStatus {
public:
    GameStateTypes CurrentGameState() const override { return GameStateTypes::Menu; }
    void ChangeState(GameStateTypes) override {}
    void DisableAllBotAi() override {}
    void LeaveMatchmaking() override {}
    void QuitGame(bool, bool) override {}
    void QuitGameInstantly(bool) override {}
    void ResetAll() override {}
    void AdjustSuddenDeathWithDelay(float) override {}
    bool IsOtherPlayer(std::uint32_t) const override { return false; }
    void TriggerLoginGameEvent() override {}
};

}  // namespace

class PackPicturesTest : public Corvalen::ZOAssetBundles::PackWorld {};

TEST_F(PackPicturesTest, ArriveInTheMenus) {
    Files::SetGameFolder(ASSETS);
    BuildConfigurationHandling::SetupConfigs({});
    BuildConfigurationHandling::AssetBundlePathData->SetCustomData(server.Url());
    server.PublishPacks(ASSETS "/../packs/served");
    // Keeps this one pack away until the server answers properly again, so the lookup in between
    // has to be empty.
    server.Answer("/tier_free_tickets", FileAnswer::Busy);

    const LogCapture log;
    SceneObject::Create("configuration").Add<ConfigurationManager>();
    SceneObject::Create("packs").Add<Corvalen::ZOAssetBundles::ZOAssetBundlesOperator>();
    SceneObject& tickets = SceneObject::Create("tickets");
    tickets.Add<TierFreeTicketsDownloadManager>().identifierName = "free_tickets";
    // A tier that this build knows nothing of but its row.
    TierConfig tier;
    tier.PackageName = "tier_jungle";
    // The row has to be there before the tier image manager is added, so that the manager can
    // learn of the package from the sheet.
    ConfigurationHandlers::Current().TiersConfigs->TiersConfigByID.Set(13, tier);
    SceneObject::Create("images").Add<TierImagesDownloadManager>().identifierName = "tier_images";
    GameStatus& game = SceneObject::Create("game").Add<InMenus>();
    // The game is in the menus but its session hasn't arrived, and that alone must keep requests
    // for pictures back.
    world.RunFor(1);
    EXPECT_THAT(server.Requests(), testing::Not(testing::Contains(testing::HasSubstr("gfx")))) << "the start doesn't wait for pictures";

    game.SessionStateArrived = true;
    // Waiting for several requests makes sure that downloading has begun, so the empty ticket
    // below isn't just a matter of being early.
    ASSERT_TRUE(RunUntil([this] { return server.Requests().size() > 3; }));
    EXPECT_FALSE(PackPictures::FreeTicket(88001));
    server.AnswerRight();
    ASSERT_TRUE(RunUntil([] { return PackPictures::FreeTicket(88001) != nullptr; }, 0.1));
    EXPECT_EQ(PackPictures::FreeTicket(88017)->size, (Vector2{104, 64}));
    // An id without a picture gives null even after the pack is loaded.
    EXPECT_FALSE(PackPictures::FreeTicket(1));
    EXPECT_TRUE(RunUntil([] { return PackPictures::TierLogo("tier_jungle") && PackPictures::TierSnap("tier_jungle"); }, 0.1));
}
