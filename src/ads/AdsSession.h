#pragma once

namespace golf {
struct session_state;
}

/// Rewarded videos, when a session starts.
namespace AdsSession {

inline void TakeVideoAds(const golf::session_state& /*state*/) {}

}  // namespace AdsSession
