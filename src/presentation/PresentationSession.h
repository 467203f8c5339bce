#pragma once

/// What is seen and heard around a match, when a session starts.
namespace PresentationSession {

/// Nothing when it is playing.
void FadeInMenuMusic(float seconds);

}  // namespace PresentationSession
