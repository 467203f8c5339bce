#include "debug/packs/TestBundlesDownloadManager.h"

#include "engine/objects/TypeInfo.h"
#include "engine/objects/World.h"

REGISTER(TestBundlesDownloadManager, ZOAssetBundlesManager) {}

TestBundlesDownloadManager* TestBundlesDownloadManager::Instance() {
    if (!instance) instance = World::Current().FindFirst<TestBundlesDownloadManager>();
    return instance.Get();
}
