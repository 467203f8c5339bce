#pragma once

#include <string>

/// Content packs and pictures from the web, when a session starts.
namespace ContentSession {

/// A player's picture: fetched anew the next time.
void RemoveSpriteFromCache(const std::string& url);
inline void SyncBundleIdsWithServer() {}
/// In the background, for the next match.
inline void DownloadNextCourse() {}
/// They wait until the player has answered the first questions.
inline void ResumeDownloads() {}

/// What the game can't be played without.
struct MandatoryDownloads {
    bool isPending = false;
    float progress = 1;  // 0..1
};
inline MandatoryDownloads GetMandatoryDownloads() {
    return {};
}
/// The list of what there is to download has come, or isn't being fetched.
inline bool IsManifestReady() {
    return true;
}
/// Clubs, ball skins and effects; the most important ones first.
inline void DownloadCustomization() {}

}  // namespace ContentSession
