#include "core/text/StringUtils.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Numbers.h"
#include "engine/data/TextParts.h"
#include "engine/data/Utf8.h"

namespace {

template <typename T>
std::string Shortened(T number, std::string_view form) {
    std::string text;
    if (number >= T{1'000'000}) {
        text = Numbers::Write(static_cast<float>(number) / 1'000'000, form) + "M";
    } else if (number >= T{1'000}) {
        text = Numbers::Write(static_cast<float>(number) / 1'000, form) + "K";
    } else {
        text = std::to_string(number);
    }
    std::replace(text.begin(), text.end(), '.', ',');
    return text;
}

}  // namespace

namespace KDT::Core::StringUtils {

std::string FormatGroupSeparator(int32_t number, std::string_view separator) {
    return Numbers::Grouped(int64_t{number}, separator);
}
std::string FormatGroupSeparator(uint64_t number, std::string_view separator) {
    return Numbers::Grouped(number, separator);
}

std::string FormatGroupSeparatorMK(int32_t number, std::string_view decimalFormatting) {
    return Shortened(number, decimalFormatting);
}
std::string FormatGroupSeparatorMK(uint64_t number, std::string_view decimalFormatting) {
    return Shortened(number, decimalFormatting);
}

std::string FormatShort(uint64_t number) {
    constexpr uint64_t million = 1'000'000, billion = 1000 * million;
    if (number < million) return FormatGroupSeparator(number);
    const uint64_t unit = number < billion ? million : billion, tenths = number / (unit / 10);
    return FormatGroupSeparator(tenths / 10) + "." + std::to_string(tenths % 10) + (unit == million ? "M" : "B");
}

std::string MillisecondsToTime(float time, bool printCents) {
    time = std::max(time, 0.0f);
    auto whole = static_cast<int64_t>(time);
    std::string text = Numbers::Padded(whole / 60, 2) + ":" + Numbers::Padded(whole % 60, 2);
    if (printCents) text += ":" + Numbers::Padded(static_cast<int64_t>(time * 100) % 100, 2);
    return text;
}

}  // namespace KDT::Core::StringUtils

namespace StringExtensions {

std::string Capitalize(std::string_view str) {
    if (str.empty()) return {};
    std::string text;
    Utf8::Append(text, Utf8::Upper(Utf8::Next(str)));
    return text.append(str);
}

int CountChars(std::string_view str, std::string_view chars) {
    std::u32string among = Utf8::Characters(chars);
    int count = 0;
    for (char32_t character : Utf8::Characters(str)) count += among.find(character) != std::u32string::npos;
    return count;
}

int N_IndexOf(std::string_view str, char character, int n) {
    size_t at = str.find(character);
    for (; n > 1 && at != std::string_view::npos; --n) at = str.find(character, at + 1);
    return at == std::string_view::npos ? -1 : static_cast<int>(at);
}

std::vector<int> GetIntsFromCSV(std::string_view str, char separator) {
    std::vector<int> numbers;
    for (std::string_view part : TextParts::All(str, separator))
        if (auto number = Numbers::ParseInt(part)) numbers.push_back(*number);
    return numbers;
}

std::vector<float> GetFloatsFromCSV(std::string_view str, char separator) {
    std::vector<float> numbers;
    for (std::string_view part : TextParts::All(str, separator))
        if (auto number = Numbers::ParseSingle(part)) numbers.push_back(*number);
    return numbers;
}

std::string AddCSVValue(std::string str, std::string_view value, char separator) {
    if (!str.empty()) str += separator;
    return str.append(value);
}

}  // namespace StringExtensions
