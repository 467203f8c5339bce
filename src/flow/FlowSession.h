#pragma once

namespace golf {
struct session_state;
}

/// Courses, tutorials and news of a version, when a session starts.
namespace FlowSession {

/// A new session begins without a course.
void UnloadCourse();
void StartTutorials(const golf::session_state& state);
void StartWhatsNew();

/// Something of it is left.
bool IsInTutorial();
/// The practice hole of a new player, with which the game begins.
bool IsInFirstTutorial();
bool AreFirstTutorialsDone();
/// The balls have left the course.
void OnMatchFinished();

}  // namespace FlowSession
