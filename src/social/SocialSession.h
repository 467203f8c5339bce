#pragma once

namespace golf {
struct session_state;
}

/// Friends, gifts and notices, when a session starts.
namespace SocialSession {

inline void StartFriends(bool /*isOtherUser*/) {}
inline void TakeGifts(const golf::session_state& /*state*/, bool /*isOtherUser*/) {}
/// The message of a friend that started the game.
inline void AnalyzeNotification() {}
/// Those of the social network.
inline void RequestFriends() {}
inline void TakeNotificationSettings(const golf::session_state& /*state*/) {}
/// Messages about friends and missions may show again.
inline void ResumeNotices() {}
/// A friend's gift, tapped on the device's screen, started the game.
inline bool IsOpenedByGift() {
    return false;
}
/// Shows the page that belongs to what the player was called for, or to a room that is open; false when there is neither.
inline bool OpenFirstPage() {
    return false;
}

}  // namespace SocialSession
