#pragma once

#include <string>

#include "content/packs/ZOAssetBundlesWorker.h"
#include "engine/objects/Component.h"

/// One category of content packs. Lives in the main scene for the whole run.
class ZOAssetBundlesManager : public Component, public Corvalen::ZOAssetBundles::ZOAssetBundlesWorker {
public:
    using Pack = Corvalen::ZOAssetBundles::Pack;
    using PriorityLayer = Corvalen::ZOAssetBundles::PriorityLayer;

    std::string identifierName;  // names its folder on the server

    /// What is under way goes on; nothing new is begun.
    void SetPause(bool value) { pause = value; }
    bool IsPaused() const { return pause; }

    // Who overrides these calls them.
    void OnWake() override;
    void OnFrame() override;
    void OnDestroy() override;

protected:
    /// Asks the content server what there is. Does nothing the second time.
    void Begin();

private:
    void ApplicationOnLowMemory() { FreeMemoryImmediate(); }

    bool pause = false;
};
