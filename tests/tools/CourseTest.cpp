#include <regex>

#include "TestWorld.h"
#include "content/packs/PackFiles.h"
#include "engine/data/Log.h"
#include "engine/objects/Layers.h"
#include "engine/objects/Layout.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/storage/Files.h"

namespace {

constexpr float radius = 0.1f;

/// The scene of a hole, with balls that know nothing of golf.
class LoadedHole {
public:
    explicit LoadedHole(const std::string& name) {
        Files::SetGameFolder(ASSETS);
        Layers::Define(8, "Ground");
        Layers::Define(9, "Environment");
        for (const char* folder : {"/objects", "/courses"}) Layout::AddFolder(ASSETS + std::string(folder));
        LogCapture quiet;  // the rules of the game are not part of this test
        PackFiles::AddUnpackedCourses();
        Scenes::LoadNow(name);
        hole = world.world.Find(name);
    }
    ~LoadedHole() { Layout::ForgetAll(); }

    RigidBody& Ball(const Vector3& position) {
        SceneObject& object = SceneObject::Create("Ball");
        object.SetPosition(position);
        RigidBody& body = object.Add<RigidBody>();
        body.freezeRotation = true;
        body.continuous = true;
        object.Add<SphereCollider>().SetRadius(radius);
        return body;
    }

    Vector3 PlaceOf(const char* name) const { return hole->FindDeep(name)->Position(); }

    TestWorld world;
    SceneObject* hole = nullptr;
};

std::vector<std::string> Holes() {
    std::vector<std::string> holes;
    for (const char* folder : {ASSETS "/courses", ASSETS "/../lands/courses"})
        for (const std::string& file : Files::List(folder))
            if (file.ends_with(".mesh")) holes.push_back(file.substr(0, file.size() - 5));
    return holes;
}

}  // namespace

TEST(Courses, CanBePlayedFromEveryTeeToTheCup) {
    const std::vector<std::string> holes = Holes();
    EXPECT_GE(holes.size(), 12u);
    for (const std::string& name : holes) {
        SCOPED_TRACE(name);
        LoadedHole test(name);
        ASSERT_TRUE(test.hole);
        for (const char* tee : {"SP_01", "SP_02", "SP_03", "SP_04", "SP_05", "SP_06"}) {
            const Vector3 place = test.PlaceOf(tee);
            const RayHit hit =
                Physics::Raycast({place + Vector3::up * 100, -Vector3::up}, Physics::unlimited, Layers::Mask("Ground"), Triggers::Ignore);
            ASSERT_TRUE(hit) << tee;
            EXPECT_EQ(hit.collider->Object().tag, "Grass") << tee;
            EXPECT_NEAR(hit.point.y, place.y, 0.05f) << tee;
        }

        const Vector3 tee = test.PlaceOf("SP_02"), cup = test.PlaceOf("FlagPlaceholder");
        const RigidBody& onTee = test.Ball(tee + Vector3{0, 0.3f, 0});
        const RigidBody& overCup = test.Ball(cup + Vector3{0.06f, 0.3f, 0.04f});
        const RigidBody& besideCup = test.Ball(cup + Vector3{0.42f, 0.3f, 0});
        test.world.RunFor(1.5);
        EXPECT_NEAR(onTee.Position().y, tee.y + radius, 0.05f);
        EXPECT_LT(overCup.Position().y, cup.y - radius) << "the cup lets no ball in";
        EXPECT_NEAR(besideCup.Position().y, cup.y + radius, 0.03f) << "the green has a gap beside the cup";
    }
}

/// Pictures and sounds that the configuration names, and that nobody would miss before a player does.
TEST(Assets, HaveWhatTheConfigurationNames) {
    const std::string configuration = Files::Read(ASSETS "/config/GameConfiguration.json").value_or("");
    const std::string atlas = Files::Read(ASSETS "/sprites/atlas.txt").value_or("");
    const std::regex name(R"re("(image|languageIcon|ambienceSoundName|Internal\w+SpriteName)": \{"_value": "(\w+)"\})re");
    int found = 0;
    for (std::sregex_iterator match(configuration.begin(), configuration.end(), name), end; match != end; ++match, ++found) {
        const std::string wanted = (*match)[2];
        if ((*match)[1] == "ambienceSoundName")
            EXPECT_TRUE(Files::Exists(ASSETS "/sounds/" + wanted + ".wav")) << wanted;
        else
            EXPECT_NE(atlas.find("\nsprite " + wanted + " "), std::string::npos) << wanted;
    }
    EXPECT_GT(found, 50);
}
