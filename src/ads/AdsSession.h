#pragma once

namespace golf {
struct session_state;
}

/// Rewarded videos, when a session starts.
namespace AdsSession {

void TakeVideoAds(const golf::session_state& state);

}  // namespace AdsSession
