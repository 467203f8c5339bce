#pragma once

namespace golf {
struct session_state;
}

/// Boxes, when a session starts.
namespace RewardsSession {

void TakeTimedBoxes(const golf::session_state& state);

}  // namespace RewardsSession
