/*
 * Runs the physics through whole scenes and compares motion, contacts, triggers and queries with
 * values worked out by hand. The fixture builds balls, a triangle ground and simple colliders, and
 * Steps advances the world by frames of one fixed length. Each ball carries a Witness that writes
 * down the callbacks it gets and can answer a contact from inside the callback. Tests change
 * bodies between steps, then read positions, velocities or the Witness. Many loops destroy their
 * ball at the end so that the next case starts with a clear course.
 */
#include <cmath>
#include <functional>

#include "TestWorld.h"
#include "engine/data/Log.h"
#include "engine/objects/Layers.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"

/// Notes everything that it is told, and may answer a contact.
class Witness final : public Component, public ContactReceiver, public TriggerReceiver {
public:
    void OnContactBegin(const Contact& contact) override {
        heard += "begin " + contact.other.ObjectName() + "; ";
        // A copy, because tests read it long after the callback has returned. It is null until the
        // first contact.
        last = std::make_shared<Contact>(contact);
        // Runs inside the callback, so a test can read or change the body while the contact is
        // being reported.
        if (answer) answer(contact);
    }
    void OnContactStay(const Contact&) override { stays++; }
    void OnTriggerEnter(Collider& other) override { heard += "enter " + other.ObjectName() + "; "; }
    void OnTriggerStay(Collider&) override { stays++; }
    void OnTriggerExit(Collider& other) override { heard += "exit " + other.ObjectName() + "; "; }

    // Empties the record as well, so the next check sees just what was reported since this one.
    std::string TakeHeard() { return std::exchange(heard, {}); }

    std::string heard;
    int stays = 0;
    std::shared_ptr<Contact> last;
    std::function<void(const Contact&)> answer;
};

REGISTER(Witness) {}

namespace {

constexpr float radius = 0.1f;
// The expectations multiply by this length, as in 5 * step = 0.1 units for a speed of 5. They hold
// because a frame of this length makes one physics step.
constexpr float step = 0.02f;

class PhysicsTest : public testing::Test {
protected:
    PhysicsMaterial& Material(const char* name, float friction, float bounciness) {
        auto& material = Assets::Create<PhysicsMaterial>(name);
        material.friction = friction;
        material.bounciness = bounciness;
        // With both materials on Minimum, a smooth ball on bouncy ground gets friction min(0, 0.6)
        // = 0 and bounciness min(1, 0.5) = 0.5. It slides without slowing down and returns with
        // half its speed.
        material.frictionMix = material.bounceMix = MaterialMix::Minimum;
        return material;
    }

    RigidBody& Ball(const Vector3& position, const char* name = "Ball") {
        SceneObject& object = SceneObject::Create(name);
        object.SetPosition(position);
        auto& body = object.Add<RigidBody>();
        body.continuous = true;
        // A ball slides unless a test allows it to turn.
        body.freezeRotation = true;
        auto& collider = object.Add<SphereCollider>();
        collider.SetRadius(radius);
        collider.material = &smooth;
        object.Add<Witness>();
        return body;
    }

    /// A square of triangles whose diagonals change direction, `size` wide, cells of one unit, centred at the origin.
    MeshCollider& Ground(int size = 40, float height = 0) {
        // Row by row, size + 1 points in each. A size of 40 gives 41 * 41 points from -20 to 20 on
        // both axes.
        std::vector<Vector3> points;
        std::vector<int> indices;
        for (int z = 0; z <= size; z++)
            for (int x = 0; x <= size; x++) points.emplace_back(x - size / 2.0f, height, z - size / 2.0f);
        for (int z = 0; z < size; z++)
            for (int x = 0; x < size; x++) {
                // The corners of one cell. For size 40, x = 1 and z = 0 they are a = 1, b = 2, c =
                // 42 and d = 43. The sum of x and z is odd there, so the triangles 1, 42, 2 and 2,
                // 42, 43 share the diagonal from b to c; the neighbouring cells are split from a
                // to d. Every triangle is wound to face up, which matters because a ray from below
                // passes through.
                int a = z * (size + 1) + x, b = a + 1, c = a + size + 1, d = c + 1;
                if ((x + z) % 2)
                    indices.insert(indices.end(), {a, c, b, b, c, d});
                else
                    indices.insert(indices.end(), {a, c, d, a, d, b});
            }
        SceneObject& object = SceneObject::Create("Ground");
        auto& mesh = object.Add<MeshCollider>();
        mesh.SetTriangles(points, indices);
        mesh.material = &bouncy;
        return mesh;
    }

