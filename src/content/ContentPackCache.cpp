#include "content/ContentPackCache.h"

#include "content/downloads/ZOAssetBundlesManager.h"
#include "engine/objects/TypeInfo.h"

REGISTER(ContentPackCache) {}

bool ContentPackCache::Clear() {
    return ZOAssetBundlesControl::ClearCache();
}
