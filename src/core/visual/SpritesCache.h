#pragma once

#include <list>
#include <map>
#include <string>

#include "engine/objects/Ref.h"

class Sprite;

/// Pictures that came at run time, by any id. When there are too many, the one that nobody asked for the longest time is unloaded.
class SpritesCache {
public:
    explicit SpritesCache(int picturesCap = 0) : picturesCap(picturesCap) {}

    int picturesCap;  // 0 or less: as many as come. A lower one takes effect picture by picture, as new ones come

    bool SpriteIsCached(const std::string& id) const;
    /// Null when it isn't there.
    Sprite* Find(const std::string& id);
    /// Whoever shows the one that had this id before keeps it.
    void Add(const std::string& id, Sprite& sprite);
    /// Nobody can show it any more.
    void Remove(const std::string& id);
    /// Whoever shows it keeps it.
    void Forget(const std::string& id);
    /// Unloads none of them.
    void ClearCache();

    std::string ToString() const;

private:
    std::map<std::string, Ref<Sprite>> cachedSpritesById;
    std::list<std::string> lruSpriteIds;  // the next to go first
};
