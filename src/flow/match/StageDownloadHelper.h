#pragma once

/// Asks for the courses that the player will meet next, before anybody waits for them.
namespace StageDownloadHelper {

/// Those of the first real matches, also into memory.
void PreloadFirstHolesForTutorial();
/// Those of the player's next level; nothing while a new player is still learning.
void DownloadBundlesInBackground();

}  // namespace StageDownloadHelper
