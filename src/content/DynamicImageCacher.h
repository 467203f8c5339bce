#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/scene/Manager.h"
#include "engine/canvas/Sprite.h"

class Texture;

/// Pictures that designers put at hand under an id. Nothing is fetched: every question is answered at once.
class DynamicImageCacher final : public Manager<DynamicImageCacher> {
public:
    struct SpriteIdentifier {
        std::string id;
        Ref<Sprite> sprite;
    };
    struct TextureIdentifier {
        std::string id;
        std::shared_ptr<Texture> texture;
    };
    class IListener {
    public:
        virtual ~IListener() = default;
        virtual void OnSpriteLoaded(const SpriteIdentifier& found) = 0;
        virtual void OnSpriteLoadingFailed(const std::string& id) = 0;
        virtual void OnTextureLoaded(const TextureIdentifier& found) = 0;
        virtual void OnTextureLoadingFailed(const std::string& id) = 0;
    };

    // The first one of that id counts.
    std::vector<SpriteIdentifier> allSprites;
    std::vector<TextureIdentifier> allTextures;

    void LoadSpriteWithID(IListener& listener, const std::string& id) const;
    void LoadSpriteWithID(const std::string& id, const std::function<void(bool isFound, Sprite*)>& callback) const;
    void LoadTextureWithID(IListener& listener, const std::string& id) const;
    void LoadTextureWithID(const std::string& id, const std::function<void(bool isFound, const std::shared_ptr<Texture>&)>& callback) const;

    // Null when there is none.
    Sprite* GetLoadedSprite(const std::string& id) const;
    std::shared_ptr<Texture> GetLoadedTexture(const std::string& id) const;
};
