#include "content/downloads/PackAssets.h"

#include "content/packs/Pack.h"
#include "content/packs/PackFiles.h"
#include "engine/canvas/Sprite.h"
#include "engine/picture/Texture.h"

namespace {

constexpr std::string_view pictures = "pictures/", pictureEnding = ".png", recordEnding = ".xml";
constexpr float pixelsPerUnit = 2;  // as in the game's own atlas

Sprite* ReadSprite(const std::string& file) {
    const std::shared_ptr<Texture> texture = Texture::Load(file);
    if (!texture) return nullptr;
    texture->DecodeAhead();
    Sprite& sprite = Sprite::From(texture, file.substr(pictures.size(), file.size() - pictures.size() - pictureEnding.size()));
    sprite.size = sprite.size / pixelsPerUnit;
    return &sprite;
}

}  // namespace

PackAssets::PackAssets(std::string givenPlace, const std::shared_ptr<const Corvalen::ZOAssetBundles::Pack>& pack)
    : place(std::move(givenPlace)) {
    PackFiles::Add(place, pack);
    for (const auto& [file, bytes] : pack->Entries())
        if (file.starts_with(pictures) && file.ends_with(pictureEnding))
            if (Sprite* sprite = ReadSprite(file)) assets.emplace_back(sprite);
    for (const auto& [file, bytes] : pack->Entries()) {
        if (file.find('/') != std::string::npos || !file.ends_with(recordEnding)) continue;
        const std::vector<Ref<Asset>> records = Assets::LoadText(bytes, place + "/" + file);
        assets.insert(assets.end(), records.begin(), records.end());
    }
}

PackAssets::~PackAssets() {
    for (const Ref<Asset>& asset : assets)
        if (asset) Assets::Unload(*asset);
    PackFiles::Remove(place);
}
