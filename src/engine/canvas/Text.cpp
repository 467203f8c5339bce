#include "engine/canvas/Text.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <span>

#include "engine/canvas/Effects.h"
#include "engine/canvas/Fonts.h"
#include "engine/canvas/TextBlock.h"
#include "engine/data/Utf8.h"
#include "engine/objects/TypeInfo.h"
#include "engine/objects/World.h"

namespace {

constexpr float unlimited = 1e9f;
constexpr size_t mostBlocks = 8;  // a text whose width is animated needs each one only once

std::function<std::string(const std::string&)>& Translator() {
    static std::function<std::string(const std::string&)> translator;
    return translator;
}

}  // namespace

REGISTER(Text, Graphic) {
    Field("text", &Text::SetRichText);
    Field("plain", &Text::SetText);
    Field("key", &Text::SetKey);
    Field("font", &Text::SetFont);
    Field("fontSize", &Text::SetFontSize);
    Field("align", &Text::SetAlign);
    Field("lineSpacing", &Text::SetLineSpacing);
    Field("wraps", &Text::SetWraps);
    Field("smallestSize", &Text::SetSmallestSize);
    Field("cutsOff", &Text::SetCutsOff);
    Field("upperCase", &Text::SetUpperCase);
    Field("sprites", &Text::SetSprites);
}

REGISTER(TextStyle) {
    Field("colour", &TextStyle::color);
    FIELDS(outline, outlineWidth);
}

/// What was worked out for the present text and looks.
struct Text::Cache {
    std::unique_ptr<MarkedText> marked;
    std::map<float, std::shared_ptr<TextBlock>> blocks;  // by width
    std::shared_ptr<TextBlock> drawn;
    Vector2 drawnFor{-1, -1};
};

Text::Text() {
    SetTouchable(false);
}

// Content

void Text::SetText(const std::string& plain) {
    key.clear();
    Change(plain, false);
}
void Text::SetRichText(const std::string& withMarkup) {
    key.clear();
    Change(withMarkup, true);
}
void Text::SetKey(const std::string& newKey) {
    Change(Translator() ? Translator()(newKey) : newKey, true);
    key = newKey;
}

void Text::Change(const std::string& value, bool withMarkup) {
    if (text == value && rich == withMarkup) return;
    text = value;
    rich = withMarkup;
    LookChanged();
}

void Text::LookChanged() {
    cache->reset();
    version++;
    LayoutChanged();
}

template <typename T>
void Text::ChangeLook(T& field, const T& value) {
    if (field == value) return;
    field = value;
    LookChanged();
}

std::string Text::Literal(std::string_view plain) {
    std::string safe;
    for (char c : plain) {
        safe += c;
        if (c == '<') Utf8::Append(safe, literalMark);
    }
    return safe;
}

void Text::SetTranslator(std::function<std::string(const std::string& key)> translator) {
    Translator() = std::move(translator);
}
void Text::LanguageChanged() {
    for (Text* shown : World::Current().FindAll<Text>(true))
        if (!shown->key.empty()) shown->SetKey(std::string(shown->key));
}
void Text::OnEnable() {
    if (!key.empty()) SetKey(std::string(key));  // a template may be older than the language
}

// Looks

void Text::SetFontSize(float units) {
    ChangeLook(fontSize, std::clamp(units, 1.0f, 400.0f));
}
void Text::SetFont(const std::string& use) {
    ChangeLook(font, use);
}
void Text::SetAlign(TextAlign value) {
    ChangeLook(align, value);
}
void Text::SetLineSpacing(float factor) {
    ChangeLook(lineSpacing, factor);
}
void Text::SetWraps(bool on) {
    ChangeLook(wraps, on);
}
void Text::SetSmallestSize(float units) {
    ChangeLook(smallestSize, units);
}
void Text::SetCutsOff(bool on) {
    ChangeLook(cutsOff, on);
}
void Text::SetUpperCase(bool on) {
    ChangeLook(upperCase, on);
}
void Text::SetSprites(const std::vector<std::string>& names) {
    ChangeLook(sprites, names);
}

// Measuring

Text::Cache& Text::Known() const {
    if (!*cache) cache = std::make_shared<Cache>();
    Cache& known = **cache;
    if (!known.marked) {
        CharacterLook base;
        base.size = fontSize;
        known.marked = std::make_unique<MarkedText>(MarkedText::Read(text, rich, base, sprites, upperCase));
    }
    return known;
}

