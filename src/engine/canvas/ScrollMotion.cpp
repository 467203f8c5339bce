#include "engine/canvas/ScrollMotion.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr double restSpeed = 4;       // units a second: slower than that stands still
constexpr double restDistance = 0.3;  // units

/// The further it is pulled over its end, the less it follows; never by more than the window.
double Stretched(double beyond, double window) {
    return (1 - 1 / (std::abs(beyond) * 0.55 / window + 1)) * window * (beyond < 0 ? -1 : 1);
}

}  // namespace

void ScrollMotion::Grab() {
    velocity = 0;
    heldAt = position;
}

void ScrollMotion::Follow(double grabbed, double distance) {
    double wanted = grabbed + distance, held = std::clamp(wanted, 0.0, end);
    position = held + (elastic && wanted != held ? Stretched(wanted - held, std::max(window, 1.0)) : 0);
}

void ScrollMotion::Hold(float seconds) {
    if (seconds <= 0) return;
    double speed = (position - std::exchange(heldAt, position)) / seconds;
    velocity += (speed - velocity) * std::min(1.0, 10.0 * seconds);
}

void ScrollMotion::ShiftBy(double units) {
    position += units;
    heldAt += units;
}

bool ScrollMotion::Run(float seconds) {
    double goal = std::clamp(position, 0.0, end), beyond = position - goal;
    if (beyond != 0) {
        if (!elastic) {
            JumpTo(goal);
            return true;
        }
        // A spring without overshoot
        double omega = 2.0 / springTime, x = omega * seconds, fall = 1 / (1 + x + 0.48 * x * x + 0.235 * x * x * x);
        double push = (velocity + omega * beyond) * seconds;
        velocity = (velocity - omega * push) * fall;
        position = goal + (beyond + push) * fall;
        if (std::abs(position - goal) < restDistance || (position - goal) * beyond < 0) JumpTo(goal);
        return true;
    }
    if (!inertia) velocity = 0;
    if (velocity == 0) return false;
    velocity *= std::pow(static_cast<double>(slowdown), static_cast<double>(seconds));
    if (std::abs(velocity) < restSpeed) velocity = 0;
    position += velocity * seconds;
    if (!elastic && IsBeyondEnd()) JumpTo(std::clamp(position, 0.0, end));
    return true;
}

void ScrollMotion::Push(float turns) {
    constexpr double way = 110;
    velocity -= turns * way * -std::log(static_cast<double>(slowdown));
}

void ScrollMotion::JumpTo(double to) {
    position = to;
    velocity = 0;
}
