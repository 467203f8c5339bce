#include <algorithm>

#include "config/TerrainType.h"
#include "config/document/ConfigurationParser.h"
#include "config/handlers/ClubConfigurationHandler.h"
#include "customization/Wardrobe.h"
#include "protocol/Player.h"

namespace {

class ClubsTest : public testing::Test {
protected:
    void GiveCards(int clubId, int cards) { world.clubs->UpdateClubQuantity(clubId, std::max(Of(clubId).Level, 1), cards); }
    ::Club& Of(int clubId) { return *world.clubs->GetClub(clubId); }
    uint64_t Gems() const { return world.player->CurrenciesData->HardCurrency; }
    uint64_t Coins() const { return world.player->CurrenciesData->SoftCurrency; }

    Wardrobe world;
};

TEST_F(ClubsTest, AMissingClubIsTheFirstOne) {
    EXPECT_EQ(Of(999).ID(), 500);
    EXPECT_EQ(world.clubs->GetClubByQuantityId(6999)->ID(), 500);
    world.clubs->UpdateClubQuantity(999, 3, 50);
    EXPECT_EQ(Of(500).Level, 1) << "its cards are nobody's";

    auto& sheet = ConfigurationHandlers::Current().ClubConfigs->ClubConfigs;
    std::ranges::find(sheet, 502, &ClubConfig::Id)->MinClientVersion = VersionMatrix::Current() + 1;
    world.StartSession();
    EXPECT_EQ(Of(502).ID(), 500) << "it comes with a later version of the game";
    EXPECT_EQ(world.clubs->GetClubConfig(502)->Id, 502);
    EXPECT_EQ(world.clubs->GetUsableClubConfig(502)->Id, 500);
    EXPECT_EQ(world.clubs->GetClubConfig(999)->Id, 500);
}

TEST_F(ClubsTest, CardsFillTheBarOfTheNextLevel) {
    struct Case {
        int level, cards, shown, needed, reached;
    };
    // Thresholds of club 500: 0, 4, 10, 25, 60, 130, 250
    for (auto [level, cards, shown, needed, reached] :
         {Case{1, 1, 1, 4, 1}, Case{1, 4, 4, 4, 2}, Case{2, 5, 1, 6, 2}, Case{3, 30, 20, 15, 4}}) {
        SCOPED_TRACE(level);
        world.clubs->UpdateClubQuantity(500, level, cards);
        EXPECT_EQ(Of(500).getQuantity(false), shown);
        EXPECT_EQ(Of(500).getQuantityForTheNextLevel(), needed);
        EXPECT_EQ(Of(500).getLevelFromQuantity(), reached);
        EXPECT_EQ(Of(500).CanLevelUp(), reached > level);
    }
}

TEST_F(ClubsTest, TheBagHoldsOneClubForEachTerrain) {
    GiveCards(502, 1);
    world.clubs->EquipClub(502);
    EXPECT_EQ(world.clubs->getEquippedClubs(), (std::vector<int>{502, 600, 700, 812, 900}));
    EXPECT_TRUE(world.clubs->IsEquipped(502));
    EXPECT_FALSE(world.clubs->IsEquipped(500));
    EXPECT_TRUE(world.clubs->IsEquipped(600));
    world.clubs->UnequipClub(502);
    EXPECT_EQ(world.clubs->GetEquippedClubForTerrainType(TerrainType::Grass)->ID(), 500);
    EXPECT_EQ(world.clubs->GetEquippedClubForTerrainType(TerrainType::Sakura)->ID(), 550) << "its default one";
}

TEST_F(ClubsTest, TerrainsOpenWithTheLevelOrWithCards) {
    world.player->ActivityDetails->SetLevel(3);
    EXPECT_TRUE(world.clubs->IsClubTypeUnlocked(TerrainType::Grass));
    EXPECT_FALSE(world.clubs->IsClubTypeUnlocked(TerrainType::Sand)) << "everybody has one card of its first club";
    GiveCards(602, 1);
    EXPECT_TRUE(world.clubs->IsClubTypeUnlocked(TerrainType::Sand));
    EXPECT_FALSE(world.clubs->IsClubTypeUnlocked(TerrainType::Ice));
    world.player->ActivityDetails->SetLevel(8);
    EXPECT_TRUE(world.clubs->IsClubTypeUnlocked(TerrainType::Ice));

    constexpr uint32_t dunes = 3;
    using Status = golf::tier_status;
    EXPECT_TRUE(ClubsManager::IsTierUnlocked({{dunes, Status::completed}}, TerrainType::Sand));
    EXPECT_FALSE(ClubsManager::IsTierUnlocked({{dunes, Status::completed}}, TerrainType::Ice));
    EXPECT_FALSE(ClubsManager::IsTierUnlocked({{dunes, Status::locked}, {999, Status::unlocked}}, TerrainType::Sand));
}

// However an upgrade ends, the balance is the one that the server has: gems only for an upgrade that was made.
TEST_F(ClubsTest, UpgradesEndAsTheServerSays) {
    using Result = golf::upgrade_product_result;
    const int gemsOfUpgrade = 1, price = 50;
    struct Case {
        const char* how;
        std::function<void()> answer;
        bool isMade;
    };
    ClubsManager& clubs = *world.clubs;
    const std::vector<Case> cases = {
        {"agreed", [&] { world.AnswerUpgrade("500"); }, true},
        {"refused", [&] { world.AnswerUpgrade("500", Result::insufficient_funds); }, false},
        {"an answer that says nothing", [&] { world.AnswerUpgrade("club"); }, false},
        {"late",
         [&] {
             world.RunFor(11);
             EXPECT_FALSE(clubs.IsUpgrading(500)) << "the player may go on";
             world.AnswerUpgrade("500");
         },
         true},
        {"twice", [&] { world.AnswerUpgrade("500"), world.AnswerUpgrade("500"); }, true},
        {"in the next session",
         [&] {
             world.StartSession();
             world.player->CurrenciesData = std::make_shared<CurrenciesData>();
             world.player->CurrenciesData->SoftCurrency = 1000;
             world.player->CurrenciesData->HardCurrency = 10;
             world.AnswerUpgrade("500");
         },
         true},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.how);
        world.StartSession();
        world.player->CurrenciesData->SoftCurrency = 1000;
        world.player->CurrenciesData->HardCurrency = 10;
        GiveCards(500, 5);
        EXPECT_TRUE(clubs.SendUpgradeItem(Of(500)));
        EXPECT_FALSE(clubs.SendUpgradeItem(Of(500))) << "one at a time";
        EXPECT_EQ(Gems(), 10u + gemsOfUpgrade) << "seen at once";
        one.answer();
        EXPECT_FALSE(clubs.WaitingUpdateData());
        EXPECT_EQ(Of(500).Level, one.isMade ? 2 : 1);
        EXPECT_EQ(Gems(), one.isMade ? 10u + gemsOfUpgrade : 10u);
        EXPECT_EQ(Coins(), one.isMade ? 1000u - price : 1000u);
    }
}

}  // namespace
