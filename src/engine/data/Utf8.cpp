/*
 * Reads, writes and compares UTF-8 text one character at a time. Next decodes and Append encodes;
 * the functions on whole texts, except Trimmed, go through one or both, so a wrong byte counts as
 * U+FFFD in conversions, lengths and comparisons alike. Changed and CompareBy are the loops behind
 * case, repair and comparison, and take a function that handles a single character.
 */
#include "engine/data/Utf8.h"

#include <locale.h>
#include <wctype.h>

#include <algorithm>

namespace {

constexpr char32_t replacement = 0xFFFD;

// Made once and kept for the whole run, so case doesn't depend on the user's own locale. Null when
// the system lacks this one; then only ASCII letters change case.
locale_t Letters() {
    static locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return letters;
}

/// The letter without its accent, for the lower-case letters of the European languages.
char32_t WithoutAccent(char32_t c) {
    static constexpr std::string_view latin = "aaaaaaaceeeeiiiidnooooo/ouuuuyty";  // from U+00E0
    static constexpr std::string_view extended =                                   // from U+0100
        "aaaaaaccccccccddddeeeeeeeeeegggggggghhhhiiiiiiiiiiiijjkkkllllllllll"
        "nnnnnnnnnoooooooorrrrrrssssssssttttttuuuuuuuuuuuuwwyyyzzzzzzs";
    // The sizes equal the widths of the two ranges below, so an index can't leave its table:
    // U+00E9 is 9 in the first and gives e.
    static_assert(latin.size() == 32 && extended.size() == 128);
    if (c >= 0xE0 && c < 0x100) return static_cast<unsigned char>(latin[c - 0xE0]);
    if (c >= 0x100 && c < 0x180) return static_cast<unsigned char>(extended[c - 0x100]);
    return c;
}

/// Compares two texts by what `key` makes of each character.
template <typename Key>
int CompareBy(std::string_view a, std::string_view b, Key key) {
    while (!a.empty() && !b.empty()) {
        char32_t left = key(Utf8::Next(a)), right = key(Utf8::Next(b));
        if (left != right) return left < right ? -1 : 1;
    }
    // At least one text is used up here, and a beginning sorts before the longer text: "car"
    // against "cart" gives 0 - 1 = -1.
    return static_cast<int>(!a.empty()) - static_cast<int>(!b.empty());
}

template <typename Change>
std::string Changed(std::string_view text, Change change) {
    std::string changed;
    changed.reserve(text.size());
    while (!text.empty()) Utf8::Append(changed, change(Utf8::Next(text)));
    return changed;
}

}  // namespace

char32_t Utf8::Next(std::string_view& text) {
    auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    unsigned first = byte(0);
    // C0 and C1 could only start encodings longer than needed, and F5 and up lie beyond U+10FFFF,
    // so they get length 0 like stray tail bytes.
    size_t length = first < 0x80                    ? 1
                    : first >= 0xC2 && first < 0xE0 ? 2
                    : first >= 0xE0 && first < 0xF0 ? 3
                    : first >= 0xF0 && first < 0xF5 ? 4
                                                    : 0;

    char32_t character = length == 1 ? first : first & (0x7F >> length);
    for (size_t i = 1; i < length; i++) {
        // Past the end, byte gives 0, which fails this test, so a character cut off there is wrong
        // too. Length 0 also ends the loop.
        if ((byte(i) & 0xC0) != 0x80)
            length = 0;
        else
            character = character << 6 | (byte(i) & 0x3F);
    }
    bool tooLong = (length == 3 && character < 0x800) || (length == 4 && character < 0x10000);
    bool noCharacter = (character >= 0xD800 && character < 0xE000) || character > 0x10FFFF;
    // Only one byte goes, whatever the first one promised, so reading resumes at the very next: E2
    // 82 at the end gives U+FFFD twice.
    if (length == 0 || tooLong || noCharacter) {
        text.remove_prefix(1);
        return replacement;
    }
    text.remove_prefix(length);
    return character;
}

