#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Rect.h"

class Texture;

/// One glyph after shaping, in parts of the font size.
struct ShapedGlyph {
    uint32_t glyph = 0, cluster = 0;  // cluster: index of its first character
    float advance = 0, x = 0, y = 0;
};

/// A glyph that stands in an atlas page. Pixels; the origin is the glyph's own.
struct GlyphPicture {
    std::shared_ptr<Texture> page;
    Rect area;   // on the page, 0..1
    Rect place;  // around the origin, y upwards
};

/// The fonts of the game and the pictures of their letters.
class Fonts {
public:
    /// Reads fonts.txt, with lines of use and file name.
    static void Load(const std::string& folder);
    static void Forget();

    /// The font that draws a character for a use ("title", "text"): the first that has it.
    static int FaceFor(std::string_view use, char32_t character);
    static int FirstFace(std::string_view use);
    static bool Has(int face, char32_t character);

    // In parts of the font size
    static float Ascent(int face);
    static float Descent(int face);  // below 0

    static std::vector<ShapedGlyph> Shape(int face, std::u32string_view text, size_t from, size_t count, uint32_t script, bool rightToLeft);

    struct GlyphLook {
        int face = 0;
        uint32_t glyph = 0;
        int pixels = 0;   // font size
        int outline = 0;  // quarter pixels around the letter
        bool bold = false;
        auto operator<=>(const GlyphLook&) const = default;
    };
    /// Null for a glyph without a picture, such as a blank.
    static const GlyphPicture* Picture(const GlyphLook& look);
};
