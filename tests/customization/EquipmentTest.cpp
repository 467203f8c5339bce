#include "customization/Wardrobe.h"
#include "customization/looks/CharacterCustomizationModelSO.h"

namespace {

using Ids = std::vector<int>;
using Slot = CustomizationSlotId;

TEST(Catalogue, HasALookAndAPictureForEveryItem) {
    Wardrobe world;
    EXPECT_EQ(world.catalogue->GetAllItems().size(), 81u);
    for (const CustomizationItemData& item : world.catalogue->GetAllItems()) {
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

// What the rules make of a ball that wears 0, 1000 and 1500
TEST(Equipment, KeepsOneItemOfEachKind) {
    Wardrobe world;
    struct Case { const char* what; std::function<void()> change; Ids worn; };
    for (const Case& one : {Case{"at first", [] {}, {0, 1000, 1500}},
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
}

TEST(Equipment, StaysWhenTheCatalogueIsMadeAnew) {
    Wardrobe world;
    world.worn->Equip(Slot::BallItems, 6);
    world.catalogue->Initialize();
    EXPECT_TRUE(world.worn->IsEquipped(Slot::BallItems, 6));
    EXPECT_TRUE(world.worn->IsEquipped(Slot::Clubs, 700));
}

TEST(Equipment, ReadsWhatTheServerKeeps) {
    Wardrobe world;
    struct Case { Ids server, worn; };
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
    world.worn->Equip(Slot::BallItems, 0);
    world.worn->Equip(Slot::BallItems, 1000);
    EXPECT_EQ(picture(), plain);
    EXPECT_FALSE(stage.FindDeep("trail_flames")->IsActive());
}

}  // namespace
