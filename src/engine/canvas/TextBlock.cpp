#include "engine/canvas/TextBlock.h"

#include <fribidi.h>
#include <hb.h>

#include <algorithm>
#include <utility>

#include "engine/canvas/Fonts.h"
#include "engine/canvas/Text.h"
#include "engine/data/Numbers.h"
#include "engine/data/Utf8.h"

namespace {

constexpr char32_t spriteCharacter = 0xFFFC, ellipsis = 0x2026;
constexpr size_t longestTag = 200, mostOpenTags = 100, mostLooks = 1000;  // texts may come from outside

/// Reads one mark-up text; what is no mark-up goes into the characters as it stands.
class MarkupReader {
public:
    MarkupReader(MarkedText& out, const CharacterLook& base, const std::vector<std::string>& sprites, bool upperCase)
        : out(out), base(base), sprites(sprites), upperCase(upperCase) {
        open.push_back({"", base});
    }

    void Read(std::string_view text) {
        while (!text.empty()) {
            if (text.front() == '<') {
                size_t end = text.substr(0, longestTag).find('>');
                if (end != std::string_view::npos && Tag(text.substr(1, end - 1))) {
                    text.remove_prefix(end + 1);
                    continue;
                }
            }
            Add(Utf8::Next(text));
        }
    }

    void Add(char32_t character) {
        if (character == Text::literalMark) return;
        out.characters += upperCase ? Utf8::Upper(character) : character;
        out.lookOf.push_back(NumberOf(open.back().look));
    }

private:
    struct Open {
        std::string name;
        CharacterLook look;
    };

    uint16_t NumberOf(const CharacterLook& look) {
        if (!out.looks.empty() && out.looks.back() == look) return static_cast<uint16_t>(out.looks.size() - 1);
        auto known = std::ranges::find(out.looks, look);
        if (known == out.looks.end()) {
            if (out.looks.size() == mostLooks) return 0;
            known = out.looks.insert(known, look);
        }
        return static_cast<uint16_t>(known - out.looks.begin());
    }

    static std::string_view Unquoted(std::string_view text) {
        text = Utf8::Trimmed(text);
        if (text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front())
            return text.substr(1, text.size() - 2);
        return text;
    }

    /// "32" is a size of its own, "150%" and "1.5em" a part of the present one, "+4" and "-4" a step from it.
    static bool ReadLength(std::string_view text, float present, float& value) {
        float unit = 1;
        bool isPart = true;
        if (text.ends_with('%')) {
            text.remove_suffix(1);
            unit = present / 100;
        } else if (text.ends_with("em")) {
            text.remove_suffix(2);
            unit = present;
        } else {
            isPart = false;
        }
        bool isStep = !isPart && (text.starts_with('+') || text.starts_with('-'));
        std::optional<float> number = Numbers::ParseSingle(text);
        if (number) value = *number * unit + (isStep ? present : 0);
        return number.has_value();
    }

    /// False when this is no mark-up that texts know.
    bool Tag(std::string_view tag) {
        if (tag.starts_with('/')) return Close(Utf8::Lower(Utf8::Trimmed(tag.substr(1))));
        if (open.size() > mostOpenTags) return false;
        size_t split = tag.find_first_of("= ");
        std::string name = Utf8::Lower(tag.substr(0, split));
        std::string_view value = split == std::string_view::npos ? std::string_view() : Unquoted(tag.substr(split + 1));
        CharacterLook look = open.back().look;

        if (name == "b")
            look.bold = true;
        else if (name == "i")
            look.italic = true;
        else if (name == "size") {
            if (!ReadLength(value, value.ends_with('%') ? base.size : look.size, look.size)) return false;
            look.size = std::clamp(look.size, 1.0f, 400.0f);
        } else if (name == "color") {
            std::optional<Color> color = Color::Parse(value.starts_with('#') ? std::string(value) : Utf8::Lower(value));
            if (!color) return false;
            look.color = *color;
            look.hasColor = true;
        } else if (name == "voffset") {
            if (value.starts_with('+')) value.remove_prefix(1);
            float length = 0;
            std::optional<float> plain = Numbers::ParseSingle(value);
            if (plain)
                length = *plain;
            else if (!ReadLength(value, look.size, length))
                return false;
            look.rise = length;
        } else if (name == "sup") {
            look.rise += look.size * 0.35f;
            look.size *= 0.6f;
        } else if (name == "sub") {
            look.rise -= look.size * 0.15f;
            look.size *= 0.6f;
        } else if (name == "material") {
            look.style = Assets::Find<TextStyle>(value);
        } else if (name == "sprite") {
            return AddSprite(value);
        } else {
            return false;
        }
        open.push_back({std::move(name), look});
        return true;
    }

