#include "engine/data/Numbers.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/data/Utf8.h"

namespace {

constexpr int mostDigits = 99;  // that a form may ask for

template <typename T>
std::optional<T> ParseExactly(std::string_view text) {
    text = Utf8::Trimmed(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T number{};
    auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (fault != std::errc() || end != text.data() + text.size()) return std::nullopt;
    if constexpr (std::floating_point<T>)
        if (!std::isfinite(number)) return std::nullopt;
    return number;
}

/// A number as it reads in decimal: 0.00125 has the digits "125" and the point at -2.
struct Decimal {
    bool negative = false;
    std::string digits;  // without zeros at either end; empty for zero
    int point = 0;       // how many digits stand before the decimal point

    /// With so many significant digits, or as many as it takes to tell the number from its neighbours.
    template <std::floating_point T>
    static Decimal Of(T number, int significant = 0) {
        char text[64];
        auto end = significant > 0
                       ? std::to_chars(text, text + sizeof text, std::fabs(number), std::chars_format::scientific, significant - 1).ptr
                       : std::to_chars(text, text + sizeof text, std::fabs(number), std::chars_format::scientific).ptr;
        std::string_view written(text, end - text);
        size_t exponent = written.find('e');
        Decimal decimal;
        decimal.negative = number < 0;
        for (char c : written.substr(0, exponent))
            if (c != '.') decimal.digits += c;
        std::string_view power = written.substr(exponent + 1);
        if (power.starts_with('+')) power.remove_prefix(1);
        std::from_chars(power.data(), power.data() + power.size(), decimal.point);
        decimal.point++;
        decimal.CutZeros();
        return decimal;
    }

    /// Halves go away from zero.
    void Round(int decimals) {
        int kept = point + decimals;
        if (kept >= static_cast<int>(digits.size())) return;
        bool up = kept >= 0 && digits[kept] >= '5';
        digits.resize(std::max(kept, 0));
        if (up) {
            size_t nines = digits.size();
            while (nines > 0 && digits[nines - 1] == '9') nines--;
            digits.resize(nines);
            if (nines > 0) {
                digits.back()++;
            } else {
                digits = "1";
                point++;
            }
        }
        CutZeros();
    }

    std::string Whole(int leastDigits, std::string_view separator) const {
        std::string text = point > 0 ? digits.substr(0, point) : "";
        text.append(std::max(point - static_cast<int>(text.size()), 0), '0');
        if (static_cast<int>(text.size()) < leastDigits) text.insert(0, leastDigits - text.size(), '0');
        if (!separator.empty())
            for (auto at = static_cast<int>(text.size()) - 3; at > 0; at -= 3) text.insert(at, separator);
        return text;
    }

    std::string Decimals(int least) const {
        std::string text;
        if (!digits.empty() && point < 0) text.append(-point, '0');
        if (static_cast<int>(digits.size()) > point) text += digits.substr(std::max(point, 0));
        if (static_cast<int>(text.size()) < least) text.append(least - text.size(), '0');
        return text;
    }

    std::string Text(int leastWhole, int leastDecimals, std::string_view separator) const {
        std::string text = negative && !digits.empty() ? "-" : "";
        text += Whole(leastWhole, separator);
        std::string decimals = Decimals(leastDecimals);
        return decimals.empty() ? text : text + "." + decimals;
    }

    /// Plain, or with an exponent from this many digits before the point on.
    std::string ShortText(int mostWhole) const {
        if (digits.empty()) return "0";
        if (point <= mostWhole && point > -4) return Text(1, 0, "");
        std::string text = negative ? "-" : "";
        text += digits[0];
        if (digits.size() > 1) text += "." + digits.substr(1);
        int exponent = point - 1;
        return text + (exponent < 0 ? "E-" : "E+") + Numbers::Padded(std::abs(exponent), 2);
    }

private:
    void CutZeros() {
        while (!digits.empty() && digits.back() == '0') digits.pop_back();
        if (digits.empty()) point = 0;
    }
};

/// How many digits a number is good for: beyond them stands only noise from the binary form.
template <typename T>
constexpr int soundDigits = std::same_as<T, float> ? 7 : 15;

template <typename T>
std::string Unusual(T number) {
    return std::isnan(number) ? "NaN" : number < 0 ? "-Infinity" : "Infinity";
}

template <typename T>
Decimal Rounded(T number, int decimals) {
    bool large = std::fabs(number) >= std::pow(T{10}, T{soundDigits<T>});
    Decimal decimal = Decimal::Of(number, large ? 0 : soundDigits<T>);
    decimal.Round(decimals);
    return decimal;
}

template <typename T>
std::string WriteFixed(T number, int decimals, std::string_view separator = "") {
    return std::isfinite(number) ? Rounded(number, decimals).Text(1, decimals, separator) : Unusual(number);
}

template <typename T>
std::string WriteShortest(T number) {
    return std::isfinite(number) ? Decimal::Of(number).ShortText(15) : Unusual(number);
}

/// "#,##0.0#": 0 is a digit that is always there, # one that is not written for nothing.
template <typename T>
std::string WritePicture(T number, std::string_view form) {
    size_t start = form.find_first_of("0#."), end = form.find_last_of("0#.");
    if (start == std::string_view::npos) return std::string(form);
    std::string_view picture = form.substr(start, end + 1 - start);
    size_t point = std::min(picture.find('.'), picture.size());
    std::string_view whole = picture.substr(0, point), decimals = picture.substr(std::min(point + 1, picture.size()));

    size_t firstZero = whole.find('0'), lastZero = decimals.rfind('0');
    auto leastWhole =
        firstZero == std::string_view::npos ? 0 : std::count_if(whole.begin() + firstZero, whole.end(), [](char c) { return c != ','; });
    auto leastDecimals = lastZero == std::string_view::npos ? 0 : lastZero + 1;
    std::string text =
        Rounded(number, static_cast<int>(decimals.size()))
            .Text(static_cast<int>(leastWhole), static_cast<int>(leastDecimals), whole.find(',') != std::string_view::npos ? "," : "");
    return std::string(form.substr(0, start)) + text + std::string(form.substr(end + 1));
}

template <typename T>
std::string WriteFraction(T number, std::string_view form) {
    if (!std::isfinite(number)) return Unusual(number);
    if (form.empty()) return WriteShortest(number);
    std::optional<int> digits = form.size() == 1 ? std::nullopt : Numbers::ParseInt(form.substr(1));
    bool hasDigits = digits && *digits >= 0 && *digits < 100;
    if (form.size() == 1 || hasDigits) {
        switch (form[0] | 0x20) {
            case 'f': return WriteFixed(number, hasDigits ? *digits : 2);
            case 'n': return WriteFixed(number, hasDigits ? *digits : 2, ",");
            case 'd': return Numbers::Padded(static_cast<int64_t>(number), std::min(hasDigits ? *digits : 1, mostDigits));
            case 'g':
            case 'r': return hasDigits && *digits > 0 ? Decimal::Of(number, *digits).ShortText(*digits) : WriteShortest(number);
        }
    }
    return WritePicture(number, form);
}

std::string GroupedDigits(std::string digits, std::string_view separator) {
    for (auto at = static_cast<int>(digits.size()) - 3; at > 0; at -= 3) digits.insert(at, separator);
    return digits;
}

uint64_t Magnitude(int64_t number) {
    return number < 0 ? 0 - static_cast<uint64_t>(number) : static_cast<uint64_t>(number);
}

}  // namespace

namespace Numbers {

std::optional<int64_t> ParseWhole(std::string_view text) {
    return ParseExactly<int64_t>(text);
}
std::optional<uint64_t> ParseNatural(std::string_view text) {
    return ParseExactly<uint64_t>(text);
}
std::optional<int> ParseInt(std::string_view text) {
    return ParseExactly<int>(text);
}
std::optional<double> ParseFraction(std::string_view text) {
    return ParseExactly<double>(text);
}
std::optional<float> ParseSingle(std::string_view text) {
    return ParseExactly<float>(text);
}

std::optional<double> ParseAmount(std::string_view text) {
    text = Utf8::Trimmed(text);
    bool negative = text.starts_with('(') && text.ends_with(')');
    if (negative) text = text.substr(1, text.size() - 2);
    std::string plain;
    bool pointSeen = false;
    while (!text.empty()) {
        char32_t c = Utf8::Next(text);
        bool currency = c == U'$' || c == U'¤' || c == U'€' || c == U'£' || c == U'¥';
        if (currency) continue;
        if (c == ',' && !pointSeen && !plain.empty()) continue;
        pointSeen = pointSeen || c == '.';
        Utf8::Append(plain, c);
    }
    std::optional<double> number = ParseFraction(plain);
    return number && negative ? -*number : number;
}

std::string Grouped(int64_t number, std::string_view separator) {
    return (number < 0 ? "-" : "") + GroupedDigits(std::to_string(Magnitude(number)), separator);
}
std::string Grouped(uint64_t number, std::string_view separator) {
    return GroupedDigits(std::to_string(number), separator);
}

std::string Fixed(double number, int decimals) {
    return WriteFixed(number, decimals);
}
std::string Fixed(float number, int decimals) {
    return WriteFixed(number, decimals);
}
std::string GroupedFixed(double number, int decimals) {
    return WriteFixed(number, decimals, ",");
}

std::string Padded(int64_t number, int digits) {
    std::string text = std::to_string(Magnitude(number));
    if (static_cast<int>(text.size()) < digits) text.insert(0, digits - text.size(), '0');
    return number < 0 ? "-" + text : text;
}

std::string General(double number) {
    return std::isfinite(number) ? Decimal::Of(number, 15).ShortText(15) : Unusual(number);
}
std::string Shortest(double number) {
    return WriteShortest(number);
}
std::string Shortest(float number) {
    return WriteShortest(number);
}

std::string Write(double number, std::string_view form) {
    return WriteFraction(number, form);
}
std::string Write(float number, std::string_view form) {
    return WriteFraction(number, form);
}

std::string Write(int64_t number, std::string_view form) {
    if (form.empty() || form == "G" || form == "g") return std::to_string(number);
    if (form == "N0" || form == "n0") return Grouped(number);
    if ((form[0] | 0x20) == 'd') return Padded(number, std::clamp(ParseInt(form.substr(1)).value_or(1), 1, mostDigits));
    return WriteFraction(static_cast<double>(number), form);
}

double RoundHalfToEven(double number, int decimals) {
    double scale = std::pow(10.0, decimals), scaled = number * scale;
    return std::isfinite(scaled) ? std::nearbyint(scaled) / scale : number;
}

}  // namespace Numbers
