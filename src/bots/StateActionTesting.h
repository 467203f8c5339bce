#pragma once

#include "bots/MonkeyAgent.h"

/// Plays a record at once, without pauses, and tells whether it still leads into the cup.
class StateActionTesting final : public StateAction {
public:
    using StateAction::StateAction;
    void OnHoledOut();

protected:
    void ComputeTime() override { time = 0; }
    bool MustExitUpdate() override;
    bool ChecksToDiscardFromTesting() override;
    void SaveSurvivalShot(float force, const Vector3& direction) override;

private:
    bool HasFailed() const;
};
