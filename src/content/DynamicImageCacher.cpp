#include "content/DynamicImageCacher.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"
#include "engine/picture/Texture.h"

REGISTER(DynamicImageCacher::SpriteIdentifier) {
    FIELDS(id, sprite);
}
REGISTER(DynamicImageCacher::TextureIdentifier) {
    FIELDS(id, texture);
}
REGISTER(DynamicImageCacher) {
    FIELDS(allSprites, allTextures);
}

namespace {

template <typename T>
const T* Find(const std::vector<T>& all, const std::string& id) {
    const auto found = std::ranges::find(all, id, &T::id);
    return id.empty() || found == all.end() ? nullptr : &*found;
}

}  // namespace

void DynamicImageCacher::LoadSpriteWithID(IListener& listener, const std::string& id) const {
    if (const SpriteIdentifier* found = Find(allSprites, id))
        listener.OnSpriteLoaded(*found);
    else
        listener.OnSpriteLoadingFailed(id);
}
void DynamicImageCacher::LoadSpriteWithID(const std::string& id, const std::function<void(bool, Sprite*)>& callback) const {
    callback(Find(allSprites, id), GetLoadedSprite(id));
}
void DynamicImageCacher::LoadTextureWithID(IListener& listener, const std::string& id) const {
    if (const TextureIdentifier* found = Find(allTextures, id))
        listener.OnTextureLoaded(*found);
    else
        listener.OnTextureLoadingFailed(id);
}
void DynamicImageCacher::LoadTextureWithID(const std::string& id,
                                           const std::function<void(bool, const std::shared_ptr<Texture>&)>& callback) const {
    callback(Find(allTextures, id), GetLoadedTexture(id));
}

Sprite* DynamicImageCacher::GetLoadedSprite(const std::string& id) const {
    const SpriteIdentifier* found = Find(allSprites, id);
    return found ? found->sprite.Get() : nullptr;
}
std::shared_ptr<Texture> DynamicImageCacher::GetLoadedTexture(const std::string& id) const {
    const TextureIdentifier* found = Find(allTextures, id);
    return found ? found->texture : nullptr;
}
