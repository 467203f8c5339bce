#pragma once

/// What the makers learn from play, when a session starts.
namespace AnalyticsSession {

inline void Start() {}

}  // namespace AnalyticsSession
