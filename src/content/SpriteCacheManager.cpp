#include "content/SpriteCacheManager.h"

#include "engine/data/Expect.h"
#include "engine/objects/TypeInfo.h"

REGISTER(SpriteCacheManager) {}

namespace {

constexpr int noLimit = -1, temporaryPictures = 60;

Ref<SpriteCacheManager> instance;

}  // namespace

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
    for (const auto& [name, controller] : spritesCacheControllerDictionary) controller->Cache.Forget(url);
}

int SpriteCacheManager::GetCacheSize(const std::string& category) {
    return Category(category).Cache.picturesCap;
}
void SpriteCacheManager::SetCacheSize(const std::string& category, int size) {
    Category(category).Cache.picturesCap = size;
}
