#pragma once

#include <deque>

#include "debug/UIDebugPage.h"

class BallTrace;
class GolfPlayer;
class RigidBody;
struct Contact;

/// Shoots the player's ball with given numbers, and tells and draws what becomes of it. The drawing stays when the page closes.
class UIPhysicsDiagnosticsTool final : public UIDebugPage {
public:
    void OnFrame() override;

private:
    void Write() override;
    void Watch(GolfPlayer& player);
    void Hit();
    static void Respawn();
    void OnStart(RigidBody& ball);
    void OnImpact(const Contact& contact);
    void OnStop(RigidBody& ball);
    void Log(const std::string& text, const std::string& colour);

    Ref<GolfPlayer> golfPlayer;
    Ref<BallTrace> trace;
    float force = 50, angle = 0;  // per cent of the club's power; degrees to the right of forward
    struct LogLine {
        std::string text, colour;
    };
    std::deque<LogLine> lines;  // the newest first
};
