// Six balls of a match on a built hole: all their rules against the bare physics of the same balls.

#include <limits>

#include "MatchWorld.h"
#include "Ratio.h"
#include "engine/physics/PhysicsWorld.h"

int main() {
    constexpr int balls = 6;
    constexpr float speed = 13;
    constexpr double step = 0.02;
    MatchWorld match("forest_brook");
    std::vector<Ref<GolfPlayer>> players{match.player};
    while (players.size() < balls) {
        players.emplace_back(&MatchWorld::AddPlayer());
        players.back()->InitializeThePlayer(static_cast<std::uint32_t>(players.size()), "one of six");
    }
    match.RunFor(0.1);
    const Vector3 tee = match.Ball();
    const auto keepRolling = [&] {
        for (const auto& player : players) {
            if (!player->BallRigidbody().IsKinematic() && !player->Respawn().IsRespawning()) continue;
            player->OnShootFromNetwork({0, 0, speed}, tee);
        }
    };

    // Others use the machine, too: the best of several counts.
    const auto best = [](const auto& work) {
        double least = std::numeric_limits<double>::infinity();
        for (int i = 0; i < 7; i++) least = std::min(least, Ratios().Time(work));
        return least;
    };
    const double withRules = best([&] {
        keepRolling();
        match.clocks.Advance(step);
        MonoEventsEngine::FixedUpdateSystem().Execute();
        PhysicsWorld::Current().OnPhysics(step);
    });
    for (const auto& player : players)
        for (Component* rule : std::initializer_list<Component*>{&player->Ground(), player->Ground().Get<BallPhysics>()})
            SceneObject::RemoveNow(*rule);
    const double bare = best([&] {
        for (const auto& player : players) {
            RigidBody& body = player->BallRigidbody();
            if (body.Velocity().Length() > 1) continue;
            body.SetPosition(tee);
            body.SetKinematic(false);
            body.useGravity = true;
            body.SetVelocity({0, 0, speed});
        }
        PhysicsWorld::Current().OnPhysics(step);
    });
    std::printf("a step: %.1f us with rules, %.1f us without\n", withRules * 1e6, bare * 1e6);
    Ratios ratios;
    ratios.AtMost("a step of six balls with all their rules / with physics alone", withRules / bare, 2);
    return ratios.Result();
}
