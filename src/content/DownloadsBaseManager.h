#pragma once

#include "content/downloads/ZOAssetBundlesManager.h"
#include "engine/objects/Ref.h"
#include "engine/objects/World.h"

/// Base of the game's content categories: `class BadgesDownloadManager : public DownloadsBaseManager<BadgesDownloadManager>`. There is one
/// of each in the main scene, and it asks the server what there is as soon as it starts. What several have in common goes in between as
/// `Base`.
template <typename T, typename Base = ZOAssetBundlesManager>
class DownloadsBaseManager : public Base {
public:
    /// Null before the main scene is loaded.
    static T* Get() {
        static Ref<T> instance;
        if (!instance && World::Exists()) instance = Ref<T>(World::Current().FindFirst<T>());
        return instance.Get();
    }
    void EnableOperations() { this->SetPause(false); }

    /// Who overrides it calls it.
    void OnStart() override {
        this->Begin();
        Base::OnStart();
    }
};
