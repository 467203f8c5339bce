#include "content/CourseContent.h"

// Every landscape comes with the game, together with its holes and the shots that bots know there.
namespace CourseContent {

bool IsInitialized() {
    return true;
}
bool AreDownloaded(int /*envId*/, const Holes& /*holes*/) {
    return true;
}
bool AreLoaded(int /*envId*/, const Holes& /*holes*/) {
    return true;
}
bool AreDownloading(int /*envId*/, const Holes& /*holes*/) {
    return false;
}
void StartDownload(int /*envId*/, const Holes& /*holes*/, bool /*loadInRam*/, bool /*isHighPriority*/) {}
float DownloadProgress(int /*envId*/, const Holes& /*holes*/) {
    return 1;
}
float LoadProgress(int /*envId*/, const Holes& /*holes*/) {
    return 1;
}
Routine LoadSharedAssetBundlesSequentially(int /*envId*/) {
    co_return;
}
void UnloadSharedBundles(int /*envId*/) {}
void PrioritizeLuckyShotHole(int /*envId*/, int /*hole*/) {}

bool AreBundlesChanged() {
    return false;
}
void OnBundlesChanged() {
    HolesAreOutdated.Raise();
}

}  // namespace CourseContent
