#include <gmock/gmock.h>

#include "TestWorld.h"
#include "config/RoomsAbove.h"
#include "config/Sheets.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/EarlyChange.h"
#include "config/player/FriendData.h"
#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "protocol/Friends.h"
#include "protocol/Profile.h"
#include "protocol/Request.h"

using testing::_;

namespace {

template <typename T>
void Register(T* implementation) {
    Corvalen::Core::ServiceImplementationHolder<T>::SetImplementation(implementation);
}

struct Boxes : Tracked, IBoxOwner {
    MOCK_METHOD(void, ResetBoxes, (), (override));
    MOCK_METHOD(void, AddBoxes, (int, int), (override));
    bool ChestSpeedUpActive() const override { return false; }
    std::vector<std::shared_ptr<BoxItem>> ParseItemsWon(const std::vector<golf::item_won>& items) override {
        std::vector<std::shared_ptr<BoxItem>> parsed;
        for (const golf::item_won& item : items) parsed.push_back(BoxItem::Make(item.items_id, item.quantity));
        return parsed;
    }
};

/// Knows one club: 600, whose cards are 6100.
struct Clubs : Tracked, IClubOwner {
    Club FindClub(int clubId) const override { return clubId == 600 ? Club{600, 6100, level} : Club(); }
    Club FindClubByCards(int cardsId) const override { return cardsId == 6100 ? Club{600, 6100, level} : Club(); }
    MOCK_METHOD(void, UpdateClubQuantity, (int, int, int), (override));
    MOCK_METHOD(void, EquipClub, (int), (override));
    int level = 0;
};

struct Items : Tracked, IItemOwner {
    MOCK_METHOD(void, UpdateFoundOrderOfItem, (int, int), (override));
    MOCK_METHOD(void, EquipBallItem, (int), (override));
};

class Player : public testing::Test {
protected:
    Player() { UseSheets("{}"); }

    golf::session_state Session(uint64_t coins = 0, uint64_t gems = 0) {
        golf::session_state session;
        session.user_id = "anna";
        session.user_display_name = "Anna Berg_4711";
        session.user_coins = coins;
        session.user_bucks = gems;
        return session;
    }

    TemporaryPlayerFolder folder;
    TestWorld world;
    PlayerData& player = SceneObject::Create("player").Add<PlayerData>();
};

}  // namespace

TEST(ProductIdsMapper, TellsProductsByTheirRanges) {
    using Ids = ProductIdsMapper;
    struct Range {
        bool (*isIt)(int);
        int first, last;
    };
    for (auto [isIt, first, last] :
         {Range{Ids::ProductIsSkin, 0, 499}, Range{Ids::ProductIsClub, 500, 999}, Range{Ids::ProductIsTrail, 1000, 1499},
          Range{Ids::ProductIsHole, 1500, 2000}, Range{Ids::ProductIsCustomizationItem, 0, 2999}, Range{Ids::ProductIsBag, 3000, 3099},
          Range{Ids::ProductIsTimedBag, 3100, 3999}, Range{Ids::ProductIsClubQuantity, 6000, 6999},
          Range{Ids::ProductIsBadge, 10001, 11000}, Range{Ids::ProductIsTierFreeTicket, 88001, 88099},
          Range{Ids::ProductIsTierStarterKit, 88101, 88199}}) {
        EXPECT_TRUE(isIt(first) && isIt(last)) << first;
        EXPECT_FALSE(isIt(first - 1) || isIt(last + 1)) << first;
    }
}

