#pragma once

namespace golf {
struct session_state;
}

/// Courses, tutorials and news of a version, when a session starts.
namespace FlowSession {

/// A new session begins without a course.
inline void UnloadCourse() {}
inline void StartTutorials(const golf::session_state& /*state*/) {}
inline void StartWhatsNew() {}

/// The first match of a new player, with which the game begins.
inline bool IsInFirstTutorial() { return false; }
inline bool AreFirstTutorialsDone() { return true; }
/// The first match may prepare itself from now on.
inline void UnlockFirstTutorial() {}

}  // namespace FlowSession
