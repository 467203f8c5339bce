#pragma once

namespace golf {
struct session_state;
}

/// Sign-in partners, consents, news and ratings, when a session starts.
namespace ServicesSession {

/// What the player allows the game to see of the social network.
void RefreshPermissions();
void StartNews();
void TakeConsents(const golf::session_state& state);
void TakeRating(const golf::session_state& state);
void TakePayingUser(const golf::session_state& state);
/// With the platform's game service and the social network.
void SignInAtStart();
/// Consents are being fetched, or a question about them is up.
bool IsAskingForConsent();

}  // namespace ServicesSession