    bool Close(const std::string& name) {
        auto last = std::find_if(open.rbegin(), open.rend() - 1, [&](const Open& tag) { return tag.name == name; });
        if (last == open.rend() - 1)
            return name == "b" || name == "i" || name == "size" || name == "color" || name == "material" || name == "voffset";
        open.erase(std::next(last).base());
        return true;
    }

    bool AddSprite(std::string_view value) {
        size_t equals = value.find('=');
        std::string_view kind = value.substr(0, equals == std::string_view::npos ? 0 : equals);
        std::string_view which = Unquoted(equals == std::string_view::npos ? value : value.substr(equals + 1));
        std::optional<int> index = Numbers::ParseInt(which);
        CharacterLook look = open.back().look;
        if (kind != "name" && index) {
            if (*index < 0 || *index >= static_cast<int>(sprites.size())) return true;
            look.sprite = Sprite::Find(sprites[static_cast<size_t>(*index)]);
        } else {
            look.sprite = Sprite::Find(which);
        }
        if (!look.sprite) return true;
        out.characters += spriteCharacter;
        out.lookOf.push_back(NumberOf(look));
        return true;
    }

    MarkedText& out;
    const CharacterLook& base;
    const std::vector<std::string>& sprites;
    bool upperCase;
    std::vector<Open> open;
};

bool IsBlank(char32_t c) {
    return c == ' ' || c == '\t' || c == 0x3000 || c == 0x200B;
}
bool BreaksAnywhere(char32_t c) {
    return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xAC00 && c < 0xD7B0) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0);
}
bool StaysWithWordBefore(char32_t c) {
    return std::u32string_view(U"!,.:;?)]}%、。，．！？：；）」』】〉》’”").find(c) != std::u32string_view::npos;
}

/// Whether a line may end after the character `i`.
bool MayBreakAfter(const std::u32string& text, size_t i, size_t end) {
    if (i + 1 >= end) return true;
    char32_t here = text[i], next = text[i + 1];
    if (IsBlank(here)) return !IsBlank(next);
    if (here == '-' || here == 0x2013) return !IsBlank(next);
    if (IsBlank(next) || StaysWithWordBefore(next)) return false;
    return BreaksAnywhere(here) || BreaksAnywhere(next);
}

float SpriteWidth(const CharacterLook& look) {
    const Sprite& sprite = *look.sprite;
    return sprite.size.y > 0 ? look.size * 1.1f * sprite.size.x / sprite.size.y : look.size;
}

}  // namespace

MarkedText MarkedText::Read(std::string_view text, bool withMarkup, const CharacterLook& base, const std::vector<std::string>& sprites,
                            bool upperCase) {
    MarkedText marked;
    marked.looks.push_back(base);
    MarkupReader reader(marked, base, sprites, upperCase);
    if (withMarkup)
        reader.Read(text);
    else
        while (!text.empty()) reader.Add(Utf8::Next(text));
    return marked;
}