TEST_F(Player, SpendsWithinTheBalance) {
    player.Initialize(Session(1000, 20), true);
    CurrenciesData& balances = *player.CurrenciesData;
    balances.AddSoftCurrency(-50);
    EXPECT_EQ(balances.SoftCurrency, 950u);
    EXPECT_EQ(balances.PrevSoftCurrency, 1000u);
    balances.SpendHardCurrency(30, true);
    EXPECT_EQ(balances.HardCurrency, 0u);
    balances.SpendSoftCurrency(2000, false);
    EXPECT_EQ(balances.SoftCurrency, 0u);
    balances.HardCurrency = 2'147'483'645;
    balances.AddHardCurrency(5);
    EXPECT_EQ(balances.HardCurrency, 2'147'483'647u);

    struct Case {
        uint64_t coins;
        CostData::CurrencyTypes type;
        int price;
        bool expected;
    };
    for (auto [coins, type, price, expected] : {Case{100, CostData::SoftCurrency, 100, true}, Case{100, CostData::SoftCurrency, 101, false},
                                                Case{2'000'000'001, CostData::SoftCurrency, 2'100'000'000, true},
                                                Case{0, CostData::HardCurrency, -1, false}, Case{0, CostData::Matrix, 0, false}}) {
        balances.SoftCurrency = coins;
        EXPECT_EQ(balances.CanAfford(type, price), expected) << coins << " for " << price;
    }
}

TEST_F(Player, SetsBalancesToWhatTheServerSays) {
    player.Initialize(Session(3'000'000'000, 100), true);
    player.UserProducts->UpdateProduct(0, golf::user_info_update::cash, 150, false);
    EXPECT_EQ(player.CurrenciesData->HardCurrency, 150u);
    player.UserProducts->UpdateProduct(0, golf::user_info_update::cash, 80, false);
    EXPECT_EQ(player.CurrenciesData->HardCurrency, 80u);
    player.UserProducts->UpdateProduct(0, golf::user_info_update::coins, 3'000'000'500, false);
    EXPECT_EQ(player.CurrenciesData->SoftCurrency, 3'000'000'500u);
}

// A price of 40 gems out of 100 that shows before the server has agreed.
TEST_F(Player, SeesAnEarlyChangeUntilItIsSettled) {
    struct Case {
        const char* how;
        std::function<void(EarlyChange&)> end;
        uint64_t left;
    };
    const auto gems = [&] { return player.CurrenciesData->HardCurrency; };
    for (const auto& [how, end, left] : {
             Case{"agreed, and told twice", [](EarlyChange& price) { price.Settle(), price.Settle(); }, 60},
             Case{"another price", [](EarlyChange& price) { price.Settle(-30); }, 70},
             Case{"refused", [](EarlyChange& price) { price = {}; }, 100},
             Case{"late",
                  [&](EarlyChange& price) {
                      world.RunFor(11);
                      EXPECT_EQ(gems(), 100u);
                      price.Settle();
                  },
                  60},
             Case{"in another session",
                  [&](EarlyChange& price) {
                      player.Initialize(Session(0, 100), true);
                      price.Settle();
                  },
                  60},
         }) {
        SCOPED_TRACE(how);
        player.Initialize(Session(0, 100), true);
        EarlyChange price(CostData::HardCurrency, -40);
        EXPECT_EQ(gems(), 60u);
        end(price);
        EXPECT_EQ(gems(), left);
    }
    player.Initialize(Session(0, 10), true);
    EarlyChange(CostData::HardCurrency, -40);
    EXPECT_EQ(gems(), 10u) << "there was less to take";
}

TEST_F(Player, HandsProductsToTheirOwners) {
    testing::NiceMock<Boxes> boxes;
    testing::NiceMock<Clubs> clubs;
    Register<IBoxOwner>(&boxes);
    Register<IClubOwner>(&clubs);
    EXPECT_CALL(boxes, ResetBoxes);
    EXPECT_CALL(boxes, AddBoxes(3100, 2));
    EXPECT_CALL(clubs, UpdateClubQuantity(600, 3, 12));
    golf::session_state session = Session();
    session.products = {{600, 3, {}}, {6100, 12, {}}, {3100, 2, {}}, {88001, 5, {}}, {12, 1, {}}, {12, 9, {}}, {99990, 4, {}}};
    player.Initialize(session, true);
    const UserProducts& products = *player.UserProducts;
    EXPECT_EQ(products.GetFreeTicketsAmount(88001), 5);
    EXPECT_EQ(products.GetProductInfo(12)->quantity, 1);
    EXPECT_EQ(products.GetLuckyShotsOwned(), 4);
    EXPECT_FALSE(products.IsProductOwned(3100) || products.IsProductOwned(6100));
}

TEST_F(Player, MarksWhatIsNewUntilItIsLookedAt) {
    testing::StrictMock<Items> items;
    testing::NiceMock<Clubs> clubs;
    Register<IItemOwner>(&items);
    Register<IClubOwner>(&clubs);
    player.Initialize(Session(), true);
    {
        const testing::InSequence order;
        EXPECT_CALL(items, UpdateFoundOrderOfItem(12, 1));
        EXPECT_CALL(items, EquipBallItem(12));
        EXPECT_CALL(items, UpdateFoundOrderOfItem(7, 2));
    }
    player.UserProducts->UpdateProduct(12, golf::user_info_update::product, 1, true);
    player.UserProducts->UpdateProduct(12, golf::user_info_update::product, 2, true);
    player.UserProducts->UpdateProduct(7, golf::user_info_update::product, 1, false);
    EXPECT_EQ(player.UserProducts->SetupNewItemsString(), "12,7");

    EXPECT_CALL(clubs, UpdateClubQuantity(600, 1, 4));
    player.UserProducts->UpdateProduct(6100, golf::user_info_update::product, 4, false);
    EXPECT_TRUE(player.UserProducts->IsNewItem(600));

    golf::session_state next = Session();
    next.products = {{12, 1, {}}, {7, 1, {}}};
    player.Initialize(next, true);
    EXPECT_EQ(player.UserProducts->GetNewItemsList(), (std::vector{12, 7, 600})) << "forgotten between sessions";
    EXPECT_TRUE(player.UserProducts->GetProductInfo(7)->isNew);
    player.UserProducts->UpdateNewItems(7);
    EXPECT_FALSE(player.UserProducts->GetProductInfo(7)->isNew);
    player.UserProducts->FreeNewItems();
    EXPECT_EQ(Settings::Player().GetText("anna__new_items_"), "-1");
}

TEST_F(Player, SeesLoginPrizesOnlyWhenCollected) {
    testing::NiceMock<Boxes> boxes;
    Register<IBoxOwner>(&boxes);
    golf::session_state session = Session(10'500, 100);
    golf::user_info_update coins;
    coins.type = golf::user_info_update::coins;
    coins.delta_amount = 500;
    session.facebook_login_bonus.Make().prize = coins;
    session.facebook_referral_rewards = {{"a", "Ada", 100, {}}, {"b", "Ben", 250, {}}};

    player.Initialize(session, true);
    world.RunFrame();
    EXPECT_EQ(player.CurrenciesData->SoftCurrency, 10'500u) << "guests get no prizes";
    EXPECT_FALSE(player.FacebookLoginPrize.IsAvailable || player.FacebookReferralPrize.IsAvailable);

    player.LoginData.realm = golf::create_session::facebook;
    player.Initialize(session, true);
    EXPECT_EQ(player.CurrenciesData->SoftCurrency, 10'150u);
    world.RunFrame();
    world.RunFrame();
    EXPECT_EQ(player.CurrenciesData->SoftCurrency, 9'650u);
    EXPECT_EQ(player.FacebookLoginPrize.productId, 8000);
    EXPECT_EQ(player.FacebookReferralPrize.RewardInfos[1].UserDetails.DisplayName, "Ben");

    golf::user_info_update box;
    box.type = golf::user_info_update::chest;
    box.product_id = 3101;
    session.facebook_login_bonus.Make().prize = box;
    session.facebook_login_bonus.Make().items_won = {
        {8000, 200, 0, golf::item_won::none, {}}, {8001, 5, 0, golf::item_won::none, {}}, {6100, 9, 0, golf::item_won::none, {}}};
    session.facebook_referral_rewards.clear();
    player.Initialize(session, true);
    world.RunFrame();
    EXPECT_EQ(player.CurrenciesData->SoftCurrency, 10'300u);
    EXPECT_EQ(player.CurrenciesData->HardCurrency, 95u);
}

TEST_F(Player, ClimbsTheStepsOfATier) {
    const HandlersFor handlers(
        R"({"playerMatchesList": [{"id": 1, "terrainType": "Sand", "tierGameplay": "standard", "feeAlternatives": 1, "prizeAlternatives": 1, "unlockDifficulty": "3,5"},
        {"id": 2, "terrainType": "Sand", "tierGameplay": "rush", "feeAlternatives": 1, "prizeAlternatives": 1, "levelLockForTrophies": 4, "scrollIdx": 5, "unlockDifficulty": "2"},
        {"id": 3, "terrainType": "Sand", "tierGameplay": "standard", "feeAlternatives": 1, "prizeAlternatives": 1, "levelLockForTrophies": 4, "scrollIdx": 2}]})");
    const TierConfig& tier = *handlers.TiersConfigs->GetTierConfig(1);
    player.SetMatchesStatus(R"({"1":[3,1],"2":[1],"77":[]})");
    EXPECT_EQ(player.MatchesStatus, (std::map<int, std::vector<int>>{{1, {3, 1}}, {2, {1}}, {77, {}}}));
    EXPECT_EQ(player.TiersMaxRank[1], 1);
    player.AddMatchWonForTier(tier);
    EXPECT_EQ(player.MatchesStatus[1], (std::vector{3, 2}));
    player.SetMatchesStatus(R"({"1":[3,5]})");
    EXPECT_EQ(player.TiersMaxRank, (std::map<int, int>{{1, 1}, {2, 0}}));
    player.SetMatchesStatus("]{nonsense:::[1,,99999999999");
    player.SetMatchesStatus("");
    EXPECT_TRUE(player.MatchesStatus.empty());

    golf::session_state session = Session();
    session.tiers_status = {{1, golf::tier_status::completed, {}}, {2, golf::tier_status::locked, {}}};
    player.Initialize(session, true);
    EXPECT_FALSE(player.TiersData->IsTierLocked(1));
    EXPECT_TRUE(player.TiersData->IsTierLocked(2) && player.TiersData->IsTierLocked(99));
    player.TiersData->UnlockNewTiersForLevelIfPossible(4);
    EXPECT_FALSE(player.TiersData->IsTierLocked(2));
    EXPECT_EQ(player.TiersData->GetFirstUnlockedTierId(GameplayTypes::rush), 2);
    EXPECT_EQ(TiersData::GetOrderedUnlockedConfigTierListByLevel(4).at(0)->ID, 3);
}

TEST(CoreUserDetails, ShowsNamesWithoutTheirNumber) {
    EXPECT_EQ(CoreUserDetails::BuildFirstName("Anna Berg_4711"), "Anna Berg_4711") << "no configuration tells the separator yet";
    const HandlersFor handlers("{}");
    struct Case {
        const char *raw, *name, *first;
    };
    for (auto [raw, name, first] :
         {Case{"Anna Berg_4711", "Anna Berg", "Anna"}, Case{"Guest_12", "Guest_12", "Guest_12"}, Case{"Player_7", "Player_7", "Player_7"},
          Case{"Zoë", "Zoë", "Zoë"}, Case{"a_b_c", "a_b", "a"}, Case{"", "", ""}}) {
        const CoreUserDetails details("id", raw, 0);
        EXPECT_EQ(details.DisplayName, name);
        EXPECT_EQ(details.DisplayFirstName, first);
    }
    EXPECT_EQ(CoreUserDetails("id", "a_b_c", 0).Clone().DisplayName, "a");
}

TEST_F(Player, TellsWhenTheLevelChanges) {
    player.Initialize(Session(), true);
    std::vector<int> levels;
    player.ActivityDetails->OnLevelChanged.Do(&player, [&](int level) { levels.push_back(level); });
    golf::user_data profile;
    profile.user_id = "somebody";
    profile.level = 9;
    player.OnUserInfoResponse(profile);
    profile.user_id = "anna";
    player.OnUserInfoResponse(profile);
    player.OnUserInfoResponse(profile);
    player.ActivityDetails->DecreaseLevel();
    player.ActivityDetails->IncreaseLevel();
    EXPECT_EQ(levels, (std::vector{9, 9}));
}

TEST(UserFriends, FollowsThePresenceOfFriends) {
    UserFriends friends;
    std::vector<int> counts;
    Tracked listener;
    friends.OnFriendsOnlineCountChanged.Do(&listener, [&](int count) { counts.push_back(count); });
    golf::friend_info ada, ben;
    ada.user_id = "ada", ada.is_online = true;
    ben.user_id = "ben", ben.public_room_details.Make().room_pid = "room";
    friends.OnFriendsListReceived({ada, ben, golf::friend_info()});
    friends.OnFriendOnlineReceived("nobody");
    friends.OnFriendOnlineReceived("ada");
    friends.OnRecentlyOnlineFriendsReceived({CoreUserDetails("ben", "", 0), CoreUserDetails("ada", "", 0)});
    EXPECT_FALSE(friends.GetFriendData("ben")->StatusDetails.roomDetails);
    EXPECT_TRUE(friends.IsOnline("ada"));
    friends.OnFriendOnlineReceived("ben");
    friends.OnFriendOfflineReceived("ada");
    EXPECT_EQ(counts, (std::vector{1, 1, 2, 1}));
    EXPECT_EQ(friends.OnlineFriends().at(0)->CoreDetails.Id, "ben");
    EXPECT_FALSE(friends.AllFriends().at(2)->StatusDetails.IsInSameDataCenter);

    golf::gift_action action;
    action.other_party.Make().user_id = "ada";
    action.other_party.Make().display_name = "Ada L";
    action.amount = 20;
    const GiftData gift = GiftData::CreateOnNewGiftReceived(action, friends, "me");
    EXPECT_EQ(gift.FacebookId, "me");
    EXPECT_FALSE(gift.IsValid()) << "the friend's own name is empty";
    EXPECT_TRUE(GiftData::CreateOnNewGiftRequestReceived(action, UserFriends()).IsValid());
}
