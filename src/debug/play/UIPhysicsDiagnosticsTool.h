#pragma once

#include "debug/DebugConsole.h"
#include "debug/UIDebugPage.h"

class BallTrace;
class GolfPlayer;
class RigidBody;
struct Contact;

/// Shoots the player's ball with given numbers, and tells and draws what becomes of it. The drawing stays when the page closes.
class UIPhysicsDiagnosticsTool final : public UIDebugPage {
public:
    void OnWake() override;
    void OnFrame() override;

private:
    void Write() override;
    void Watch(GolfPlayer& player);
    void SetFrameRate();
    void Hit();
    static void Respawn();
    void OnStart(RigidBody& ball);
    void OnImpact(const Contact& contact);
    void OnStop(RigidBody& ball);

    Ref<DebugConsole> log;
    Ref<GolfPlayer> golfPlayer;
    Ref<BallTrace> trace;
    std::string frameRate, force = "50", angle = "0";  // as typed: a force of 100 is all that the club can do, angles go to the right
    bool hasNumbersAboveBalls = false;
};
