#pragma once

namespace golf {
struct session_state;
}

/// The lucky shot, when a session starts.
namespace LuckyShotSession {

void TakeStatus(const golf::session_state& state);
/// It opens by itself when the game starts, for players with so many sessions (0 for everybody, below 0 for nobody).
bool IsTriggeredAtStartup(int minSession);
void RequestStatus();
bool HasStatus();
bool IsFreeShotAvailable();
/// It may prepare itself from now on.
void Unlock();
void StartGame();
bool IsPlaying();

}  // namespace LuckyShotSession
