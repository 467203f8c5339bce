#pragma once

#include "engine/objects/Component.h"
#include "net/session/OnSessionState.h"

namespace golf {
struct session_state;
}  // namespace golf

/// Gives every feature its part of a new session, in the order in which they build on each other. Part of the main scene.
class SessionStart final : public Component, public ISessionStart {
public:
    void Start(const golf::session_state& state) override;
    void OnWake() override;
};
