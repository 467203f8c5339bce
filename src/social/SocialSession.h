#pragma once

namespace golf {
struct session_state;
}

/// Friends, gifts and notices, when a session starts.
namespace SocialSession {

void StartFriends(bool isOtherUser);
void TakeGifts(const golf::session_state& state, bool isOtherUser);
/// The message of a friend that started the game.
void AnalyzeNotification();
/// Those of the social network.
void RequestFriends();
void TakeNotificationSettings(const golf::session_state& state);
/// A match or a lucky shot is over: friends whom the player put off until then ask again.
void OnMatchFinished();
/// Messages about friends and missions may show again.
void ResumeNotices();
/// A friend's gift, tapped on the device's screen, started the game.
bool IsOpenedByGift();
/// Shows the page that belongs to what the player was called for, or to a room that is open; false when there is neither.
bool OpenFirstPage();

}  // namespace SocialSession
