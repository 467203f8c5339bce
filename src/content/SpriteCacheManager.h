#pragma once

#include <deque>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "config/RoomsAbove.h"
#include "engine/objects/Component.h"
#include "engine/objects/Ref.h"

class HttpRequest;
class Texture;

/// The pictures of one category: in memory only, fetched one after another.
class SpritesCacheController : public std::enable_shared_from_this<SpritesCacheController> {
public:
    explicit SpritesCacheController(int size) : SPRITES_CACHE_SIZE(size) {}

    Sprite* Get(const std::string& url, ISpriteCache::Received onReceived, ISpriteCache::Failed onFailed);
    void Remove(const std::string& url);

    int SPRITES_CACHE_SIZE;  // 0 or less: as many as come. A lower one takes effect picture by picture, as new ones come

private:
    struct RequestData {
        ISpriteCache::Received OnReceivedCallback;
        ISpriteCache::Failed OnFailedCallback;
    };

    void FetchNext();
    void OnFetched(const HttpRequest& answer);
    Sprite* Insert(const std::string& url, std::shared_ptr<Texture> texture);

    std::map<std::string, Ref<Sprite>> cachedSpritesById;
    std::list<std::string> lruSpriteIds;  // the one first that nobody asked for the longest time
    std::map<std::string, std::vector<RequestData>> RequestQueue;
    std::deque<std::string> urlsQueue;
    std::string currentUrl;  // empty while nothing is fetched
};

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
