// Where shots from a place end, for those who make courses:
//   SCAN="cliffs_arch 0 1" test_gameplay --gtest_filter=Scan.*        hole, x and z (the tee if left out)
#include <gtest/gtest.h>

#include <cstdlib>
#include <sstream>

#include "MatchWorld.h"

TEST(Scan, Shots) {
    const char* wish = std::getenv("SCAN");
    if (!wish) GTEST_SKIP();
    std::istringstream words(wish);
    std::string hole;
    float x = 0, z = 0, from = -40, to = 40, step = 5;
    const bool hasPlace = bool(words >> hole >> x >> z);
    words >> from >> to >> step;
    MatchWorld match(hole);
    const Vector3 tee = match.Ball();
    const Vector3 start = hasPlace ? Vector3{x, tee.y, z} : tee;
    std::printf("%s from %.1f %.1f: distance left to the cup; * in the cup, ~ out and back\n head", hole.c_str(), double(start.x), double(start.z));
    for (float power = 0.3f; power <= 1.01f; power += 0.1f) std::printf("%7.1f", double(power));
    for (float heading = from; heading <= to; heading += step) {
        std::printf("\n%5.0f", double(heading));
        for (float power = 0.3f; power <= 1.01f; power += 0.1f) {
            match.player->IsInHole = false;
            match.PlaceBall(start);
            match.RunFor(0.1);
            match.player->OnShoot(power, Quaternion::AngleAxis(heading, Vector3::up) * Vector3::forward);
            match.UntilRest(20);
            const bool isBack = Vector3::Distance(match.Ball(), start) < 0.4f;
            const float left = match.player->GetDistanceFromCurrentHole();
            std::printf(match.player->IsInHole ? "      *" : isBack ? "      ~" : "%7.1f", double(left));
        }
    }
    std::printf("\n");
}

TEST(Scan, Flight) {
    const char* wish = std::getenv("FLIGHT");
    if (!wish) GTEST_SKIP();
    std::istringstream words(wish);
    std::string hole;
    float x, z, heading, power;
    words >> hole >> x >> z >> heading >> power;
    MatchWorld match(hole);
    match.PlaceBall({x, match.Ball().y, z});
    match.RunFor(0.1);
    match.player->OnShoot(power, Quaternion::AngleAxis(heading, Vector3::up) * Vector3::forward);
    for (int i = 0; i < 60; ++i) {
        match.RunFor(0.1);
        const Vector3 at = match.Ball(), speed = match.player->BallRigidbody().Velocity();
        std::printf("at %.1f %.2f %.1f speed %.1f ground %d respawning %d\n", double(at.x), double(at.y), double(at.z), double(speed.Length()), match.player->Ground().IsOnGround, match.player->Respawn().IsRespawning());
    }
}