const TextBlock& Text::BlockFor(float width) const {
    Cache& known = Known();
    if (known.blocks.size() >= mostBlocks && !known.blocks.contains(width)) known.blocks.clear();
    std::shared_ptr<TextBlock>& block = known.blocks[width];
    if (!block)
        block =
            std::make_shared<TextBlock>(*known.marked, TextBlock::Settings{font, width, lineSpacing, 1, static_cast<float>(Column()) / 2});
    return *block;
}

/// The text as it fits into a rectangle: smaller if it may shrink, shorter if it may be cut off.
std::shared_ptr<TextBlock> Text::Shrunk(float width, float height) const {
    const MarkedText& marked = *Known().marked;
    TextBlock::Settings settings{font, wraps ? width : unlimited, lineSpacing, 1, static_cast<float>(Column()) / 2};
    auto make = [&] { return std::make_shared<TextBlock>(marked, settings); };
    // The room for accents above and for tails below may stick out a little.
    auto fitsIn = [&](const TextBlock& block) {
        return block.Width() <= width + 0.1f && block.Height() <= height + fontSize * settings.scale * 0.25f;
    };
    auto fits = [&](const TextBlock& block) { return fitsIn(block) && !block.CutsWords(); };

    std::shared_ptr<TextBlock> block = make();
    if (fits(*block)) return block;
    if (smallestSize > 0 && smallestSize < fontSize) {
        float low = smallestSize / fontSize, high = 1;
        for (int i = 0; i < 6; i++) {
            settings.scale = (low + high) / 2;
            (fits(*make()) ? low : high) = settings.scale;
        }
        settings.scale = low;
        block = make();
    }
    if (!cutsOff || fits(*block)) return block;

    size_t fitting = 0, tooMany = marked.characters.size();
    while (tooMany - fitting > 1) {
        settings.most = (fitting + tooMany) / 2;
        (fitsIn(*make()) ? fitting : tooMany) = settings.most;
    }
    settings.most = fitting;
    return make();
}

const TextBlock& Text::DrawnBlock() const {
    Vector2 size = Place().Size();
    if (smallestSize <= 0 && !cutsOff) return BlockFor(wraps ? size.x : unlimited);
    Cache& known = Known();
    if (!known.drawn || known.drawnFor != size) {
        known.drawn = Shrunk(size.x, size.y);
        known.drawnFor = size;
    }
    return *known.drawn;
}

float Text::PreferredWidth() const {
    return BlockFor(unlimited).Width();
}
float Text::PreferredHeight() const {
    return BlockFor(wraps ? Place().Width() : unlimited).Height();
}
float Text::DrawnSize() const {
    return fontSize * DrawnBlock().Scale();
}
int Text::LineCount() const {
    return static_cast<int>(DrawnBlock().Lines().size());
}

SizeWish Text::WishedSize(int axis) const {
    return {-1, axis == 0 ? PreferredWidth() : PreferredHeight(), -1};
}

/// The upper left corner of the block, around the pivot.
Vector2 Text::BlockCorner(const TextBlock& block) const {
    Rect area = Place().Area();
    float blockWidth = wraps ? area.width : block.Width();
    return {area.XMin() + (area.width - blockWidth) * static_cast<float>(Column()) / 2,
            area.YMax() - (area.height - block.Height()) * static_cast<float>(Line()) / 2};
}

Vector2 Text::CaretAt(int character) const {
    const TextBlock& block = DrawnBlock();
    return BlockCorner(block) + block.CaretAt(static_cast<size_t>(std::max(character, 0)));
}
int Text::CharacterAt(Vector2 point) const {
    const TextBlock& block = DrawnBlock();
    return static_cast<int>(block.CharacterAt(point - BlockCorner(block)));
}

// Drawing

namespace {

/// Puts the letters of a block into a mesh, layer by layer.
class LetterPainter {
public:
    LetterPainter(CanvasMesh& mesh, const TextBlock& block, Vector2 corner, float pixelsPerUnit)
        : mesh(mesh), block(block), corner(corner), pixelsPerUnit(pixelsPerUnit) {}

    using ColorOf = std::function<Color32(const CharacterLook&)>;
    using WidthOf = std::function<float(const CharacterLook&)>;

