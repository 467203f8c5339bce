#include "gameplay/state/SuddenDeath.h"

namespace {

constexpr float whileWaiting = 1000;  // seconds: more than a hole can take
constexpr float lastSecond = 1;       // the time is up when only this is left

}  // namespace

void SuddenDeath::Initialize(float seconds) {
    durationFromServer = seconds;
}

void SuddenDeath::Reset() {
    timeLeft = -1;
    isShown = false;
}

void SuddenDeath::Start() {
    timeLeft = durationFromServer;
    isShown = true;
}

void SuddenDeath::ShowWaitingOpponents() {
    if (isShown) return;
    timeLeft = whileWaiting;
    isShown = true;
}

bool SuddenDeath::Advance(float seconds) {
    if (!isShown) return false;
    const bool isUp = timeLeft <= lastSecond;
    timeLeft -= seconds;
    if (isUp) Reset();
    return isUp;
}