void Utf8::Append(std::string& text, char32_t c) {
    if ((c >= 0xD800 && c < 0xE000) || c > 0x10FFFF) c = replacement;
    // Each tail carries six bits: U+20AC becomes E2 82 AC.
    auto tail = [&](int shift) { text += static_cast<char>(0x80 | (c >> shift & 0x3F)); };
    if (c < 0x80) {
        text += static_cast<char>(c);
    } else if (c < 0x800) {
        text += static_cast<char>(0xC0 | c >> 6);
        tail(0);
    } else if (c < 0x10000) {
        text += static_cast<char>(0xE0 | c >> 12);
        tail(6);
        tail(0);
    } else {
        text += static_cast<char>(0xF0 | c >> 18);
        tail(12);
        tail(6);
        tail(0);
    }
}

std::u32string Utf8::Characters(std::string_view text) {
    std::u32string characters;
    characters.reserve(text.size());
    while (!text.empty()) characters += Next(text);
    return characters;
}

std::string Utf8::From(std::u32string_view characters) {
    std::string text;
    for (char32_t c : characters) Append(text, c);
    return text;
}

std::string Utf8::Repaired(std::string_view text) {
    return Changed(text, [](char32_t c) { return c; });
}

bool Utf8::IsValid(std::string_view text) {
    // A wrong byte becomes three bytes, so the texts differ; a U+FFFD that was really there is
    // written back unchanged.
    return Repaired(text) == text;
}

size_t Utf8::UnitLength(std::string_view text) {
    size_t units = 0;
    while (!text.empty()) units += Next(text) > 0xFFFF ? 2 : 1;
    return units;
}

std::string_view Utf8::FirstUnits(std::string_view text, size_t most) {
    std::string_view rest = text;
    for (size_t units = 0; !rest.empty();) {
        std::string_view before = rest;
        units += Next(rest) > 0xFFFF ? 2 : 1;
        // With at most 2 units, "a" and U+1F600 come to 1 + 2 = 3, so the cut falls before the
        // second character.
        if (units > most) return text.substr(0, text.size() - before.size());
    }
    return text;
}

char32_t Utf8::Upper(char32_t c) {
    if (c < 0x80) return c >= 'a' && c <= 'z' ? c - 'a' + 'A' : c;  // nearly all: names are compared all the time
    return Letters() ? towupper_l(static_cast<wint_t>(c), Letters()) : c;
}
char32_t Utf8::Lower(char32_t c) {
    if (c < 0x80) return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c;
    return Letters() ? towlower_l(static_cast<wint_t>(c), Letters()) : c;
}

std::string Utf8::Upper(std::string_view text) {
    return Changed(text, [](char32_t c) { return Upper(c); });
}
std::string Utf8::Lower(std::string_view text) {
    return Changed(text, [](char32_t c) { return Lower(c); });
}

bool Utf8::EqualIgnoringCase(std::string_view a, std::string_view b) {
    return CompareBy(a, b, [](char32_t c) { return Lower(c); }) == 0;
}

bool Utf8::ContainsIgnoringCase(std::string_view text, std::string_view part) {
    return Lower(text).find(Lower(part)) != std::string::npos;
}

int Utf8::Compare(std::string_view a, std::string_view b) {
    // Each pass runs only when the one before found no difference. Lower comes first because
    // WithoutAccent knows only small letters.
    if (int byLetters = CompareBy(a, b, [](char32_t c) { return WithoutAccent(Lower(c)); })) return byLetters;
    if (int byAccents = CompareBy(a, b, [](char32_t c) { return Lower(c); })) return byAccents;
    // Capitals have the smaller numbers, A 65 against a 97, so the sign is turned round.
    return -CompareBy(a, b, [](char32_t c) { return c; });  // small letters first
}

std::string_view Utf8::Trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\v\f";
    size_t start = text.find_first_not_of(blanks);
    if (start == std::string_view::npos) return {};
    return text.substr(start, text.find_last_not_of(blanks) + 1 - start);
}