    void Add(Vector2 offset, const ColorOf& colorOf, const WidthOf& outlineOf, const TextGradient* gradient, bool withSprites) {
        for (const TextBlock::Glyph& glyph : block.Glyphs()) {
            const CharacterLook& look = block.Looks()[glyph.look];
            Vector2 origin = corner + glyph.at + offset;
            if (look.sprite) {
                if (withSprites) AddSprite(look, glyph, origin);
                continue;
            }
            float outline = outlineOf(look);
            Color32 color = colorOf(look);
            if (outline < 0 || color.a == 0) continue;

            int pixels = std::clamp(static_cast<int>(std::lround(look.size * pixelsPerUnit)), 4, 400);
            float unit = look.size / static_cast<float>(pixels);
            const GlyphPicture* picture =
                Fonts::Picture({glyph.face, glyph.glyph, pixels, static_cast<int>(std::lround(outline / unit * 4)), look.bold});
            if (!picture) continue;
            mesh.Use(picture->page);
            Rect place{origin.x + picture->place.x * unit, origin.y + picture->place.y * unit, picture->place.width * unit,
                       picture->place.height * unit};
            mesh.AddQuad(place, picture->area, color);
            std::span<CanvasVertex> corners(mesh.vertices.end() - 4, mesh.vertices.end());
            if (look.italic)
                for (CanvasVertex& vertex : corners) vertex.position.x += (vertex.position.y - origin.y) * 0.22f;
            if (gradient) {
                const TextBlock::Line& line = block.Lines()[glyph.line];
                // Between the foot of the letters and their capital height
                float foot = corner.y + line.baseline + offset.y, head = foot + line.ascent * 0.72f;
                for (CanvasVertex& vertex : corners)
                    vertex.color = gradient->At(Scalar::InverseLerp(foot, head, vertex.position.y), vertex.color);
            }
        }
    }

private:
    void AddSprite(const CharacterLook& look, const TextBlock::Glyph& glyph, Vector2 origin) {
        const Sprite& sprite = *look.sprite;
        float height = look.size * 1.1f;
        mesh.Use(sprite.texture);
        mesh.AddQuad({origin.x, origin.y - look.size * 0.2f, glyph.width, height}, sprite.area, {255, 255, 255, 255});
    }

    CanvasMesh& mesh;
    const TextBlock& block;
    Vector2 corner;
    float pixelsPerUnit;
};

template <typename T>
const T* Effect(const SceneObject& object) {
    const T* effect = object.Get<T>();
    return effect && effect->IsEnabled() ? effect : nullptr;
}

}  // namespace

void Text::BuildMesh(CanvasMesh& mesh, float pixelsPerUnit) {
    if (text.empty()) return;
    const TextBlock& block = DrawnBlock();
    const Outline* outline = Effect<Outline>(Object());
    const Shadow* shadow = Effect<Shadow>(Object());
    const TextGradient* gradient = Effect<TextGradient>(Object());
    LetterPainter painter(mesh, block, BlockCorner(block), pixelsPerUnit);
    Color tint = GetColor();

    auto outlineWidth = [&](const CharacterLook& look) {
        if (look.style && look.style->outlineWidth > 0) return look.style->outlineWidth;
        return outline ? outline->Width() : -1.0f;
    };
    if (shadow)
        painter.Add(
            shadow->Offset(),
            [&](const CharacterLook&) {
                return ToColor32(shadow->GetColor() * Color{1, 1, 1, tint.a});
            },
            [&](const CharacterLook& look) { return std::max(outlineWidth(look), 0.0f); }, nullptr, false);
    painter.Add(
        {},
        [&](const CharacterLook& look) {
            Color color = look.style && look.style->outlineWidth > 0 ? look.style->outline : outline ? outline->GetColor() : Color::clear;
            return ToColor32(color * Color{1, 1, 1, tint.a});
        },
        outlineWidth, nullptr, false);
    painter.Add(
        {},
        [&](const CharacterLook& look) {
            if (look.hasColor) return ToColor32(look.color * Color{1, 1, 1, tint.a});
            return ToColor32(look.style ? look.style->color * Color{1, 1, 1, tint.a} : tint);
        },
        [](const CharacterLook&) { return 0.0f; }, gradient, true);
}
