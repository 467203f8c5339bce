#pragma once

#include "content/DownloadsBaseManager.h"
#include "content/downloads/ExternalSpriteDownloadManager.h"
#include "engine/objects/Event.h"

/// What players wear and didn't get with the game: the looks of balls, trails, hole effects and clubs. They are designer assets like those
/// of the game; whoever listens looks them up anew. Waits for the start-up sequence, and keeps the server informed of what this device can
/// show.
class CustomizationDownloadManager final : public DownloadsBaseManager<CustomizationDownloadManager, ExternalSpriteDownloadManager> {
public:
    Event<const std::string&> OnBundleLoadedInRam;  // the pack's name

    float longestWait = 8;  // real seconds

    void StartDownloadBundles() { Component::Start(WaitFirstTutorialAndLoadBundles()); }
    /// The game is ready but for this. It waits for a while at most; what comes later is put on when it comes.
    void BeginWait();
    /// What the player wears isn't all here yet, and the game still waits for it.
    bool IsWaitedFor() const;
    /// Nothing, when it isn't forced and no pack came since the last time.
    void SyncBundleIdsWithServer(bool force);
    /// The number behind the last "_"; -1 when there is none.
    static int ExtractPackageNumericId(const std::string& name);

    void OnFrame() override;

private:
    Names NamedPacks() const override;
    bool AreWantedAtOnce() const override { return false; }
    void OnRequestedBundleLoadedSuccessfully(const std::string& bundle, const PackAssets&) override { OnBundleLoadedInRam.Raise(bundle); }
    void OnNewBundleDownloadSucceeded(const std::string&) override { newBundlesDownloaded = true; }

    double endOfWait = 0;  // real time
    bool newBundlesDownloaded = false;
    double lastSyncWithServerTime = -1;  // frame time
};
