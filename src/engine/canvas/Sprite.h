#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/canvas/RectPlace.h"
#include "engine/objects/Asset.h"

class Texture;

/// A picture for canvases: a part of an atlas page, or a whole texture.
class Sprite final : public Asset {
public:
    std::shared_ptr<Texture> texture;
    Rect area{0, 0, 1, 1};  // on the texture, 0..1 from its upper left corner
    Vector2 size;           // in canvas units
    Edges border;           // these edges keep their size when the sprite is stretched; all 0 for a plain one
    bool isOpaque = false;  // hides whatever lies behind it

    bool IsNinePart() const { return border != Edges{}; }

    /// By name, whatever the case. Null when there is none; says so in the log once.
    static Sprite* Find(std::string_view name);
    /// From a picture that came at run time, such as a player's photo. Lives until it is unloaded.
    static Sprite& From(std::shared_ptr<Texture> texture, std::string name = {});
    /// Reads atlas.txt and its pages from a folder of the game.
    static bool LoadAtlas(const std::string& folder);
};
