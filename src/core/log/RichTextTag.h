#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/math/Color.h"

/// Mark-up that text widgets and log viewers understand.
struct RichTextTag {
    enum class TagTypes { Bold = 0, Italic = 1, Size = 2, TextColor = 3 };

    TagTypes TagType = TagTypes::Bold;
    int TextSize = 0;
    std::string ColorHex;  // RRGGBB

    static RichTextTag Bold() { return {TagTypes::Bold}; }
    static RichTextTag Italic() { return {TagTypes::Italic}; }
    static RichTextTag Size(int size) { return {TagTypes::Size, size}; }
    /// Each part of the colour is held within 0..1 and cut to a whole byte; opacity is dropped.
    static RichTextTag Color(const ::Color& color);

    /// The first tag stands outermost.
    static std::string AddRichTextTags(std::string_view text, std::span<const RichTextTag> tags);
    static std::string AddRichTextTags(std::string_view text, std::initializer_list<RichTextTag> tags) {
        return AddRichTextTags(text, std::span(tags.begin(), tags.size()));
    }
};
