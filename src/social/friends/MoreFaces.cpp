#include "social/friends/MoreFaces.h"

#include <algorithm>

#include "content/SpriteCacheManager.h"
#include "social/friends/FriendsManager.h"

static constexpr const char* faces = ISpriteCache::TEMPORARY_CATEGORY;

MoreFaces::MoreFaces() {
    constexpr int most = 250;
    SpriteCacheManager* cache = SpriteCacheManager::Instance();
    if (!cache) return;
    before = cache->GetCacheSize(faces);
    wanted = std::max(before, std::min(most, static_cast<int>(FriendsManager::Instance()->Friends().AllFriends().size())));
    cache->SetCacheSize(faces, wanted);
}

MoreFaces::~MoreFaces() {
    SpriteCacheManager* cache = SpriteCacheManager::Instance();
    if (cache && cache->GetCacheSize(faces) == wanted) cache->SetCacheSize(faces, before);
}
