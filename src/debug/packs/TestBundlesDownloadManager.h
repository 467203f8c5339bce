#pragma once

#include "content/downloads/ZOAssetBundlesManager.h"

/// A category of packs that the game never asks for, to try out how packs come and go.
class TestBundlesDownloadManager final : public ZOAssetBundlesManager {
public:
    /// The one in the scene; null without one.
    static TestBundlesDownloadManager* Instance();

private:
    static inline Ref<TestBundlesDownloadManager> instance;
};
