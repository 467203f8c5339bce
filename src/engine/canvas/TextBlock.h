#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/Sprite.h"
#include "engine/math/Color.h"

class TextStyle;

/// How a stretch of characters looks.
struct CharacterLook {
    float size = 28;  // units
    float rise = 0;   // units above the baseline
    bool bold = false, italic = false;
    bool hasColor = false;
    Color color;
    Ref<TextStyle> style;
    Ref<Sprite> sprite;  // stands in place of the character

    bool operator==(const CharacterLook&) const = default;
};

/// A text after reading its mark-up: characters, and the number of each one's look.
struct MarkedText {
    std::u32string characters;
    std::vector<uint16_t> lookOf;
    std::vector<CharacterLook> looks;

    static MarkedText Read(std::string_view text, bool withMarkup, const CharacterLook& base, const std::vector<std::string>& sprites,
                           bool upperCase);
};

/// A text broken into lines. Places are units from the upper left corner, y upwards.
class TextBlock {
public:
    struct Settings {
        std::string font = "text";
        float width = 1e9f;
        float lineSpacing = 1;
        float scale = 1;           // of all sizes
        float align = 0;           // 0 left, 1 right
        size_t most = ~size_t{0};  // characters; what comes after them is replaced by "…"
    };
    TextBlock(const MarkedText& text, const Settings& settings);

    struct Glyph {
        int face = 0;
        uint32_t glyph = 0;
        uint16_t look = 0, line = 0;
        Vector2 at;  // of its origin, on the baseline
        float width = 0;
    };
    struct Line {
        float baseline = 0, ascent = 0, descent = 0, left = 0, width = 0;
        size_t first = 0, end = 0;  // characters
    };

    const std::vector<Glyph>& Glyphs() const { return glyphs; }
    const std::vector<Line>& Lines() const { return lines; }
    const std::vector<CharacterLook>& Looks() const { return looks; }
    float Width() const { return width; }
    float Height() const { return height; }
    float Scale() const { return settings.scale; }
    /// A word was longer than a line and had to be cut.
    bool CutsWords() const { return cutsWords; }

    /// The edge before the n-th character.
    Vector2 CaretAt(size_t character) const;
    size_t CharacterAt(Vector2 point) const;

private:
    struct Run {
        size_t from, count;
        int face;
        uint32_t script;
        uint8_t level;
        uint16_t look;
    };

    struct Breaks {
        std::vector<size_t> ends;  // of the lines
        bool cutWords = false;
    };

    void AddParagraph(size_t from, size_t end);
    Breaks BreaksFor(float room, const std::vector<float>& advances, size_t from, size_t end) const;
    Breaks Balanced(Breaks breaks, const std::vector<float>& advances, size_t from, size_t end) const;
    std::vector<Run> RunsOf(size_t from, size_t end) const;
    std::vector<float> AdvancesOf(const std::vector<Run>& runs, size_t from, size_t end) const;
    static std::vector<Run> Arrange(std::vector<Run> runs, size_t from, size_t end);
    void AddLine(const std::vector<Run>& paragraph, size_t from, size_t end);
    void MakeRoom(Line& line, const CharacterLook& look) const;
    float AddRun(const Run& run, float start);
    void AlignLines(float align);

    std::u32string characters;
    std::vector<uint16_t> lookOf;
    std::vector<CharacterLook> looks;
    Settings settings;

    std::vector<Glyph> glyphs;
    std::vector<Line> lines;
    std::vector<Vector2> carets;  // left and right edge of each character on its line
    float width = 0, height = 0;
    bool cutsWords = false;
};
