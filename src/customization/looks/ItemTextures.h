#pragma once

#include <memory>
#include <string>

#include "engine/picture/Texture.h"

/// The pictures that are wrapped around balls and clubs: read on first use, shared by all who wear them.
namespace ItemTextures {

/// Null when there is none of that name.
inline std::shared_ptr<Texture> Load(const std::string& file) {
    return Texture::Load(file, {TextureFilter::Trilinear, TextureWrap::Repeat, true, 4});
}

}  // namespace ItemTextures
