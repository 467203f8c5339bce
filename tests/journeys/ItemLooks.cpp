// Everything that can be worn, side by side on the grass: pictures for those who make it.
//
//     LOOK=1 journeys --gtest_filter=ItemLooks*
#include <gtest/gtest.h>

#include <cstdlib>
#include <list>

#include "content/downloads/PackAssets.h"
#include "content/packs/Pack.h"
#include "customization/equipment/CharacterCustomizationHandler.h"
#include "customization/looks/CharacterCustomizationModelSO.h"
#include "customization/looks/ClubModel.h"
#include "engine/canvas/Canvas.h"
#include "engine/device/Screen.h"
#include "engine/objects/Fault.h"
#include "engine/objects/Layout.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Picture.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/time/Clocks.h"
#include "game/Game.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "matchview/camera/CameraManager.h"

namespace {

class ItemLooks : public testing::Test {
protected:
    ItemLooks() {
        if (!std::getenv("LOOK")) return;
        Faults::Handle([](const std::string& fault) { ADD_FAILURE() << fault; });
        game = std::make_unique<Game>(Game::Options{.show = Game::Show::Nothing,
                                                    .width = 1280,
                                                    .height = 720,
                                                    .assets = ASSETS,
                                                    .playerFolder = folder.Path(),
                                                    .course = "forest_practice"});
        Pass(2);
        for (const char* name : {"balls_1", "trails_2", "holes_3"})
            if (const auto pack =
                    Corvalen::ZOAssetBundles::Pack::Open(std::string(ASSETS "/../packs/served/Android_customization/") + name))
                packs.emplace_back(name, pack);
        CharacterCustomizationManager::Instance()->Initialize();
        InputsManager::Instance()->SetInputEnabled(false);
        ground = Match::Instance()->ThePlayer->BallRigidbody().Position() + Vector3{0, -0.1f, 0};
        Match::Instance()->ThePlayer->Object().SetActive(false);
        eye = CameraManager::Instance()->MainCamera;
        for (const auto& scene : game->TheWorld().Scenes())
            for (SceneObject* root : scene->Roots())
                if (root->GetInChildren<Canvas>()) root->SetActive(false);
    }
    ~ItemLooks() override {
        packs.clear();
        game.reset();
        Picture::DrawNothing();
        Faults::Handle({});
    }

    void Pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
            clocks.Advance(1.0 / 60);
            game->RunFrameNow();
        }
    }
    /// Around this place, from so far behind and above.
    void Film(const std::string& name, const Vector3& from, float tilt) {
        eye->Object().SetPosition(ground + from);
        eye->Object().SetRotation(Quaternion::Euler({tilt, 0, 0}));
        if (!Picture::DrawOffscreen(Screen::Width(), Screen::Height())) return;
        Pass(0.04);
        Picture::Capture(PICTURES "/items_" + name + ".png");
        Picture::DrawNothing();
    }
    std::vector<const CustomizationItemData*> Items(EquipmentUIGroups group) const {
        return CharacterCustomizationManager::Instance()->GetFilteredItems(group);
    }
    Vector3 Place(size_t index, size_t columns, Vector2 gaps) const {
        const float column = static_cast<float>(index % columns) - static_cast<float>(columns - 1) / 2;
        return ground + Vector3{column * gaps.x, 0, static_cast<float>(index / columns) * gaps.y};
    }
    /// A ball that wears this.
    static SceneObject& Ball(int item, const Vector3& place) {
        SceneObject& ball = SceneObject::Create("ball");
        SceneObject& mesh = SceneObject::Create("BallMesh", &ball);
        mesh.SetLocalScale(Vector3{0.2f, 0.2f, 0.2f});
        mesh.Add<MeshRenderer>().SetMesh(Mesh::Load("sphere"));
        mesh.Get<MeshRenderer>()->SetSharedMaterial(Material::Find("ball"));
        Layout::Create("ballTrails", &ball);
        ball.SetPosition(place + Vector3{0, 0.1f, 0});
        ball.Add<CharacterCustomizationHandler>().SetEquippedItems({item});
        return ball;
    }

    TemporaryPlayerFolder folder;
    ManualClocks clocks;
    std::unique_ptr<Game> game;
    std::list<PackAssets> packs;
    Vector3 ground;
    Ref<Camera> eye;
};

TEST_F(ItemLooks, InPlay) {
    if (!game) GTEST_SKIP() << "only for those who look";
    std::vector<SceneObject*> shown;
    const auto clear = [&] {
        for (SceneObject* object : std::exchange(shown, {})) object->Destroy();
        Pass(0.05);
    };
    for (const CustomizationItemData* item : Items(EquipmentUIGroups::skins))
        shown.push_back(&Ball(item->ID(), Place(shown.size(), 8, {0.42f, 0.5f})));
    Pass(1);  // some glitter
    Film("balls", {0, 1.25f, -1}, 38);
    clear();

    for (const CustomizationItemData* item : Items(EquipmentUIGroups::ballTrail))
        shown.push_back(&Ball(item->ID(), Place(shown.size(), 1, {0, 0.62f}) - Vector3{3, 0, 0}));
    for (int i = 0; i < 60; i++) {
        for (SceneObject* ball : shown) ball->SetPosition(ball->Position() + Vector3{0.075f, 0, 0});
        Pass(0.01);
    }
    Film("trails", {0, 4.6f, -0.4f}, 46);
    clear();

    for (const CustomizationItemData* item : Items(EquipmentUIGroups::clubs)) {
        SceneObject& club = SceneObject::Create("club");
        ClubModel::Wear(club.Add<MeshRenderer>(), item->Config->Tag);
        club.SetPosition(Place(shown.size(), 10, {0.52f, 0.9f}));
        shown.push_back(&club);
    }
    Film("clubs", {0, 2.3f, -2.6f}, 32);
    Film("clubs_near", {0, 0.35f, -0.9f}, 8);
    clear();

    for (const CustomizationItemData* item : Items(EquipmentUIGroups::holeEffect)) {
        SceneObject* effect = item->OtherModel ? Layout::Create(item->OtherModel->apparence) : nullptr;
        if (!effect) continue;
        effect->SetPosition(Place(shown.size(), 4, {3.4f, 4}));
        shown.push_back(effect);
    }
    Pass(0.9);
    Film("holes", {0, 4.4f, -7}, 18);
}

}  // namespace
