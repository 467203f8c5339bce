#pragma once

namespace golf {
struct session_state;
}

/// The lucky shot, when a session starts.
namespace LuckyShotSession {

inline void TakeStatus(const golf::session_state& /*state*/) {}
/// It opens by itself when the game starts, for players with so many sessions (0 for everybody, below 0 for nobody).
inline bool IsTriggeredAtStartup(int /*minSession*/) { return false; }
inline void RequestStatus() {}
inline bool HasStatus() { return false; }
inline bool IsFreeShotAvailable() { return false; }
/// It may prepare itself from now on.
inline void Unlock() {}
inline void StartGame() {}

}  // namespace LuckyShotSession