TextBlock::TextBlock(const MarkedText& text, const Settings& settings)
    : characters(text.characters), lookOf(text.lookOf), looks(text.looks), settings(settings) {
    if (characters.size() > settings.most) {
        size_t kept = settings.most;
        while (kept > 0 && IsBlank(characters[kept - 1])) kept--;
        characters.resize(kept);
        characters += ellipsis;
        lookOf.resize(kept + 1, kept > 0 ? lookOf[kept - 1] : uint16_t{0});
        if (looks[lookOf.back()].sprite) lookOf.back() = 0;
    }
    for (CharacterLook& look : looks) {
        look.size *= settings.scale;
        look.rise *= settings.scale;
    }
    carets.resize(characters.size());

    for (size_t from = 0; from <= characters.size();) {
        size_t end = std::min(characters.find(U'\n', from), characters.size());
        AddParagraph(from, end);
        from = end + 1;
    }
    AlignLines(settings.align);
}

std::vector<TextBlock::Run> TextBlock::RunsOf(size_t from, size_t end) const {
    std::vector<FriBidiChar> text(characters.begin() + static_cast<ptrdiff_t>(from), characters.begin() + static_cast<ptrdiff_t>(end));
    int length = static_cast<int>(text.size());
    std::vector<FriBidiCharType> types(text.size());
    std::vector<FriBidiBracketType> brackets(text.size());
    std::vector<FriBidiLevel> levels(text.size());
    fribidi_get_bidi_types(text.data(), length, types.data());
    fribidi_get_bracket_types(text.data(), length, types.data(), brackets.data());
    FriBidiParType direction = FRIBIDI_PAR_LTR;  // of the sentence, as in all languages here, whatever name it begins with
    if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, levels.data()))
        levels.assign(text.size(), 0);

    hb_unicode_funcs_t* unicode = hb_unicode_funcs_get_default();
    std::vector<Run> runs;
    for (size_t i = from; i < end; i++) {
        char32_t c = characters[i];
        hb_script_t script = hb_unicode_script(unicode, c);
        bool follows = script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED;
        uint8_t level = static_cast<uint8_t>(levels[i - from]);
        uint16_t look = lookOf[i];
        Run* last = runs.empty() ? nullptr : &runs.back();
        int face = last && follows && last->look == look && Fonts::Has(last->face, c) ? last->face : Fonts::FaceFor(settings.font, c);
        if (last && script == HB_SCRIPT_INHERITED) face = last->face;
        bool isSprite = static_cast<bool>(looks[look].sprite);

        if (last && !isSprite && last->look == look && last->level == level && last->face == face &&
            (follows || last->script == HB_SCRIPT_COMMON || last->script == script)) {
            last->count++;
            if (last->script == HB_SCRIPT_COMMON && !follows) last->script = script;
            continue;
        }
        runs.push_back({i, 1, face, script == HB_SCRIPT_INHERITED ? HB_SCRIPT_COMMON : script, level, look});
    }
    return runs;
}

std::vector<float> TextBlock::AdvancesOf(const std::vector<Run>& runs, size_t from, size_t end) const {
    std::vector<float> advances(end - from);
    for (const Run& run : runs) {
        const CharacterLook& look = looks[run.look];
        if (look.sprite) {
            advances[run.from - from] = SpriteWidth(look);
            continue;
        }
        for (const ShapedGlyph& glyph : Fonts::Shape(run.face, characters, run.from, run.count, run.script, run.level & 1))
            advances[glyph.cluster - from] += glyph.advance * look.size;
    }
    return advances;
}

void TextBlock::AddParagraph(size_t from, size_t end) {
    std::vector<Run> runs = RunsOf(from, end);
    if (settings.width >= 1e8f) return AddLine(std::move(runs), from, end);

    const std::vector<float> advances = AdvancesOf(runs, from, end);
    const Breaks breaks = Balanced(BreaksFor(settings.width, advances, from, end), advances, from, end);
    cutsWords |= breaks.cutWords;
    size_t start = from;
    for (size_t next : breaks.ends) AddLine(runs, std::exchange(start, next), next);
}

