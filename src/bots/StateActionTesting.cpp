#include "bots/StateActionTesting.h"

bool StateActionTesting::MustExitUpdate() {
    return owner->IsInCup() || !owner->Record || !owner->GetGolfPlayer().BotCanShoot() ||
           (owner->CurrentHole()->IsShootout() && owner->shotIndex > 0);
}

bool StateActionTesting::HasFailed() const {
    const Hole& hole = *owner->CurrentHole();
    const float mostError = hole.HasIceForMonkeys    ? MonkeyBrain::MaxTotalDistanceErrorIce
                            : hole.HasSandForMonkeys ? MonkeyBrain::MaxTotalDistanceErrorSand
                                                     : owner->Brain->MaxTotalDistanceError;
    return owner->shotIndex - owner->Record->Path.OriginalShotsCount > owner->Brain->MaxAdditiveShots ||
           (hole.ConsiderDistanceError && owner->totalDistanceError > mostError);
}

bool StateActionTesting::ChecksToDiscardFromTesting() {
    if (!HasFailed()) return false;
    owner->Wait();
    owner->DiscardedFromTesting.Raise(owner.Get());
    return true;
}

void StateActionTesting::SaveSurvivalShot(float force, const Vector3& direction) {
    owner->Record->Path.AddShot({.Position = owner->GetGolfPlayer().BallRigidbody().Position(), .Direction = direction, .Force = force});
}

void StateActionTesting::OnHoledOut() {
    (HasFailed() ? owner->DiscardedFromTesting : owner->HoleReached).Raise(owner.Get());
}
