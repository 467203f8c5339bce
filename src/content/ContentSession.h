#pragma once

#include <string>

/// Content packs and pictures from the web, when a session starts.
namespace ContentSession {

/// A player's picture: fetched anew the next time.
void RemoveSpriteFromCache(const std::string& url);
/// Tells what this device can show of the things that players wear.
void SyncBundleIdsWithServer();
/// Of the last session; those of this one are asked for anew.
void UnloadPromotions();
/// They may wait until the player has answered the first questions.
void ResumeDownloads();

/// The looks of what the player wears, which the first picture waits for.
struct MandatoryDownloads {
    bool isPending = false;
    float progress = 1;  // 0..1
};
MandatoryDownloads GetMandatoryDownloads();
/// The list of these looks has come, or isn't being fetched.
bool IsManifestReady();
/// What is worn comes first, then what else the player owns.
void DownloadCustomization();

}  // namespace ContentSession
