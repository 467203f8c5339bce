/*
 * Turns a domain and a scope into a relative file path and back. Both directions work on one
 * segment between slashes at a time: ToText escapes each segment, and Parse undoes that after
 * splitting the scope off at the last "/". The two must change together, since paths written by
 * one are read back by the other.
 */
#include "core/persistence/DomainPath.h"

#include <charconv>
#include <cstdint>

namespace Corvalen::Persistence {

namespace {

constexpr std::string_view EmptySegment = "%";

void AppendEscaped(std::string& text, char character) {
    constexpr std::string_view Digits = "0123456789ABCDEF";
    // Unsigned, so that the shift gives 0 to 15: "/" is 0x2F and becomes "%2F".
    auto byte = static_cast<uint8_t>(character);
    text += {'%', Digits[byte >> 4], Digits[byte & 15]};
}

/// "ds" and "u42b" are names of files in the folder of the domain above.
bool LooksLikeAFile(std::string_view segment) {
    return (segment.ends_with('s') || segment.ends_with('b')) && (segment.starts_with('u') || (segment.size() == 2 && segment[0] == 'd'));
}

std::string Escape(std::string_view segment, bool isFolder) {
    // A lone "%" can't be mixed up with a real percent sign, which is written "%25".
    if (segment.empty()) return std::string(EmptySegment);
    std::string text;
    bool isDots = segment == "." || segment == "..";
    // Only a folder can be mistaken for a file: "users" starts with "u" and ends with "s", so it
    // becomes "user%73".
    bool escapesLast = isFolder && LooksLikeAFile(segment);
    for (size_t i = 0; i < segment.size(); ++i) {
        char character = segment[i];
        bool isUnsafe = static_cast<uint8_t>(character) < ' ' || character == 0x7F || character == '%' || character == '/';
        if (isUnsafe || isDots || (escapesLast && i + 1 == segment.size())) {
            AppendEscaped(text, character);
        } else {
            text += character;
        }
    }
    return text;
}

std::string Unescape(std::string_view segment) {
    if (segment == EmptySegment) return {};
    std::string text;
    for (size_t i = 0; i < segment.size(); ++i) {
        uint8_t byte = 0;
        // Needs two more characters, both hex digits; "%2" or "%2G" stays as it stands.
        if (segment[i] == '%' && i + 2 < segment.size() &&
            std::from_chars(segment.data() + i + 1, segment.data() + i + 3, byte, 16).ptr == segment.data() + i + 3) {
            text += static_cast<char>(byte);
            i += 2;
        } else {
            text += segment[i];
        }
    }
    return text;
}

template <typename Change>
std::string ForEachSegment(std::string_view path, Change change) {
    std::string text;
    while (true) {
        size_t slash = path.find('/');
        text += change(path.substr(0, slash));
        if (slash == std::string_view::npos) return text;
        text += '/';
        path.remove_prefix(slash + 1);
    }
}

}  // namespace

std::string DomainPath::ToText() const {
    return ForEachSegment(domain, [](std::string_view segment) { return Escape(segment, true); }) + "/" + Escape(scope, false);
}

DomainPath DomainPath::Parse(std::string_view text) {
    // The last "/" is the border, since Escape writes one within the scope as "%2F".
    size_t slash = text.rfind('/');
    return {ForEachSegment(text.substr(0, slash), Unescape), Unescape(text.substr(slash + 1))};
}

}  // namespace Corvalen::Persistence
