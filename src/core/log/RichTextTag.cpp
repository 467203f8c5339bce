/*
 * Wraps a text in rich-text mark-up, with one opening and closing pair for each tag. The text goes
 * in unescaped, so mark-up it already holds stays in force.
 */
#include "core/log/RichTextTag.h"

#include "engine/data/Text.h"

namespace {

struct Markup {
    std::string opening, closing;
};

Markup MarkupOf(const RichTextTag& tag) {
    switch (tag.TagType) {
        case RichTextTag::TagTypes::Bold: return {"<b>", "</b>"};
        case RichTextTag::TagTypes::Italic: return {"<i>", "</i>"};
        case RichTextTag::TagTypes::Size: return {Format("<size={}>", tag.TextSize), "</size>"};
        case RichTextTag::TagTypes::TextColor: return {Format("<color=#{}>", tag.ColorHex), "</color>"};
    }
    // A TagType outside the enum adds nothing.
    return {};
}

}  // namespace

RichTextTag RichTextTag::Color(const ::Color& color) {
    ::Color held{Scalar::Clamp01(color.r), Scalar::Clamp01(color.g), Scalar::Clamp01(color.b)};
    return {TagTypes::TextColor, 0, held.ToHex()};
}

std::string RichTextTag::AddRichTextTags(std::string_view text, std::span<const RichTextTag> tags) {
    std::string opening, closing;
    for (const RichTextTag& tag : tags) {
        Markup markup = MarkupOf(tag);
        opening += markup.opening;
        // Put in front, so that the closings mirror the openings: Bold, then Italic around "x"
        // gives "<b><i>x</i></b>".
        closing.insert(0, markup.closing);
    }
    return opening.append(text) + closing;
}
