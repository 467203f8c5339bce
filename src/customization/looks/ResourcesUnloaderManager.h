#pragma once

#include "core/scene/Manager.h"

/// Frees what nobody uses any more while a page changes, when a short halt isn't noticed.
class ResourcesUnloaderManager final : public Manager<ResourcesUnloaderManager> {
public:
    /// Served at the next change of page, but not before so many seconds have gone; delays add up.
    void RequestUnloadUnusedAssets(float delay = 0);
    void RequestUnloadUnusedAssetsNow();
    void OnPageChanged() { pageChanged = true; }

    void OnWake() override;

private:
    Routine Check();
    void Unload();

    int unloadRequests = 0;
    float delay = 0;
    bool pageChanged = false;
};