TextBlock::Breaks TextBlock::BreaksFor(float room, const std::vector<float>& advances, size_t from, size_t end) const {
    Breaks breaks;
    const float most = room + 0.05f;  // a width that was measured fits, whatever the rounding
    for (size_t start = from; breaks.ends.empty() || start < end; start = breaks.ends.back()) {
        float used = 0, blanks = 0;
        size_t stop = start, lastBreak = start;
        for (; stop < end; stop++) {
            float advance = advances[stop - from];
            if (IsBlank(characters[stop]))
                blanks += advance;
            else {
                if (used + blanks + advance > most && stop > start) break;
                used += blanks + advance;
                blanks = 0;
            }
            if (MayBreakAfter(characters, stop, end)) lastBreak = stop + 1;
        }
        breaks.cutWords |= stop < end && lastBreak <= start;
        breaks.ends.push_back(stop >= end ? end : lastBreak > start ? lastBreak : stop);
    }
    return breaks;
}

/// As many lines, but about equally long: no word stands alone on the last one.
TextBlock::Breaks TextBlock::Balanced(Breaks breaks, const std::vector<float>& advances, size_t from, size_t end) const {
    constexpr size_t mostLines = 4;  // more is read as a paragraph
    const size_t count = breaks.ends.size();
    if (count < 2 || count > mostLines || breaks.cutWords) return breaks;

    struct Place {
        size_t at;            // where a line may end and the next one begin
        float before, after;  // what stands before it is so wide, without and with the blanks right before it
    };
    std::vector<Place> places{{from, 0, 0}};
    float ink = 0, all = 0;
    for (size_t i = from; i < end; i++) {
        all += advances[i - from];
        if (!IsBlank(characters[i])) ink = all;
        if (i + 1 == end || MayBreakAfter(characters, i, end)) places.push_back({i + 1, ink, all});
    }

    // The sum of the squares is least when all lines are equally long.
    struct Way {
        float cost = 1e30f;
        size_t previous = 0;
    };
    std::vector<std::vector<Way>> ways(count + 1, std::vector<Way>(places.size()));
    ways[0][0].cost = 0;
    for (size_t line = 1; line <= count; line++)
        for (size_t last = 1; last < places.size(); last++)
            for (size_t first = last; first-- > 0;) {
                const float length = places[last].before - places[first].after;
                if (length > settings.width + 0.05f) break;
                const float cost = ways[line - 1][first].cost + length * length;
                if (cost < ways[line][last].cost) ways[line][last] = {cost, first};
            }
    size_t place = places.size() - 1;
    if (ways[count][place].cost >= 1e30f) return breaks;
    for (size_t line = count; line > 0; line--) {
        breaks.ends[line - 1] = places[place].at;
        place = ways[line][place].previous;
    }
    return breaks;
}

/// Only what stands on this line, in the order in which it is read from left to right.
std::vector<TextBlock::Run> TextBlock::Arrange(std::vector<Run> runs, size_t from, size_t end) {
    std::erase_if(runs, [&](const Run& run) { return run.from >= end || run.from + run.count <= from; });
    uint8_t highest = 0, lowestOdd = 255;
    for (Run& run : runs) {
        size_t last = std::min(run.from + run.count, end);
        run.from = std::max(run.from, from);
        run.count = last - run.from;
        highest = std::max(highest, run.level);
        if (run.level & 1) lowestOdd = std::min(lowestOdd, run.level);
    }
    for (int level = highest; level >= lowestOdd; level--)
        for (size_t i = 0; i < runs.size(); i++) {
            size_t last = i;
            while (last < runs.size() && runs[last].level >= level) last++;
            std::reverse(runs.begin() + static_cast<ptrdiff_t>(i), runs.begin() + static_cast<ptrdiff_t>(last));
            i = std::max(i, last);
        }
    return runs;
}

