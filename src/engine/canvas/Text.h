#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/Graphic.h"
#include "engine/objects/Asset.h"

class TextBlock;

/// Where a text stands in its rectangle.
enum class TextAlign { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
VALUE_NAMES(TextAlign, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

/// A text on a canvas.
///
/// SetText shows every character as it is: names and whatever else players typed. SetRichText reads mark-up:
///
///     <b> <i> <size=32> <size=150%> <color=#RRGGBBAA> <color=red> <voffset=-0.1em> <sup> <sub> <material="name"> <sprite name="icon_coin">
///
/// `</...>` ends the innermost of its kind. What is no known mark-up is shown as it stands. A name inside a rich text goes through
/// Literal().
class Text final : public Graphic, public SizeSource {
public:
    Text();

    /// As it was set, with its mark-up.
    const std::string& GetText() const { return text; }
    void SetText(const std::string& plain);
    void SetRichText(const std::string& withMarkup);
    /// Shows the translation of a key, now and after every change of language. Translations may have mark-up.
    void SetKey(const std::string& key);
    /// The same characters, safe inside a rich text.
    static std::string Literal(std::string_view plain);
    static constexpr char32_t literalMark = 0x2060;  // invisible; keeps a "<" from beginning a mark-up

    // Looks
    float FontSize() const { return fontSize; }
    void SetFontSize(float units);
    /// "title" for headings, buttons and numbers, "text" for everything else.
    void SetFont(const std::string& use);
    void SetAlign(TextAlign value);
    /// Between lines, as a part of the font's own distance.
    void SetLineSpacing(float factor);
    /// False: one line, however long.
    void SetWraps(bool on);
    /// A text that is too large for its rectangle shrinks, down to this font size. 0: it never shrinks.
    void SetSmallestSize(float units);
    /// Ends with "…" where the rectangle ends.
    void SetCutsOff(bool on);
    /// Capital letters only, whatever the script.
    void SetUpperCase(bool on);
    /// Pictures for <sprite index=0>.
    void SetSprites(const std::vector<std::string>& names);

    // Sizes that it would like, right after any change
    /// On one line, or as many as the text itself has.
    float PreferredWidth() const;
    /// At its present width.
    float PreferredHeight() const;
    /// The font size that is really drawn, after shrinking.
    float DrawnSize() const;
    int LineCount() const;
    /// x of the edge before the n-th character on its line, around the pivot; and the character whose edge is nearest to a point.
    Vector2 CaretAt(int character) const;
    int CharacterAt(Vector2 point) const;

    void BuildMesh(CanvasMesh& mesh, float pixelsPerUnit) override;
    SizeWish WishedSize(int axis) const override;
    void OnEnable() override;

    /// Who translates keys; set once by the room that owns the languages.
    static void SetTranslator(std::function<std::string(const std::string& key)> translator);
    /// Every text with a key asks again.
    static void LanguageChanged();

private:
    struct Cache;
    void Change(const std::string& value, bool withMarkup);
    void LookChanged();
    template <typename T>
    void ChangeLook(T& field, const T& value);
    Cache& Known() const;
    const TextBlock& BlockFor(float width) const;
    const TextBlock& DrawnBlock() const;
    std::shared_ptr<TextBlock> Shrunk(float width, float height) const;
    Vector2 BlockCorner(const TextBlock& block) const;
    int Column() const { return static_cast<int>(align) % 3; }
    int Line() const { return static_cast<int>(align) / 3; }

    std::string text, key, font = "text";
    bool rich = false, wraps = true, cutsOff = false, upperCase = false;
    float fontSize = 28, smallestSize = 0, lineSpacing = 1;
    TextAlign align = TextAlign::Center;
    std::vector<std::string> sprites;
    mutable NotCloned<std::shared_ptr<Cache>> cache;
};

/// A look that rich texts name with <material="name">.
class TextStyle final : public Asset {
public:
    Color color = Color::white;
    Color outline = Color::clear;
    float outlineWidth = 0;  // units
};
