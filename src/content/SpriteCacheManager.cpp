#include "content/SpriteCacheManager.h"

#include <algorithm>

#include "engine/canvas/Sprite.h"
#include "engine/data/Expect.h"
#include "engine/objects/TypeInfo.h"
#include "engine/picture/Texture.h"
#include "engine/web/Http.h"

REGISTER(SpriteCacheManager) {}

namespace {

constexpr int noLimit = -1, temporaryPictures = 60;
constexpr int smallestPicture = 8;  // pixels; web servers send such a one in place of a missing picture
constexpr size_t mostPictureBytes = size_t{4} << 20;
constexpr float longestFetch = 3;  // seconds; meanwhile every other picture of its category waits

Ref<SpriteCacheManager> instance;

}  // namespace

Sprite* SpritesCacheController::Get(const std::string& url, ISpriteCache::Received onReceived, ISpriteCache::Failed onFailed) {
    if (const auto known = cachedSpritesById.find(url); known != cachedSpritesById.end() && known->second) {
        Sprite* sprite = known->second.Get();
        if (const auto place = std::ranges::find(lruSpriteIds, url); place != lruSpriteIds.end())
            lruSpriteIds.splice(lruSpriteIds.end(), lruSpriteIds, place);
        onReceived(sprite, url);
        return sprite;
    }
    std::vector<RequestData>& waiting = RequestQueue[url];
    waiting.push_back({std::move(onReceived), std::move(onFailed)});
    if (waiting.size() == 1) {
        urlsQueue.push_back(url);
        FetchNext();
    }
    return nullptr;
}

void SpritesCacheController::Remove(const std::string& url) {
    cachedSpritesById.erase(url);
    lruSpriteIds.remove(url);
}

void SpritesCacheController::FetchNext() {
    if (!currentUrl.empty() || urlsQueue.empty()) return;
    currentUrl = urlsQueue.front();
    urlsQueue.pop_front();
    HttpOrder order;
    order.url = currentUrl;
    order.mostBytes = mostPictureBytes;
    order.totalSeconds = longestFetch;
    Http::Send(std::move(order), [self = weak_from_this()](const HttpRequest& answer) {
        if (const auto alive = self.lock()) alive->OnFetched(answer);
    });
}

void SpritesCacheController::OnFetched(const HttpRequest& answer) {
    const std::string url = std::exchange(currentUrl, {});
    const std::vector<RequestData> waiting = std::move(RequestQueue.extract(url).mapped());
    std::shared_ptr<Texture> texture = answer.Succeeded() ? Texture::FromBytes(answer.Body()) : nullptr;
    if (texture && texture->Width() <= smallestPicture && texture->Height() <= smallestPicture) texture.reset();
    if (texture) {
        const Ref<Sprite> sprite = Insert(url, std::move(texture));
        for (const RequestData& caller : waiting) caller.OnReceivedCallback(sprite.Get(), url);
    } else {
        for (const RequestData& caller : waiting)
            if (caller.OnFailedCallback) caller.OnFailedCallback(url);
    }
    FetchNext();
}

Sprite* SpritesCacheController::Insert(const std::string& url, std::shared_ptr<Texture> texture) {
    if (SPRITES_CACHE_SIZE > 0 && static_cast<int>(cachedSpritesById.size()) >= SPRITES_CACHE_SIZE) {
        const auto oldest = cachedSpritesById.find(lruSpriteIds.front());
        if (oldest->second) Assets::Unload(*oldest->second);
        cachedSpritesById.erase(oldest);
        lruSpriteIds.pop_front();
    }
    Sprite& sprite = Sprite::From(std::move(texture), url);
    cachedSpritesById.insert_or_assign(url, Ref<Sprite>(&sprite));
    lruSpriteIds.remove(url);
    lruSpriteIds.push_back(url);
    return &sprite;
}

SpriteCacheManager* SpriteCacheManager::Instance() {
    return instance.Get();
}

void SpriteCacheManager::OnWake() {
    instance = this;
    spritesCacheControllerDictionary = {{PERMANENT_CATEGORY, std::make_shared<SpritesCacheController>(noLimit)},
                                        {TEMPORARY_CATEGORY, std::make_shared<SpritesCacheController>(temporaryPictures)}};
    ServeRoomsBelow<ISpriteCache>(this);
}

SpritesCacheController& SpriteCacheManager::Category(const std::string& category) {
    const auto found = spritesCacheControllerDictionary.find(category);
    Expect(found != spritesCacheControllerDictionary.end(), "there is no category of pictures named " + category);
    return *found->second;
}

Sprite* SpriteCacheManager::GetSpriteFromCache(const std::string& url, const char* category, int /*textureSize*/, Received onReceived,
                                               Failed onFailed) {
    return Category(category).Get(url, std::move(onReceived), std::move(onFailed));
}

void SpriteCacheManager::RemoveSpriteFromCache(const std::string& url) {
    for (const auto& [name, controller] : spritesCacheControllerDictionary) controller->Remove(url);
}

int SpriteCacheManager::GetCacheSize(const std::string& category) {
    return Category(category).SPRITES_CACHE_SIZE;
}
void SpriteCacheManager::SetCacheSize(const std::string& category, int size) {
    Category(category).SPRITES_CACHE_SIZE = size;
}
