#include "content/ContentPackCache.h"

#include "content/packs/ZOAssetBundlesCaching.h"
#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"

REGISTER(ContentPackCache) {}

bool ContentPackCache::Clear() {
    const bool isCleared = Corvalen::ZOAssetBundles::ZOAssetBundlesCaching::ClearCache();
    if (!isCleared) Log::Warning("ZOAssetBundle: can't clear cache because is in use, please retry at application startup!");
    return isCleared;
}