    // Adds no RigidBody, so what it places stays where it is until a test moves it.
    template <typename T>
    T& Place(const char* name, const Vector3& position, bool trigger = false) {
        SceneObject& object = SceneObject::Create(name);
        object.SetPosition(position);
        auto& collider = object.Add<T>();
        collider.SetTrigger(trigger);
        return collider;
    }

    void Steps(int count) {
        for (int i = 0; i < count; i++) test.RunFrame(step);
    }
    // Needs a body whose object has a Witness, as those made by Ball do; otherwise it dereferences
    // null.
    Witness& On(RigidBody& body) { return *body.Get<Witness>(); }

    // The body of the destructor runs before the members are destroyed, so the assets are unloaded
    // while the world still exists.
    ~PhysicsTest() override { Assets::UnloadAll(); }

    // Must stay above the materials: members are initialised in the order of declaration, and the
    // two below create assets, which needs the world first.
    TestWorld test;
    PhysicsMaterial& smooth = Material("smooth", 0, 1);
    PhysicsMaterial& bouncy = Material("bouncy", 0.6f, 0.5f);
};

TEST_F(PhysicsTest, BallRollsStraightOverTheSeamsOfAMesh) {
    Ground();
    for (bool turns : {false, true}) {
        SCOPED_TRACE(turns ? "turning" : "sliding");
        // Starts just beside a grid corner and heads off at a slant, so that it crosses cell
        // borders and diagonals of both directions.
        RigidBody& ball = Ball({-5.03f, radius, -4.98f});
        ball.freezeRotation = !turns;
        // Smooth has no friction, which would leave a ball that may turn sliding. With bouncy on
        // both sides the friction is 0.6 and it rolls.
        if (turns) ball.Get<SphereCollider>()->material = &bouncy;
        Steps(2);
        Vector3 start = ball.Position(), direction = Vector3(3, 0, 1).Normalized();
        ball.SetVelocity(direction * 7);
        float highest = 0, aside = 0, lowest = 1;
        for (int i = 0; Vector3::Distance(start, ball.Position()) < 10; i++) {
            // Ten units at speed 7 take about 72 steps of 0.14, so 200 is reached just by a ball
            // that was held up.
            ASSERT_LT(i, 200) << "it got stuck at " << Vector3::Distance(start, ball.Position());
            Steps(1);
            Vector3 way = ball.Position() - start;
            // The cross product with the unit direction gives the distance from the straight line,
            // whichever side the ball strays to.
            aside = std::max(aside, std::fabs(way.x * direction.z - way.z * direction.x));
            highest = std::max(highest, ball.Position().y);
            lowest = std::min(lowest, ball.Position().y);
            ASSERT_GT(ball.Velocity().Length(), 1);
        }
        EXPECT_LT(aside, 0.001f);
        EXPECT_LT(highest, radius + 0.001f);
        EXPECT_GT(lowest, radius - 0.005f);
        ball.Object().DestroyNow();
    }
}

TEST_F(PhysicsTest, BallBouncesStraightUpFromASeam) {
    Ground();
    RigidBody& ball = Ball({0.5f, 2, 0.5f});  // over a diagonal
    float bounced = 0;
    Vector3 velocityBefore, normal, impulse;
    On(ball).answer = [&](const Contact& contact) {
        // Keeps the values of the first impact; `bounced` also serves as the mark that it has
        // happened.
        if (bounced > 0) return;
        // Inside the callback the body already has its velocity after the bounce. The one before
        // it is found in the contact.
        bounced = ball.Velocity().y;
        velocityBefore = contact.velocityBefore, normal = contact.normal, impulse = contact.impulse;
    };
    Steps(60);
    // The centre falls from 2 to the radius, 1.9 units, which gives about 6.1. Half of it, 3.05,
    // comes back, and the impulse has to stop the fall and add the return: 6.1 * 1.5, about 9.2.
    float impact = std::sqrt(2 * 9.81f * (2 - radius));
    EXPECT_NEAR(bounced, impact / 2, 0.2f);
    EXPECT_NEAR(velocityBefore.y, -impact, 0.4f);
    EXPECT_NEAR(impulse.y, impact * 1.5f, 0.4f) << "its mass is 1";
    EXPECT_GT(normal.y, 0.9999f);
    EXPECT_NEAR(ball.Position().x, 0.5f, 1e-4f);
    EXPECT_NEAR(ball.Position().z, 0.5f, 1e-4f);
}

TEST_F(PhysicsTest, FastBallPassesNoWall) {
    Ground().Object().SetPosition({0, 0, 0});
    auto& wall = Place<BoxCollider>("Wall", {8, 2, 0});
    wall.SetSize({1, 4, 40});
    // A curtain of two triangles without any thickness
    auto& curtain = Place<MeshCollider>("Curtain", {-8, 0, 0});
    // The winding turns the triangles towards the middle, where the balls come from.
    curtain.SetTriangles({{0, 0, -20}, {0, 4, -20}, {0, 4, 20}, {0, 0, 20}}, {0, 1, 2, 0, 2, 3});
    for (float direction : {1.0f, -1.0f})
        for (int i = 0; i < 40; i++) {  // each starts a little farther back, so that steps end everywhere around the wall
            // At speed 40 a step covers 0.8 units. Forty starts 0.021 apart spread over 0.819, a
            // little more than one step, so every phase of a step against the wall occurs. Height
            // and z vary too, to meet different parts of the surfaces.
            RigidBody& ball = Ball({i * 0.021f * direction, radius + (i % 4) * 0.5f, i * 0.3f - 6});
            ball.SetVelocity({40 * direction, 0, 3});
            Steps(25);
            // Multiplying by the direction mirrors the left side, so one limit serves both the
            // wall and the curtain.
            EXPECT_LT(ball.Position().x * direction, 8) << i;
            EXPECT_GT(ball.Position().y, 0) << i;
            ball.Object().DestroyNow();
        }
}

TEST_F(PhysicsTest, FastBallStopsAtTheWallBehindAGentleRise) {
    const float rise = 0.08f;
    for (bool isOneMesh : {false, true}) {
        SCOPED_TRACE(isOneMesh ? "one mesh" : "two things");
        std::vector<Vector3> points{{-5, 0, -5}, {-5, 10 * rise, 5}, {5, 10 * rise, 5}, {5, 0, -5}};
        std::vector<int> indices{0, 1, 2, 0, 2, 3};
        if (isOneMesh) {
            // The same wall as a flat sheet at z = 0 within the slope's own mesh. Here both
            // contacts come from a single collider, while the other run has two.
            points.insert(points.end(), {{-5, -1, 0}, {-5, 2, 0}, {5, 2, 0}, {5, -1, 0}});
            indices.insert(indices.end(), {4, 5, 6, 4, 6, 7});
        }
        SceneObject& slope = SceneObject::Create("Slope");
        slope.Add<MeshCollider>().SetTriangles(points, indices);
        SceneObject& wall = SceneObject::Create("Wall");
        wall.SetPosition({0, 5 * rise, 0});
        if (!isOneMesh) wall.Add<BoxCollider>().SetSize({10, 1, 0.1f});
        for (float start = -0.9f; start < -0.3f; start += 0.05f) {
            // The slope is (z + 5) * rise high, so a start of -0.9 puts the centre at 0.328 + 0.1
            // = 0.428, touching the slope. At speed 32 a step covers 0.64, and the ball can meet
            // slope and wall within one step. The first must not hide the second.
            RigidBody& ball = Ball({0, (start + 5) * rise + radius, start});
            ball.SetVelocity({0, 0, 32});
            Steps(5);
            EXPECT_LT(ball.Position().z, 0) << "from " << start;
            ball.Object().DestroyNow();
        }
        slope.DestroyNow();
        wall.DestroyNow();
    }
}

TEST_F(PhysicsTest, BallFeelsNoEdgeWhereTheGroundIsLevel) {
    // Planks end on a bank that falls away below them, and the turf behind it has dents of a millimetre.
    SceneObject& planks = SceneObject::Create("Planks");
    planks.Add<MeshCollider>().SetTriangles({{-2, 0, -9}, {-2, 0, 0.2f}, {2, 0, 0.2f}, {2, 0, -9}}, {0, 1, 2, 0, 2, 3});
    // The foot of the bank, one unit down. Row 0 joins it to the level of the planks at z = 0,
    // where the planks lie over the turf for another 0.2 units.
    std::vector<Vector3> points{{-2, -1, -1}, {2, -1, -1}};
    std::vector<int> indices;
    for (int row = 0; row < 120; row++) {
        // Heights repeat as 0, -0.001 and -0.002 from row to row, which are 0.07 apart.
        const float height = row == 0 ? 0 : -0.001f * static_cast<float>(row * 7 % 3), along = static_cast<float>(row) * 0.07f;
        points.insert(points.end(), {{-2, height, along}, {2, height, along}});
        // Two points were there before the first row, so 2 * row is the left point of the row
        // before, and a + 2 and a + 3 are the pair just added.
        const int a = 2 * row;
        indices.insert(indices.end(), {a, a + 2, a + 1, a + 1, a + 2, a + 3});
    }
    SceneObject::Create("Turf").Add<MeshCollider>().SetTriangles(points, indices);
    for (float speed : {3.0f, 8.0f, 20.0f})
        for (float start = -1.5f; start < -1; start += 0.07f) {
            RigidBody& ball = Ball({0, radius, start});
            ball.SetVelocity({0, 0, speed});
            float highest = 0;
            while (ball.Position().z < 6 && ball.Velocity().z > 1) {
                Steps(1);
                highest = std::max(highest, ball.Position().y);
            }
            // Three hundredths above rolling height is allowed; more would mean that an edge threw
            // the ball up.
            EXPECT_LT(highest, radius + 0.03f) << speed << " from " << start;
            ball.Object().DestroyNow();
        }
}

TEST_F(PhysicsTest, ComesToRestAndReportsExactlyZero) {
    Ground();
    for (float height : {0.11f, 0.4f, 1.0f, 1.37f, 3.0f, 7.2f, 20.0f}) {
        SCOPED_TRACE(height);
        RigidBody& ball = Ball({0.2f, height, 0.3f});
        float fastest = 0;
        for (int i = 0; i < 500; i++) {
            Steps(1);
            fastest = std::max(fastest, ball.Velocity().Length());
        }
        // The limit is the speed of a free fall from the full height, with 0.3 to spare. A ball
        // that gained energy from bouncing or from being pushed out of the ground would pass it.
        EXPECT_LT(fastest, std::sqrt(2 * 9.81f * height) + 0.3f) << "it never gathers speed on the ground";
        // Compared exactly: a resting ball has to report zero, not a small remainder of gravity.
        EXPECT_EQ(ball.Velocity(), Vector3());
        EXPECT_NEAR(ball.Position().y, radius, 0.002f);
        ball.AddForce({2, 0, 0}, ForceMode::Impulse);
        Steps(1);
        EXPECT_NEAR(ball.Velocity().x, 2, 0.01f) << "a push wakes it";
        ball.Object().DestroyNow();
    }

    auto& table = Place<BoxCollider>("Table", {0, 5, 0});
    RigidBody& ball = Ball({0, 5.7f, 0});
    Steps(100);
    EXPECT_EQ(ball.Velocity(), Vector3());
    // The ball is at rest on the table when it is moved away, so this change alone has to set it
    // falling again.
    table.Object().SetPosition({9, 5, 0});
    Steps(400);
    EXPECT_NEAR(ball.Position().y, radius, 0.002f) << "it falls when the ground under it goes";
}

TEST_F(PhysicsTest, ForcesDragAndKinematicSwitch) {
    struct Case {
        ForceMode mode;
        float speed;
    };
    // A push of 6 on a mass of 2: as a force 6 / 2 * 0.02 = 0.06, as an acceleration 6 * 0.02 =
    // 0.12, as an impulse 6 / 2 = 3, and as a change of velocity 6. The last two leave out the
    // step's length, and the modes without mass ignore the 2.
    for (auto [mode, speed] : {Case{ForceMode::Force, 3 * step}, Case{ForceMode::Acceleration, 6 * step}, Case{ForceMode::Impulse, 3},
                               Case{ForceMode::VelocityChange, 6}}) {
        SCOPED_TRACE(Name(mode));
        RigidBody& ball = Ball({0, 50, 0});
        ball.useGravity = false;
        ball.mass = 2;
        ball.AddForce({6, 0, 0}, mode);
        EXPECT_EQ(ball.Velocity().x, 0) << "only after the next step";
        Steps(1);
        EXPECT_NEAR(ball.Velocity().x, speed, 1e-5f);
        Steps(1);
        EXPECT_NEAR(ball.Velocity().x, speed, 1e-5f) << "applied once";
        ball.Object().DestroyNow();
    }

    RigidBody& ball = Ball({0, 50, 0});
    ball.useGravity = false;
    ball.SetVelocity({10, 0, 0});
    ball.drag = 10;
    Steps(1);
    // One step keeps 1 - 10 * 0.02 = 0.8 of the speed, so 10 becomes 8.
    EXPECT_NEAR(ball.Velocity().x, 8, 1e-4f);
    ball.drag = 80;
    Steps(1);
    // Here the factor would be 1 - 80 * 0.02 = -0.6, which has to end at zero instead of reversing
    // the motion.
    EXPECT_EQ(ball.Velocity().x, 0) << "drag has no upper limit, and never turns a body round";

    ball.drag = 0;
    ball.SetKinematic(true);
    ball.SetVelocity({5, 0, 0});
    ball.AddForce({5, 0, 0}, ForceMode::Impulse);
    // A kinematic body takes neither the velocity nor the impulse, and neither may come back when
    // it is switched to dynamic again.
    EXPECT_EQ(ball.Velocity(), Vector3());
    Steps(2);
    Vector3 place = ball.Position();
    ball.SetKinematic(false);
    ball.SetVelocity({5, 0, 0});
    Steps(1);
    EXPECT_NEAR(ball.Position().x - place.x, 5 * step, 1e-4f) << "launched in the next step";

    ball.SetEnabled(false);
    ball.AddTorque({0, 5, 0});
    // Pushes given while the body is off are forgotten. If this one were kept, the speed at the
    // end would be 10 and not 5.
    ball.AddForce({5, 0, 0}, ForceMode::Impulse);
    ball.SetEnabled(true);
    ball.SetVelocity({5, 0, 0});

    LogCapture log;
    ball.SetVelocity({NAN, 0, 0});
    ball.AddForce({INFINITY, 0, 0});
    ball.SetPosition({0, NAN, 0});
    // Each of the three calls with a value that isn't finite logs one error and changes nothing,
    // so the velocity of 5 survives them.
    EXPECT_EQ(log.Count(LogLevel::Error), 3);
    Steps(1);
    EXPECT_NEAR(ball.Velocity().x, 5, 1e-4f);
}

TEST_F(PhysicsTest, VelocityWrittenInAContactHolds) {
    Ground();
    RigidBody& ball = Ball({0, 1, 0});
    // Written in the middle of a step. The solver must not overwrite it with its own bounce, so
    // the next step moves the ball by 4 * 0.02 = 0.08 and takes one step of gravity off the 3.
    On(ball).answer = [&](const Contact&) { ball.SetVelocity({4, 3, 0}); };
    while (On(ball).heard.empty()) Steps(1);
    Vector3 place = ball.Position();
    Steps(1);
    EXPECT_NEAR(ball.Position().x - place.x, 4 * step, 1e-4f);
    EXPECT_NEAR(ball.Velocity().y, 3 - 9.81f * step, 1e-3f);
}

TEST_F(PhysicsTest, BothSidesOfAContactHearOfIt) {
    auto& plate = Place<BoxCollider>("Plate", {0, -0.5f, 0});
    SceneObject& player = SceneObject::Create("Player");
    RigidBody& body = player.Add<RigidBody>();
    body.freezeRotation = true;
    player.Add<Witness>();
    player.SetPosition({0, 0.5f, 0});
    SceneObject& child = SceneObject::Create("Shell", &player);
    child.SetLocalPosition({0.1f, 0, 0});
    // The collider sits on a child, the body on its parent. Contacts go to the Witness of both,
    // and the plate is told of the collider's object, Shell, not of Player.
    child.Add<SphereCollider>().SetRadius(radius);
    auto& witness = child.Add<Witness>();
    auto& under = plate.Object().Add<Witness>();
    Steps(30);
    EXPECT_EQ(player.Get<Witness>()->heard, "begin Plate; ") << "the body's object";
    EXPECT_EQ(witness.heard, "begin Plate; ") << "the collider's object";
    EXPECT_EQ(under.heard, "begin Shell; ");
    EXPECT_LT(under.last->normal.y, -0.99f) << "from the ball into the plate";
    // Each side gets the normal that points towards itself, so the two are opposite.
    EXPECT_GT(witness.last->normal.y, 0.99f);
    EXPECT_GT(witness.stays, 3);
    EXPECT_EQ(child.Get<SphereCollider>()->Body(), &body);
    EXPECT_NEAR(child.Position().y, radius, 0.01f);

    // Without a parent there is no body above the collider any more, and the link must be gone
    // after the next step.
    child.SetParent(nullptr);
    Steps(1);
    EXPECT_EQ(child.Get<SphereCollider>()->Body(), nullptr) << "it left the body's object";
}

TEST_F(PhysicsTest, TriggersSeeEveryBall) {
    struct Case {
        const char* name;
        std::function<void(RigidBody&)> prepare;
    };
    const Vector3 inside{10, 5, 0}, outside{0, 5, 0};
    auto& zone = Place<BoxCollider>("Zone", inside, true);
    zone.SetSize({2, 2, 2});
    auto& keeper = zone.Object().Add<Witness>();
    // The same course for a moving and a kinematic ball, since a trigger has to notice both.
    for (const Case& each : {Case{"moving", [](RigidBody&) {}}, Case{"kinematic", [](RigidBody& ball) { ball.SetKinematic(true); }}}) {
        SCOPED_TRACE(each.name);
        RigidBody& ball = Ball(outside);
        ball.useGravity = false;
        each.prepare(ball);
        Steps(2);
        EXPECT_EQ(On(ball).TakeHeard(), "");
        ball.SetPosition(inside);
        Steps(1);
        EXPECT_EQ(On(ball).TakeHeard(), "enter Zone; ") << "in the first step after the teleport";
        EXPECT_EQ(keeper.TakeHeard(), "enter Ball; ");
        int stays = On(ball).stays;
        Steps(3);
        // One stay for each step spent inside.
        EXPECT_EQ(On(ball).stays - stays, 3);

        // Off and on again between two steps gives a new enter but no exit, on the ball's side and
        // on the zone's.
        ball.Get<SphereCollider>()->SetEnabled(false);
        ball.Get<SphereCollider>()->SetEnabled(true);
        Steps(1);
        EXPECT_EQ(On(ball).TakeHeard(), "enter Zone; ") << "switched on inside";
        ball.Object().SetPosition(outside);
        Steps(1);
        EXPECT_EQ(On(ball).TakeHeard(), "exit Zone; ");
        EXPECT_EQ(keeper.TakeHeard(), "enter Ball; exit Ball; ");
        ball.Object().DestroyNow();
    }

    // Each overlapping pair on its own; a closed mesh is a volume
    auto& lake = Place<MeshCollider>("Lake", inside, true);
    // A closed pyramid, large enough that the ball in its middle touches none of the triangles. It
    // is noticed just because the inside counts.
    lake.SetTriangles({{-3, -3, -3}, {3, -3, -3}, {3, -3, 3}, {-3, -3, 3}, {0, 9, 0}},
                      {0, 1, 2, 0, 2, 3, 0, 4, 1, 1, 4, 2, 2, 4, 3, 3, 4, 0});
    RigidBody& ball = Ball(inside);
    ball.SetKinematic(true);
    Steps(1);
    EXPECT_EQ(On(ball).TakeHeard(), "enter Zone; enter Lake; ");
    // Leaving one trigger must not end or repeat the overlap with the other.
    zone.Object().SetPosition(outside);
    Steps(1);
    EXPECT_EQ(On(ball).TakeHeard(), "exit Zone; ");
    Physics::SetSimulating(false);
    ball.SetPosition(outside);
    Steps(2);
    EXPECT_EQ(On(ball).TakeHeard(), "") << "nobody hears anything while the simulation is off";
}

TEST_F(PhysicsTest, MovingObstaclePushesAndLayersPass) {
    Ground();
    RigidBody& ball = Ball({0, radius, 0});
    SceneObject& pusher = SceneObject::Create("Pusher");
    pusher.SetPosition({-2, 0.5f, 0});
    pusher.Add<RigidBody>().SetKinematic(true);
    pusher.Add<MeshCollider>().SetTriangles({{0.5f, -0.5f, -2}, {0.5f, 2, -2}, {0.5f, 2, 2}, {0.5f, -0.5f, 2}}, {0, 1, 2, 0, 2, 3});
    for (int i = 0; i < 60; i++) {
        pusher.SetPosition(pusher.Position() + Vector3{3 * step, 0, 0});
        Steps(1);
    }
    EXPECT_GT(ball.Velocity().x, 2.5f);
    EXPECT_GT(ball.Position().x, pusher.Position().x + 0.5f);

    RigidBody& other = Ball(ball.Position() + Vector3{0.9f, 0, 0}, "Other");
    ball.Object().layer = other.Object().layer = 10;
    Physics::SetLayersCollide(10, 10, false);
    ball.SetVelocity({4, 0, 0});
    Steps(20);
    EXPECT_EQ(other.Velocity().x, 0) << "balls of this layer pass through each other";
    EXPECT_GT(ball.Position().x, other.Position().x);
}

// What gameplay asks in a match, on a course of ground, cup, sand and scenery.
TEST_F(PhysicsTest, QueriesOfAMatch) {
    // The masks are built from these numbers: `ground` is bit 8, and `god` adds bit 9, so the roof
    // and the ball stay out of both.
    constexpr int groundLayer = 8, cupLayer = 9, sceneryLayer = 11, ballLayer = 10;
    constexpr uint32_t ground = 1u << groundLayer, god = ground | 1u << cupLayer;
    Ground().Object().layer = groundLayer;
    auto& cup = Place<SphereCollider>("Cup", {5, 0, 0}, true);
    cup.SetRadius(0.3f);
    cup.Object().layer = cupLayer;
    auto& magnet = Place<SphereCollider>("Magnet", {5, 0, 0}, true);
    magnet.Object().tag = "HoleMagnet";
    magnet.Object().layer = cupLayer;
    auto& sand = Place<BoxCollider>("Sand", {-5, 0, 0}, true);
    sand.SetSize({4, 0.5f, 4});
    sand.Object().layer = groundLayer;
    auto& roof = Place<BoxCollider>("Roof", {0, 20, 0});
    roof.SetSize({50, 1, 50});
    roof.Object().layer = sceneryLayer;
    RigidBody& ball = Ball({0, radius, 0});
    ball.Object().layer = ballLayer;
    Steps(2);

    struct Case {
        const char* what;
        Vector3 from, direction;
        float length;
        uint32_t layers;
        Triggers triggers;
        const char* hit;
        float distance;
    };
    const Vector3 down{0, -1, 0};
    // Expected distances follow from the shapes. The magnet's radius is 0.5, so from 1.1 above its
    // centre it is hit after 0.6, before the smaller cup. Aimed from a height of 0.1 it is 5 -
    // sqrt(0.25 - 0.01) = 4.51 away. A ray that starts inside a shape ignores it, which is why the
    // probe from the ball's centre and the one in the sand find the ground. An empty name expects
    // no hit, with distance 0.
    for (const Case& c : {
             Case{"put on the ground", {3, 100, 0}, down, Physics::unlimited, ground, Triggers::Ignore, "Ground", 100},
             Case{"beside the course", {300, 100, 0}, down, Physics::unlimited, ground, Triggers::Ignore, "", 0},
             Case{"probe from the ball's centre", {0, radius, 0}, down, 0.12f, Physics::everyLayer, Triggers::Ignore, "Ground", radius},
             Case{"probe in the air", {0, 0.3f, 0}, down, 0.12f, god, Triggers::Ignore, "", 0},
             Case{"in the cup", {5, 1.1f, 0}, down, 5, god, Triggers::Include, "Magnet", 0.6f},
             Case{"not in the cup", {5, 1.1f, 0}, down, 5, god, Triggers::Ignore, "Ground", 1.1f},
             Case{"aims at the magnet", {0, radius, 0}, {1, 0, 0}, 40, 1u << cupLayer, Triggers::Include, "Magnet", 4.51f},
             Case{"starts inside the sand", {-5, 0.1f, 0}, down, 1, ground, Triggers::Include, "Ground", 0.1f},
             Case{"the ground from below", {0, -1, 0}, {0, 1, 0}, 5, ground, Triggers::Ignore, "", 0},
         }) {
        SCOPED_TRACE(c.what);
        RayHit hit = Physics::Raycast({c.from, c.direction}, c.length, c.layers, c.triggers);
        EXPECT_EQ(hit ? hit.collider->ObjectName() : "", c.hit);
        EXPECT_NEAR(hit.distance, c.distance, 0.001f);
    }

    RayHit buffer[20];
    // A leftover value in the last place, to see that the entries behind the two hits are cleared.
    buffer[19].distance = 7;
    EXPECT_EQ(Physics::RaycastAll({{-5, 2 * radius + 0.2f, 0}, down}, buffer, 0.5f, god, Triggers::Include), 2)
        << "sand and the ground below";
    EXPECT_EQ(buffer[19].distance, 0);

    RayHit snap = Physics::SphereCast({{1, 0.15f, 0}, down}, radius, radius, ground, Triggers::Ignore);
    ASSERT_TRUE(snap);
    // Point plus normal times radius is the sphere's centre where it stopped: at 0.1, after 0.05
    // of the way.
    EXPECT_NEAR((snap.point + snap.normal * radius).y, radius, 0.002f);
    EXPECT_TRUE(Physics::SphereCast({ball.Position(), down}, radius, radius, ground, Triggers::Ignore)) << "it lies on the ground already";
    EXPECT_FALSE(Physics::SphereCast({{0, 20.4f, 0}, down}, radius, 1, 1u << sceneryLayer)) << "starts inside";
    EXPECT_TRUE(Physics::IsSphereTouching({0, 0.05f, 5}, 0.1f, ground, Triggers::Ignore));
    EXPECT_FALSE(Physics::IsSphereTouching({0, 0.15f, 5}, 0.1f, ground, Triggers::Ignore));
    // Ground, cup and magnet; the ball is near too, but its layer isn't in the mask.
    EXPECT_EQ(Physics::OverlapSphere({5, 0.1f, 0}, 1, god).size(), 3u);

    // Moved, switched and grown in the same frame
    cup.Object().SetPosition({0, 30, 0});
    // No step runs between these changes and the queries, so each query has to see the new state
    // by itself. The cup is a trigger, so these calls also rely on triggers being included by
    // default.
    EXPECT_TRUE(Physics::Raycast({{0, 40, 0}, down}, 20, 1u << cupLayer));
    cup.SetRadius(3);
    // The top of the cup is now at 30 + 3 = 33, which is 7 below the start.
    EXPECT_NEAR(Physics::Raycast({{0, 40, 0}, down}, 20, 1u << cupLayer).distance, 7, 0.001f);
    cup.SetEnabled(false);
    EXPECT_FALSE(Physics::Raycast({{0, 40, 0}, down}, 20, 1u << cupLayer));
}

TEST_F(PhysicsTest, ShapesAreHitWhereTheyAre) {
    auto turned = [](SceneObject& object) {
        object.SetEulerAngles({0, 0, 90});
        object.SetLocalScale({2, 2, 2});
    };
    turned(Place<CapsuleCollider>("Capsule", {0, 0, 0}).Object());  // lies along x, from -2 to 2, 1 thick
    turned(Place<BoxCollider>("Box", {0, 0, 10}).Object());
    auto& hull = Place<MeshCollider>("Hull", {0, 0, 20});
    hull.SetConvex(true);
    // Just one triangle is given, yet the convex hull spans all five points. It is a pyramid from
    // -1 to 1 that is 0.5 wide to each side at half height, hence 9 - 0.5 = 8.5 from the side.
    hull.SetTriangles({{-1, -1, -1}, {1, -1, -1}, {1, -1, 1}, {-1, -1, 1}, {0, 1, 0}}, {0, 1, 2});
    struct Case {
        const char* hit;
        Ray ray;
        float distance;
    };
    // The second ray meets the capsule's round end: that sphere is centred at x = 1 with radius 1,
    // so at x = 1.5 the surface is sqrt(1 - 0.25) high. The last three rays start inside a shape
    // and hit nothing.
    for (const Case& c :
         {Case{"Capsule", {{-9, 0, 0}, {1, 0, 0}}, 7}, Case{"Capsule", {{1.5f, 9, 0}, {0, -1, 0}}, 8 + 1 - std::sqrt(0.75f)},
          Case{"Box", {{-9, 0.9f, 10}, {1, 0, 0}}, 8}, Case{"Hull", {{0, 9, 20}, {0, -1, 0}}, 8},
          Case{"Hull", {{-9, 0, 20}, {1, 0, 0}}, 8.5f}, Case{"", {{0, 0.1f, 20}, {0, -1, 0}}, 0}, Case{"", {{0, 0, 10}, {1, 0, 0}}, 0},
          Case{"", {{1.5f, 0, 0}, {0, 1, 0}}, 0}}) {
        RayHit hit = Physics::Raycast(c.ray);
        EXPECT_EQ(hit ? hit.collider->ObjectName() : "", c.hit);
        EXPECT_NEAR(hit.distance, c.distance, 0.002f) << c.hit;
    }
}

TEST_F(PhysicsTest, InterpolatedBallMovesBetweenSteps) {
    RigidBody& ball = Ball({0, 0, 0});
    ball.useGravity = false;
    ball.interpolate = true;
    ball.SetVelocity({5, 0, 0});
    test.RunFrame(0.1);
    float last = ball.Object().Position().x;
    for (int i = 0; i < 10; i++) {
        // A frame a quarter as long as a step. Without smoothing the object would stand still for
        // most frames and then jump by 0.1; here it has to move by 0.025 in each.
        test.RunFrame(0.005);
        EXPECT_NEAR(ball.Object().Position().x - last, 5 * 0.005f, 0.001f);
        last = ball.Object().Position().x;
    }
    ball.SetPosition({50, 0, 0});
    test.RunFrame(0.001);
    // Compared exactly, since even a small blend with the old place would show.
    EXPECT_EQ(ball.Object().Position().x, 50) << "a teleport isn't smoothed";
}

}  // namespace
