#include "core/visual/SpritesCache.h"

#include <algorithm>

#include "engine/canvas/Sprite.h"

bool SpritesCache::SpriteIsCached(const std::string& id) const {
    const auto known = cachedSpritesById.find(id);
    return known != cachedSpritesById.end() && known->second;
}

Sprite* SpritesCache::Find(const std::string& id) {
    if (!SpriteIsCached(id)) return nullptr;
    lruSpriteIds.splice(lruSpriteIds.end(), lruSpriteIds, std::ranges::find(lruSpriteIds, id));
    return cachedSpritesById.at(id).Get();
}

void SpritesCache::Add(const std::string& id, Sprite& sprite) {
    Forget(id);
    if (picturesCap > 0 && static_cast<int>(cachedSpritesById.size()) >= picturesCap) Remove(lruSpriteIds.front());
    cachedSpritesById[id] = &sprite;
    lruSpriteIds.push_back(id);
}

void SpritesCache::Remove(const std::string& id) {
    if (SpriteIsCached(id)) Assets::Unload(*cachedSpritesById.at(id));
    Forget(id);
}
void SpritesCache::Forget(const std::string& id) {
    cachedSpritesById.erase(id);
    lruSpriteIds.remove(id);
}

void SpritesCache::ClearCache() {
    cachedSpritesById.clear();
    lruSpriteIds.clear();
}

std::string SpritesCache::ToString() const {
    std::string ids;
    for (const std::string& id : lruSpriteIds) ids += (ids.empty() ? "" : ", ") + id;
    return "LruSpriteIds: " + (ids.empty() ? "- no sprites cached" : ids);
}
