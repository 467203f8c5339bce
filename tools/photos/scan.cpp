// Tells course makers where shots end: scan_hole <hole> [<x> <z> [<from> <to> <step>]]     from the tee, or from that place
//                                      scan_hole <hole> <x> <z> <heading> <power>          one shot, followed
//
// For each heading (degrees, 0 is along z; from, to and step choose them) and power it prints the distance that is left to the cup:
// * is in it, ~ has run off and lies where it was hit. With the club of a beginner and without wind, time begins anew with each shot.
#include <cstdio>
#include <vector>

#include "Range.h"
#include "gameplay/ball/BallRespawn.h"
#include "gameplay/ball/GolfPlayer.h"

namespace {

constexpr float frame = 1.0f / 50;

Vector3 Ball() {
    return Range::Player().BallRigidbody().Position();
}

void Shoot(Range& range, const Vector3& from, float heading, float power) {
    Range::Player().IsInHole = false;
    Range::PlaceBall(from);
    range.Pass(0.1f);
    Range::Player().OnShoot(power, Quaternion::AngleAxis(heading, Vector3::up) * Vector3::forward);
}

void UntilRest(Range& range) {
    constexpr float longest = 20;
    GolfPlayer& player = Range::Player();
    for (float passed = 0; passed < longest; passed += frame) {
        range.Pass(frame);
        if (player.IsInHole || (!player.Respawn().IsRespawning() && player.BallRigidbody().IsKinematic())) return;
    }
}

void Scan(Range& range, const Vector3& start, float from, float to, float step) {
    const std::vector<float> powers = {0.3f, 0.4f, 0.5f, 0.6f, 0.7f, 0.8f, 0.9f, 1};
    std::printf("From %.1f %.1f: distance left to the cup; * in the cup, ~ out and back\n head", double(start.x), double(start.z));
    for (const float power : powers) std::printf("%7.1f", double(power));
    for (float heading = from; heading <= to; heading += step) {
        std::printf("\n%5.0f", double(heading));
        for (const float power : powers) {
            Shoot(range, start, heading, power);
            UntilRest(range);
            const bool isBack = Vector3::Distance(Ball(), start) < 0.4f;
            if (Range::Player().IsInHole || isBack)
                std::printf("%7s", isBack ? "~" : "*");
            else
                std::printf("%7.1f", double(Range::Player().GetDistanceFromCurrentHole()));
            std::fflush(stdout);
        }
    }
    std::printf("\n");
}

void Follow(Range& range, const Vector3& start, float heading, float power) {
    Shoot(range, start, heading, power);
    constexpr float seconds = 8, step = 0.2f;
    for (float passed = 0; passed < seconds; passed += step) {
        range.Pass(step);
        const GolfPlayer& player = Range::Player();
        std::printf("%4.1f s  at %6.1f %5.2f %6.1f  speed %4.1f%s\n", double(passed + step), double(Ball().x), double(Ball().y),
                    double(Ball().z), double(Range::Player().BallRigidbody().Velocity().Length()), player.IsInHole ? "  in the cup" : "");
    }
}

}  // namespace

int main(int count, char** words) {
    if (count != 2 && count != 4 && count != 6 && count != 7) {
        std::fputs("scan_hole <hole> [<x> <z> [<from> <to> <step>]]\nscan_hole <hole> <x> <z> <heading> <power>\n", stderr);
        return 2;
    }
    try {
        Range range(words[1], frame);
        range.Pass(0.2f);
        const auto given = [&](int word) { return ToNumber(words[word]); };
        const Vector3 start = count > 2 ? Vector3{given(2), Ball().y, given(3)} : Ball();
        if (count == 6)
            Follow(range, start, given(4), given(5));
        else if (count == 7)
            Scan(range, start, given(4), given(5), given(6));
        else
            Scan(range, start, -40, 40, 5);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "scan_hole: %s\n", fault.what());
        return 1;
    }
    return 0;
}