void TextBlock::AddLine(const std::vector<Run>& paragraph, size_t from, size_t end) {
    size_t visibleEnd = end;
    while (visibleEnd > from && IsBlank(characters[visibleEnd - 1]) && end != characters.size()) visibleEnd--;

    Line line;
    line.first = from;
    line.end = end;
    const std::vector<Run> runs = Arrange(paragraph, from, visibleEnd);
    if (runs.empty()) MakeRoom(line, looks[lookOf.empty() ? 0 : lookOf[std::min(from, lookOf.size() - 1)]]);
    for (const Run& run : runs) {
        MakeRoom(line, looks[run.look]);
        line.width += AddRun(run, line.width);
    }

    float size = line.ascent - line.descent;
    float distance = size * settings.lineSpacing;
    if (lines.empty()) {
        line.baseline = -line.ascent;
        height = size;
    } else {
        line.baseline = -height - (distance - size) - line.ascent;
        height += distance;
    }
    width = std::max(width, line.width);
    lines.push_back(line);
}

void TextBlock::MakeRoom(Line& line, const CharacterLook& look) const {
    const int face = Fonts::FirstFace(settings.font);
    line.ascent = std::max(line.ascent, Fonts::Ascent(face) * look.size + std::min(look.rise, 0.0f));
    line.descent = std::min(line.descent, Fonts::Descent(face) * look.size + std::max(look.rise, 0.0f));
}

/// On the line that comes next, from `start` on. Gives its width.
float TextBlock::AddRun(const Run& run, float start) {
    const CharacterLook& look = looks[run.look];
    const auto line = static_cast<uint16_t>(std::min<size_t>(lines.size(), 0xFFFF));
    if (look.sprite) {
        const float advance = SpriteWidth(look);
        glyphs.push_back({-1, 0, run.look, line, {start, look.rise}, advance});
        carets[run.from] = {start, start + advance};
        return advance;
    }
    const bool backwards = run.level & 1;
    float x = start;
    for (const ShapedGlyph& glyph : Fonts::Shape(run.face, characters, run.from, run.count, run.script, backwards)) {
        const float advance = glyph.advance * look.size;
        glyphs.push_back({run.face, glyph.glyph, run.look, line, {x + glyph.x * look.size, look.rise + glyph.y * look.size}, advance});
        Vector2& caret = carets[glyph.cluster];
        if (caret == Vector2{})
            caret = backwards ? Vector2{x + advance, x} : Vector2{x, x + advance};
        else if (!backwards)
            caret.y = x + advance;
        x += advance;
    }
    return x - start;
}

void TextBlock::AlignLines(float align) {
    float room = settings.width >= 1e8f ? width : settings.width;
    for (Line& line : lines) line.left = (room - line.width) * align;
    for (Glyph& glyph : glyphs) glyph.at += {lines[glyph.line].left, lines[glyph.line].baseline};
}

Vector2 TextBlock::CaretAt(size_t character) const {
    for (const Line& line : lines) {
        bool isLast = &line == &lines.back();
        if (character > line.end ||
            (character == line.end && !isLast && lines[static_cast<size_t>(&line - lines.data()) + 1].first == character))
            continue;
        float x = 0;
        if (character > line.first)
            x = carets[character - 1].y;
        else if (character < line.end)
            x = carets[character].x;
        return {line.left + x, line.baseline};
    }
    return {0, lines.empty() ? 0 : lines.back().baseline};
}

size_t TextBlock::CharacterAt(Vector2 point) const {
    if (lines.empty()) return 0;
    const Line* line = &lines.back();
    for (const Line& candidate : lines)
        if (point.y > candidate.baseline + candidate.descent) {
            line = &candidate;
            break;
        }
    size_t best = line->first;
    float nearest = 1e9f;
    for (size_t i = line->first; i <= line->end && i <= characters.size(); i++) {
        float x = i > line->first ? carets[i - 1].y : i < line->end ? carets[i].x : 0;
        float distance = std::abs(line->left + x - point.x);
        if (distance < nearest) {
            nearest = distance;
            best = i;
        }
    }
    return best;
}
