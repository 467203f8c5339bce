#include <list>

#include "config/document/ConfigurationParser.h"
#include "content/downloads/PackAssets.h"
#include "content/packs/Pack.h"
#include "customization/Wardrobe.h"
#include "customization/looks/CharacterCustomizationModelSO.h"
#include "engine/data/Json.h"
#include "engine/picture/MeshRenderer.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "protocol/Match.h"

namespace {

using Ids = std::vector<int>;
using Slot = CustomizationSlotId;

TEST(Catalogue, HasALookAndAPictureForEveryItem) {
    Wardrobe world;
    for (const CustomizationItemData& item : world.catalogue->GetAllItems()) {
        if (item.Config->IsInPack()) continue;
        EXPECT_TRUE(item.HasLooks()) << item.Config->Tag;
        EXPECT_NE(item.Icon(), nullptr) << item.Config->Tag;
        const std::string effect = item.OtherModel ? item.OtherModel->apparence : "";
        EXPECT_TRUE(effect.empty() || Layout::Load(effect)) << item.Config->Tag;
    }
}

TEST(Catalogue, SortsWhatIsWornBeforeWhatIsOwned) {
    Wardrobe world;
    world.Own(21);
    world.Own(3);
    auto value = [&](int id) { return world.catalogue->GetCustomizationItem(id)->GetUISortingValue(); };
    EXPECT_GT(value(0), value(21)) << "worn";
    EXPECT_GT(value(21), value(3)) << "rarer";
    EXPECT_GT(value(3), value(4)) << "not owned";
}

TEST(Catalogue, AnswersWhatIsAskedOfIt) {
    Wardrobe world;
    world.Own(6);
    const CharacterCustomizationManager& catalogue = *world.catalogue;
    constexpr int inAPack = 25, alsoInIt = 26, elsewhere = 1011, unknown = 499;
    EXPECT_TRUE(catalogue.IsExternalCustomizationItemReady(6));
    EXPECT_FALSE(catalogue.IsExternalCustomizationItemReady(inAPack));
    EXPECT_FALSE(catalogue.IsExternalCustomizationItemReady(unknown));
    EXPECT_EQ(catalogue.GetCustomizationItemsAssetBundlePacks({0, elsewhere, inAPack, alsoInIt, unknown}),
              (std::vector<std::string>{"trails_2", "balls_1"}));

    const auto count = [&](const ItemFilter& filter) { return catalogue.GetFilteredItems(EquipmentUIGroups::skins, filter).size(); };
    const size_t all = count({});
    EXPECT_EQ(count({.character = FilterBall, .considerFoundInBags = true}), all - 6) << "six are prizes of their own";
    EXPECT_EQ(count({.character = FilterClub}), 0u);
    EXPECT_EQ(count({.ownedByPlayer = true}), 2u);
    EXPECT_LT(count({.includeNotLoaded = false}), all);
    const auto sorted = catalogue.GetFilteredItems(EquipmentUIGroups::clubs, {.sortByUIOrder = true});
    for (size_t i = 1; i < sorted.size(); i++) EXPECT_GE(sorted[i - 1]->Config->SortingOrderInUi, sorted[i]->Config->SortingOrderInUi);
    EXPECT_EQ(catalogue.GetOwnedFilteredItemsCount(EquipmentUIGroups::skins), 2);
    EXPECT_EQ(catalogue.GetOwnedFilteredClubsCount(), 1) << "one for each open terrain";

    const auto chances = BotOutfitChances::Of({.BotEquipChance = "80;5:0.25;much", .ChanceTempChanges = "5:0.5;6;7:-0.5"});
    EXPECT_EQ(chances.BotEquipChance, 80);
    EXPECT_EQ(chances.BotEquipChanceByLevel, (std::map<int, float>{{5, 0.25f}}));
    EXPECT_EQ(chances.ChanceTempChanges, (std::map<int, float>{{5, 0.5f}, {7, -0.5f}}));
}

// What the rules make of a ball that wears 0, 1000 and 1500
TEST(Equipment, KeepsOneItemOfEachKind) {
    Wardrobe world;
    struct Case {
        const char* what;
        std::function<void()> change;
        Ids worn;
    };
    for (const Case& one :
         {Case{"at first", [] {}, {0, 1000, 1500}},
          Case{"another skin", [&] { EXPECT_TRUE(world.worn->Equip(Slot::BallItems, 6)); }, {1000, 1500, 6}},
          Case{"again", [&] { EXPECT_FALSE(world.worn->Equip(Slot::BallItems, 6)); }, {1000, 1500, 6}},
          Case{"without a skin: the plain one", [&] { EXPECT_TRUE(world.worn->Unequip(Slot::BallItems, 6)); }, {1000, 1500, 0}},
          Case{"a club", [&] { EXPECT_FALSE(world.worn->Equip(Slot::BallItems, 500)); }, {1000, 1500, 0}},
          Case{"nothing that exists", [&] { EXPECT_FALSE(world.worn->Equip(Slot::BallItems, 499)); }, {1000, 1500, 0}}}) {
        SCOPED_TRACE(one.what);
        one.change();
        EXPECT_EQ(*CustomizationDataHolder::GetDataList(Slot::BallItems), one.worn);
        EXPECT_EQ(world.ball->GetEquippedItems(), one.worn);
    }
    EXPECT_EQ(world.ball->EquipList({6, 500, 1007, 499}), 2);
    EXPECT_EQ(world.ball->SetEquippedItems({3, 25, 1004, 1500}), 3) << "one isn't here yet";
}

// Things that need each other, and things that can't be worn together
TEST(Equipment, FollowsTheRulesOfTheTypes) {
    Wardrobe world;
    const auto cell = [](const std::string& name, const std::string& value) { return "\"" + name + "\": {\"_value\": " + value + "}, "; };
    const auto type = [&](int id, const char* criteria, const char* needed, const char* excludedTypes, int fallback) {
        return "{" + cell("id", std::to_string(id)) + cell("typeTag", "\"t" + std::to_string(id) + "\"") + cell("comboCriteria", criteria) +
               cell("neededItemsIds", needed) + cell("excludedTypesIds", excludedTypes) +
               "\"fallBack\": {\"_value\": " + std::to_string(fallback) + "}}";
    };
    std::string items, assets = "<assets>";
    for (auto [id, typeId] : {std::pair{10, 1}, {11, 1}, {20, 2}, {21, 2}, {30, 3}, {40, 4}}) {
        items += (items.empty() ? "{" : ", {") + cell("id", std::to_string(id)) + cell("type", std::to_string(typeId)) +
                 cell("tag", "\"item" + std::to_string(id) + "\"") + cell("rarity", "\"common\"") + cell("defaultItemId", "-1") +
                 "\"characterMask\": {\"_value\": \"Ball\"}}";
        assets += "<CharacterCustomizationModelSO name=\"item" + std::to_string(id) + "\"/>";
    }
    Assets::LoadText(assets + "</assets>", "test");
    const std::string types = type(1, "\"Exclusive\"", "\"\"", "\"\"", 10) + ", " + type(2, "\"Additive\"", "\"30\"", "\"\"", -1) + ", " +
                              type(3, "\"Single\"", "\"20\"", "\"\"", -1) + ", " + type(4, "\"Multiple\"", "\"\"", "\"1,2\"", -1);
    ConfigurationParser::Initialize(std::make_shared<const Json>(
        Json::Parse("{\"customizationList\": [" + items + "], \"customizationItemType\": [" + types + "], \"customizationItemGroup\": []}")
            .value()));
    auto& sheets = ConfigurationHandlers::Current().CustomizationConfigs;
    sheets = std::make_shared<CustomizationDataHandler>();
    sheets->OnConfigFileProcessed();
    world.catalogue->Initialize();

    struct Case {
        int item;
        bool putsOn;
        Ids worn;
    };
    for (const Case& one : {Case{11, true, {11}}, Case{20, true, {11, 30, 20}}, Case{21, true, {11, 30, 20, 21}}, Case{40, true, {30, 40}},
                            Case{11, true, {30, 40, 11}}, Case{40, false, {30, 11}}, Case{11, false, {30, 10}}}) {
        SCOPED_TRACE(std::to_string(one.item) + (one.putsOn ? " on" : " off"));
        EXPECT_TRUE(one.putsOn ? world.ball->Equip(one.item) : world.ball->Unequip(one.item));
        EXPECT_EQ(world.ball->GetEquippedItems(), one.worn);
    }
}

TEST(Equipment, StaysWhenTheCatalogueIsMadeAnew) {
    Wardrobe world;
    world.worn->Equip(Slot::BallItems, 6);
    world.catalogue->Initialize();
    EXPECT_TRUE(world.worn->IsEquipped(Slot::BallItems, 6));
    EXPECT_TRUE(world.worn->IsEquipped(Slot::Clubs, 700));
}

TEST(Equipment, TakesBackOneChange) {
    Wardrobe world;
    const Ids before = world.ball->GetEquippedItems();
    world.worn->SaveTmpState(Slot::BallItems);
    world.worn->Equip(Slot::BallItems, 6);
    world.worn->Equip(Slot::BallItems, 1007);
    world.worn->RestoreSavedTempState(Slot::BallItems);
    EXPECT_EQ(*CustomizationDataHolder::GetDataList(Slot::BallItems), before);

    world.ball->SetTempFallbackDictionary({{CustomizationTypes::Skin, 6}, {99, 7}});
    world.ball->SetTempFallbackDictionary({});
    world.worn->Unequip(Slot::BallItems, 0);
    EXPECT_TRUE(world.worn->IsEquipped(Slot::BallItems, 6)) << "in place of the type's own";
    EXPECT_EQ(CustomizationDataHolder::GetDataFallbacks(Slot::BallItems), (TypeFallbacks{{CustomizationTypes::Skin, 6}}));
}

// What isn't here yet can't be worn; when its pack comes, every ball has a place for it.
TEST(Equipment, WearsWhatComesInPacks) {
    Wardrobe world;
    world.state.equipped_items->ball_items = {25, 1011, 1510};
    world.StartSession();
    SceneObject& stage = *Layout::Create("ballStage");
    world.RunFrame();
    EXPECT_EQ(world.ball->GetEquippedItems(), (Ids{0, 1000, 1500}));
    std::list<PackAssets> packs;
    for (const char* name : {"balls_1", "trails_2", "holes_3"}) {
        const auto pack = Corvalen::ZOAssetBundles::Pack::Open(std::string(ASSETS "/../packs/served/Android_customization/") + name);
        ASSERT_TRUE(pack);
        packs.emplace_back(name, pack);
    }
    world.catalogue->Initialize();
    EXPECT_EQ(world.ball->GetEquippedItems(), (Ids{25, 1011, 1510}));
    EXPECT_TRUE(stage.FindDeep("trail_frost")->IsActive());
    EXPECT_TRUE(stage.FindDeep("BallMesh")->Get<Renderer>()->SharedMaterial()->GetTexture("_MainTex"));
    EXPECT_TRUE(Layout::Load(world.ball->EquippedHoleEffect()->particles));
    for (const CustomizationItemData& item : world.catalogue->GetAllItems()) EXPECT_TRUE(item.Icon()) << item.Config->Tag;
}

TEST(Equipment, ReadsWhatTheServerKeeps) {
    Wardrobe world;
    struct Case {
        Ids server, worn;
    };
    for (const Case& one : {Case{{3, 1004}, {3, 1004, 1500}}, Case{{3}, {3, 1000, 1500}}, Case{{3, 1004, 1505}, {3, 1004, 1505}}}) {
        world.state.equipped_items->ball_items = one.server;
        world.StartSession();
        EXPECT_EQ(*CustomizationDataHolder::GetDataList(Slot::BallItems), one.worn);
    }
    world.state.is_first_login_ever = true;
    world.StartSession();
    EXPECT_EQ(*CustomizationDataHolder::GetDataList(Slot::BallItems), (Ids{0, 1000, 1500}));
}

TEST(Equipment, DressesEveryBallThatShowsIt) {
    Wardrobe world;
    SceneObject& stage = *Layout::Create("ballStage");
    world.RunFrame();
    const auto picture = [&] { return stage.FindDeep("BallMesh")->Get<Renderer>()->SharedMaterial()->GetTexture("_MainTex"); };
    const auto plain = picture();
    world.worn->Equip(Slot::BallItems, 6);
    world.worn->Equip(Slot::BallItems, 1007);
    EXPECT_NE(picture(), plain);
    EXPECT_TRUE(stage.FindDeep("trail_flames")->IsActive());
    stage.SetActive(false);  // as the player's own ball in the menus
    world.worn->Equip(Slot::BallItems, 0);
    world.worn->Equip(Slot::BallItems, 1000);
    EXPECT_EQ(picture(), plain);
    stage.SetActive(true);
    EXPECT_FALSE(stage.FindDeep("trail_flames")->IsActive());

    constexpr int diamond = 22, golden = 23;
    for (auto [skin, glitters] : {std::pair{diamond, true}, {golden, true}, {0, false}}) {
        world.worn->Equip(Slot::BallItems, skin);
        EXPECT_EQ(stage.FindDeep("ballGlitter")->IsActive(), glitters) << skin;
    }
}

TEST(Equipment, DressesTheOthersOfAMatch) {
    Wardrobe world;
    SceneObject& object = SceneObject::Create("Match");
    auto& outfits = object.Add<GolfOpponentsCustomizationManager>();
    Match& match = object.Add<Match>();
    match.GolfPlayerTemplate = "golfPlayer";
    match.ThePlayer = Layout::Create("golfPlayer")->Get<GolfPlayer>();
    golf::golf_player message;
    message.id = 2;
    message.user_id = message.display_name = "Kim";
    CustomizationDataHolder::ClearOpponentsData();
    CustomizationDataHolder::ReadOpponentDataFromServer(2, {.clubs = {502}, .ball_items = {16, 1009, 1505}});
    GolfPlayer& opponent = match.AddPlayer(message);
    outfits.OpponentDataArrived();
    EXPECT_EQ(opponent.Get<CharacterCustomizationHandler>()->GetEquippedItems(), (Ids{16, 1009, 1505}));
    EXPECT_EQ(opponent.Get<IOutfit>()->EquippedHoleEffect()->particles, "holeFireworks");
    EXPECT_TRUE(opponent.Object().FindDeep("trail_comet")->IsActiveSelf());
    world.catalogue->Initialize();
    EXPECT_TRUE(opponent.Get<CharacterCustomizationHandler>()->IsEquipped(16)) << "a pack came";

    const SceneObject& club = *opponent.Object().FindDeep("ClubMesh");
    world.RunFrame();
    opponent.Shot.Raise();
    world.RunFrame();
    EXPECT_TRUE(club.IsActive());
    EXPECT_EQ(club.Get<MeshRenderer>()->GetMesh(), Mesh::Load("clubs/club_fox_tail.mesh"));
    world.RunFor(1);
    EXPECT_FALSE(club.IsActive()) << "it has swung";
}

}  // namespace
