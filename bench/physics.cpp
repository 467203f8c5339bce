// Six balls that roll over a course of 80,000 triangles: our step against the bare library's.

#include <btBulletDynamicsCommon.h>

#include <array>
#include <cmath>

#include "Ratio.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"

/// What gameplay has on every ball.
class Hearer final : public Component, public ContactReceiver, public TriggerReceiver {
    // Sums the vertical impulses, so that our side also pays for delivering contacts to a
    // receiver; the bare library has none.
    void OnContactStay(const Contact& contact) override { impulse += contact.impulse.y; }
    float impulse = 0;
};
REGISTER(Hearer) {}

namespace {

// 200 by 200 cells with two triangles each give the 80,000 triangles. A ball at this speed moves
// 0.16 in a step, more than its radius.
constexpr int balls = 6, cells = 200;
constexpr float radius = 0.1f, step = 0.02f, speed = 8;

struct Course {
    std::vector<Vector3> points;
    std::vector<int> indices;

    // The points lie row by row, 201 in each, with x and z from -100 to 100. The height is a
    // product of a sine and a cosine and so stays between -1 and 1.
    Course() {
        for (int z = 0; z <= cells; z++)
            for (int x = 0; x <= cells; x++)
                points.emplace_back(static_cast<float>(x) - cells / 2,
                                    std::sin(static_cast<float>(x) * 0.1f) * std::cos(static_cast<float>(z) * 0.13f),
                                    static_cast<float>(z) - cells / 2);
        for (int z = 0; z < cells; z++)
            for (int x = 0; x < cells; x++) {
                // The corners of a cell; the next row starts cells + 1 points later. The first
                // cell has 0, 1, 201 and 202 and becomes the triangles 0, 201, 202 and 0, 202, 1,
                // which share a diagonal and both wind so that their normals point up.
                int a = z * (cells + 1) + x, b = a + 1, c = a + cells + 1, d = c + 1;
                indices.insert(indices.end(), {a, c, d, a, d, b});
            }
    }
};

/// Where a ball is put back to, and how it starts there.
Vector3 StartOf(int ball) {
    // Balls start 6 apart, from x = -15 to 15, and at 1.5 they are clear of the highest ground
    // even with their radius.
    return {static_cast<float>(ball * 6 - 15), 1.5f, -40};
}
Vector3 PushOf(int ball) {
    return {0.2f * static_cast<float>(ball), 0, speed};
}
bool HasLeft(float x, float z, float squaredSpeed) {
    // Beyond 80 a ball nears the edge at 100, and below a speed of 1 it hardly moves. Both sides
    // put such a ball back by this same rule, so that the balls keep moving through all samples.
    return std::fabs(x) > 80 || std::fabs(z) > 80 || squaredSpeed < 1;
}

struct Bare {
    // The library reads the course's arrays in place, so the course must outlive this object and
    // its vectors must not change. The stride of 12 bytes is three ints for a triangle and three
    // floats for a point.
    explicit Bare(Course& course)
        : triangles(static_cast<int>(course.indices.size() / 3), course.indices.data(), 12, static_cast<int>(course.points.size()),
                    &course.points[0].x, 12),
          mesh(&triangles, true) {
        ground.setCollisionShape(&mesh);
        world.addCollisionObject(&ground);
        for (int i = 0; i < balls; i++) {
            // The inertia of a solid sphere, 2/5 of mass times radius squared: 0.4 * 1 * 0.01 =
            // 0.004.
            bodies[i] = std::make_unique<btRigidBody>(1.0f, nullptr, &sphere, btVector3(0.004f, 0.004f, 0.004f));
            // Without this, the library could put a slow ball to sleep and the step would get
            // cheaper.
            bodies[i]->setActivationState(DISABLE_DEACTIVATION);
            // Motion of more than 0.05 in a step is swept; at the starting speed a ball covers
            // 0.16.
            bodies[i]->setCcdMotionThreshold(radius / 2);
            bodies[i]->setCcdSweptSphereRadius(radius);
            world.addRigidBody(bodies[i].get(), 2, 1);
            PutBack(i);
        }
    }
    ~Bare() {
        // The world holds bare pointers, and the bodies, declared last, are destroyed before it,
        // so they have to be taken out first.
        for (auto& body : bodies) world.removeRigidBody(body.get());
        world.removeCollisionObject(&ground);
    }
    void PutBack(int i) {
        Vector3 start = StartOf(i), push = PushOf(i);
        btTransform place(btQuaternion::getIdentity(), {start.x, start.y, start.z});
        bodies[i]->setWorldTransform(place);
        // Moved along with the real transform, so that the library keeps no trace of the place the
        // ball has left.
        bodies[i]->setInterpolationWorldTransform(place);
        bodies[i]->setLinearVelocity({push.x, push.y, push.z});
    }
    void Step() {
        // With zero substeps the library takes exactly one step of the given length instead of
        // dividing up the time.
        world.stepSimulation(step, 0);
        for (int i = 0; i < balls; i++) {
            const btVector3& at = bodies[i]->getWorldTransform().getOrigin();
            if (HasLeft(at.x(), at.z(), bodies[i]->getLinearVelocity().length2())) PutBack(i);
        }
    }

    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    // Declared before the mesh because the mesh builds its tree from these triangles in its
    // constructor.
    btTriangleIndexVertexArray triangles;
    btBvhTriangleMeshShape mesh;
    btCollisionObject ground;
    btSphereShape sphere{radius};
    std::array<std::unique_ptr<btRigidBody>, balls> bodies;
};

struct Ours {
    explicit Ours(const Course& course) {
        SceneObject::Create("Ground").Add<MeshCollider>().SetTriangles(course.points, course.indices);
        for (int i = 0; i < 40; i++) {  // the zones of a hole
            SceneObject& zone = SceneObject::Create("Zone");
            // Zones are spread from x = -80 to 76 in seven rows from z = -30 to 30; zone 8, for
            // example, is at -48, -20.
            zone.SetPosition({static_cast<float>(i * 4 - 80), 0, static_cast<float>(i % 7 * 10 - 30)});
            auto& box = zone.Add<BoxCollider>();
            box.SetSize({6, 3, 6});
            box.SetTrigger(true);
        }
        for (int i = 0; i < balls; i++) {
            SceneObject& ball = SceneObject::Create("Ball");
            bodies[i] = &ball.Add<RigidBody>();
            bodies[i]->continuous = true;
            ball.Add<SphereCollider>().SetRadius(radius);
            ball.Add<Hearer>();
            PutBack(i);
        }
    }
    void PutBack(int i) {
        bodies[i]->SetPosition(StartOf(i));
        bodies[i]->SetVelocity(PushOf(i));
    }
    void Step() {
        PhysicsWorld::Current().OnPhysics(step);
        for (int i = 0; i < balls; i++) {
            Vector3 at = bodies[i]->Position();
            if (HasLeft(at.x, at.z, bodies[i]->Velocity().SquaredLength())) PutBack(i);
        }
    }

    // Being a member, the world exists before the constructor's body creates objects in it. The
    // pointers below only refer to components of those objects.
    World world;
    std::array<RigidBody*, balls> bodies;
};

}  // namespace

int main() {
    Course course;
    Bare bare(course);
    Ours ours(course);
    Ratios ratios;
    double library = ratios.Time([&] { bare.Step(); });
    double engine = ratios.Time([&] { ours.Step(); });
    std::printf("a step with six balls: %.1f us, the bare library alone %.1f us\n", engine * 1e6, library * 1e6);
    ratios.AtMost("A step with six balls on 80,000 triangles, against the bare library", engine / library, 2);
    return ratios.Result();
}
