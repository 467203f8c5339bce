/*
 * Turns configuration cells into text and text into numbers, switches and lists. Of flattens a
 * JSON value to one text, and the other functions parse such texts, so a typed cell and a
 * handwritten one take the same path. The list readers cut the text first and hand each piece to
 * the single-value reader. No state is kept between calls.
 */
#include "config/document/CellText.h"

#include <algorithm>

#include "engine/data/Json.h"
#include "engine/data/Numbers.h"
#include "engine/data/TextParts.h"
#include "engine/data/Utf8.h"

namespace {

// Stands for a value with several groups: reads as a text that is no number, and as "on".
constexpr std::string_view testedValue = "A/B value";

// Matches anywhere in the text, so "none" and "unknown" count as a no as well.
bool SoundsLikeNo(std::string_view text) {
    return Utf8::ContainsIgnoringCase(text, "no") || Utf8::ContainsIgnoringCase(text, "false");
}

}  // namespace

namespace CellText {

std::string Of(const Json& value) {
    switch (value.GetKind()) {
        case Json::Kind::Text: return value.AsText();
        case Json::Kind::Whole: return std::to_string(value.AsWhole());
        case Json::Kind::Fraction: return Numbers::General(value.AsNumber());
        case Json::Kind::Switch: return value.AsSwitch() ? "True" : "False";
        case Json::Kind::Object: return std::string(testedValue);
        // Null and lists end up here and read as an empty text.
        default: return {};
    }
}

int ToInt(std::string_view text) {
    return Numbers::ParseInt(text).value_or(0);
}

// Commas are taken as thousands separators and dropped before parsing: "1,250.5" becomes "1250.5".
// The copy is made only when there is a comma.
float ToFloat(std::string_view text) {
    if (text.find(',') == std::string_view::npos) return Numbers::ParseSingle(text).value_or(0);
    std::string ungrouped(text);
    std::erase(ungrouped, ',');
    return Numbers::ParseSingle(ungrouped).value_or(0);
}

bool ToSwitch(std::string_view text) {
    return !text.empty() && text != "0" && !SoundsLikeNo(text);
}

// The off words are checked before the fallback, so a fallback of true can't switch "0" on.
bool ToTestedSwitch(std::string_view text, bool fallback) {
    if (text.empty()) return fallback;
    if (text == "0" || SoundsLikeNo(text)) return false;
    return text == "1" || text == "TRUE" || fallback;
}

std::optional<bool> ToBoolWord(std::string_view text) {
    const std::string_view word = Utf8::Trimmed(text);
    if (Utf8::EqualIgnoringCase(word, "true")) return true;
    if (Utf8::EqualIgnoringCase(word, "false")) return false;
    return std::nullopt;
}

std::vector<std::string> Split(std::string_view text, char delimiter) {
    const std::vector<std::string_view> pieces = TextParts::All(text, delimiter);
    return {pieces.begin(), pieces.end()};
}

std::vector<int> ToIntList(std::string_view text, char delimiter) {
    std::vector<int> numbers;
    // An empty text would otherwise be cut into one empty piece and give a list with a single 0.
    if (text.empty()) return numbers;
    // Each piece keeps its position: "4|x|6" gives 4, 0, 6.
    for (std::string_view piece : TextParts::All(text, delimiter)) numbers.push_back(ToInt(piece));
    return numbers;
}

std::vector<float> ToFloatList(std::string_view text, char delimiter) {
    std::vector<float> numbers;
    if (text.empty()) return numbers;
    for (std::string_view piece : TextParts::All(text, delimiter)) numbers.push_back(ToFloat(piece));
    return numbers;
}

}  // namespace CellText
