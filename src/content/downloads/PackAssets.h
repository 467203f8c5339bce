#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/objects/Asset.h"

namespace Corvalen::ZOAssetBundles {
class Pack;
}

/// What designers put into a pack, ready for use as long as this lives: each drawing "pictures/<name>.png" is a sprite of that name, the
/// XML files that stand in no folder are read as designer assets, and everything else is the game's own by its path (PackFiles).
class PackAssets {
public:
    /// No two of them have the same place.
    PackAssets(std::string place, const std::shared_ptr<const Corvalen::ZOAssetBundles::Pack>& pack);
    ~PackAssets();
    PackAssets(const PackAssets&) = delete;

    /// In the order of the pack.
    template <typename T>
    std::vector<T*> All() const {
        std::vector<T*> found;
        for (const Ref<Asset>& asset : assets)
            if (T* fitting = dynamic_cast<T*>(asset.Get())) found.push_back(fitting);
        return found;
    }

private:
    std::string place;
    std::vector<Ref<Asset>> assets;
};
