#include "content/ContentSession.h"

#include "content/SpriteCacheManager.h"

void ContentSession::RemoveSpriteFromCache(const std::string& url) {
    if (SpriteCacheManager* pictures = SpriteCacheManager::Instance()) pictures->RemoveSpriteFromCache(url);
}
