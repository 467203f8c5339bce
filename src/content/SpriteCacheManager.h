#pragma once

#include <map>
#include <memory>
#include <string>

#include "config/RoomsAbove.h"
#include "core/visual/SpritesCacheController.h"
#include "engine/objects/Component.h"

/// Players' pictures, by their addresses.
class SpriteCacheManager final : public Component, public ISpriteCache {
public:
    static SpriteCacheManager* Instance();

    void OnWake() override;

    Sprite* GetSpriteFromCache(const std::string& url, const char* category, int textureSize, Received onReceived,
                               Failed onFailed) override;
    /// Fetched anew the next time. Who shows it keeps it.
    void RemoveSpriteFromCache(const std::string& url);

    int GetCacheSize(const std::string& category);
    void SetCacheSize(const std::string& category, int size);

private:
    SpritesCacheController& Category(const std::string& category);

    // Shared by a clone, which no scene makes.
    std::map<std::string, std::shared_ptr<SpritesCacheController>> spritesCacheControllerDictionary;
};
