/*
 * Evaluates an expression while reading it from left to right. Reader's methods form a ladder from
 * the loosest operator to the tightest, from Or down to Operand, and each gets its operands from
 * the next, so "1 + 2 * 3" gives 7. They share `rest`, the text not yet read, and hand up Values,
 * which become numbers or switches where an operator asks for them. An error is remembered until
 * Run, which then answers not-a-number.
 */
#include "core/gameevents/Expression.h"

#include <charconv>
#include <cmath>
#include <cstdint>
#include <limits>

namespace ZOGameEvents {

namespace {

constexpr double NotANumber = std::numeric_limits<double>::quiet_NaN();
constexpr std::string_view Spaces = " \t\r\n";

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}
bool IsNamePart(char c) {
    // The dot belongs to names, so "a.b" is one name.
    return IsDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || c == '.' || static_cast<unsigned char>(c) >= 0x80;
}

/// Reads "12", "1.5" or ".5" from the front of the text; false when there is none.
bool TakeNumber(std::string_view& text, double& number) {
    size_t length = 0;
    while (length < text.size() && IsDigit(text[length])) ++length;
    size_t whole = length;
    if (length < text.size() && text[length] == '.') {
        ++length;
        while (length < text.size() && IsDigit(text[length])) ++length;
        // A dot alone is no number. The text is still untouched here, so Operand can try it as a
        // name.
        if (whole == 0 && length == 1) return false;
    }
    if (length == 0) return false;
    // Exponents aren't read: "5e3" gives 5 and leaves "e3", which makes Run answer not-a-number.
    std::from_chars(text.data(), text.data() + length, number, std::chars_format::fixed);
    text.remove_prefix(length);
    return true;
}

double NumberOf(std::string_view text) {
    size_t first = text.find_first_not_of(Spaces);
    if (first == std::string_view::npos) return NotANumber;
    text = text.substr(first, text.find_last_not_of(Spaces) - first + 1);
    bool isNegative = text.starts_with('-');
    if (isNegative) text.remove_prefix(1);
    double number = 0;
    // The whole text must be used up: " -3 " is -3, but "3 apples" is not-a-number.
    if (!TakeNumber(text, number) || !text.empty()) return NotANumber;
    return isNegative ? -number : number;
}

/// What a part of the expression stands for. Nothing is a name that selects no element of an empty document.
struct Value {
    enum Kind : uint8_t { Number, Words, Switch, Nothing } kind = Nothing;
    double number = NotANumber;  // 1 or 0 for a switch
    // A view into the expression, whose text must therefore outlive the value.
    std::string_view words;

    // The type of the argument decides the kind: a comparison passed to Of becomes a switch,
    // arithmetic a number.
    static Value Of(double number) { return {Number, number, {}}; }
    static Value Of(bool isTrue) { return {Switch, isTrue ? 1.0 : 0.0, {}}; }

    double AsNumber() const { return kind == Words ? NumberOf(words) : number; }
    // Quoted text counts as true by having characters, whatever they say: '0' is true as a switch
    // although it is 0 as a number.
    bool AsSwitch() const { return kind == Words ? !words.empty() : kind != Nothing && number != 0 && !std::isnan(number); }
};

bool AreEqual(const Value& a, const Value& b) {
    // The order of the cases matters. A switch turns the other side into a switch, so 2 = true()
    // holds. Two texts are compared by their characters, so '1.0' = '1' fails, while '1.0' = 1
    // compares numbers and holds.
    if (a.kind == Value::Switch || b.kind == Value::Switch) return a.AsSwitch() == b.AsSwitch();
    if (a.kind == Value::Words && b.kind == Value::Words) return a.words == b.words;
    return a.AsNumber() == b.AsNumber();
}

/// One recursive descent over the text, without building a tree. `failed` stays set once something can't be read.
class Reader {
public:
    explicit Reader(std::string_view text) : rest(text) {}

    double Run() {
        SkipSpaces();
        Value value = Or();
        SkipSpaces();
        // Text left over means that the expression wasn't understood as a whole, as in "1 2".
        return failed || !rest.empty() ? NotANumber : value.AsNumber();
    }

private:
    static constexpr int DeepestNesting = 100;

    Value Or() {
        Value value = And();
        while (TakeWord("or")) {
            // The right side is read before the two are joined; inside the || it would be skipped
            // after a true left side and its text would stay in `rest`.
            Value right = And();
            value = Value::Of(value.AsSwitch() || right.AsSwitch());
        }
        return value;
    }

    Value And() {
        Value value = Equality();
        while (TakeWord("and")) {
            Value right = Equality();
            value = Value::Of(value.AsSwitch() && right.AsSwitch());
        }
        return value;
    }

    Value Equality() {
        Value value = Relation();
        while (true) {
            bool isEqual = Take("=");
            if (!isEqual && !Take("!=")) return value;
            Value right = Relation();
            // No element: neither equal nor unequal to any number or text.
            bool isDecided = value.kind == Value::Switch || right.kind == Value::Switch ||
                             (value.kind != Value::Nothing && right.kind != Value::Nothing);
            // With a bare name, both abc = 1 and abc != 1 give 0. Against a switch the name counts
            // as false, so abc = false() gives 1.
            value = Value::Of(isDecided && AreEqual(value, right) == isEqual);
        }
    }

    Value Relation() {
        Value value = Sum();
        while (true) {
            // The two-character signs come first, since "<" would match the front of "<=" and
            // leave the "=" behind. Chains run from the left: 3 > 2 > 1 becomes 1 > 1 and gives 0.
            if (Take("<=")) {
                value = Value::Of(value.AsNumber() <= Sum().AsNumber());
            } else if (Take(">=")) {
                value = Value::Of(value.AsNumber() >= Sum().AsNumber());
            } else if (Take("<")) {
                value = Value::Of(value.AsNumber() < Sum().AsNumber());
            } else if (Take(">")) {
                value = Value::Of(value.AsNumber() > Sum().AsNumber());
            } else {
                return value;
            }
        }
    }

    Value Sum() {
        Value value = Product();
        while (true) {
            if (Take("+")) {
                value = Value::Of(value.AsNumber() + Product().AsNumber());
            } else if (Take("-")) {
                value = Value::Of(value.AsNumber() - Product().AsNumber());
            } else {
                return value;
            }
        }
    }

    Value Product() {
        Value value = Signed();
        while (true) {
            if (Take("*")) {
                value = Value::Of(value.AsNumber() * Signed().AsNumber());
            } else if (Take("/") || TakeWord("div")) {
                value = Value::Of(value.AsNumber() / Signed().AsNumber());
            } else if (Take("%") || TakeWord("mod")) {
                // The result takes the sign of the left side: -7 % 3 gives -1. A zero on the right
                // gives not-a-number.
                value = Value::Of(std::fmod(value.AsNumber(), Signed().AsNumber()));
            } else {
                return value;
            }
        }
    }

    Value Signed() {
        int minuses = 0;
        while (Take("-")) ++minuses;
        Value value = Operand();
        // Without a minus the value keeps its kind, so a text stays a text for comparisons. Any
        // minus makes it a number: --'5' is the number 5.
        if (minuses == 0) return value;
        return Value::Of(minuses % 2 ? -value.AsNumber() : value.AsNumber());
    }

    Value Operand() {
        SkipSpaces();
        if (rest.empty()) return Fail();
        if (rest.front() == '\'' || rest.front() == '"') return Quoted();
        if (Take("(")) return Inner();
        double number = 0;
        // Numbers are tried before names because digits and dots are name characters too.
        if (TakeNumber(rest, number)) return Value::Of(number);
        std::string_view name = TakeName();
        if (name.empty()) return Fail();
        return Take("(") ? Call(name) : Value{};
    }

    Value Quoted() {
        // The text ends at the next quote of the same sort. There is no escape sign, but the other
        // sort may stand inside.
        size_t end = rest.find(rest.front(), 1);
        if (end == std::string_view::npos) return Fail();
        Value value{Value::Words, NotANumber, rest.substr(1, end - 1)};
        rest.remove_prefix(end + 1);
        return value;
    }

    /// What stands between the parenthesis that was just taken and its partner.
    Value Inner() {
        // Counts nested parentheses, those of functions included, and so bounds the recursion.
        if (++depth > DeepestNesting) return Fail();
        Value value = Or();
        --depth;
        return Take(")") ? value : Fail();
    }

    Value Call(std::string_view name) {
        // These two take no argument and need their parentheses: a bare true is a name and stands
        // for nothing.
        if (name == "true" || name == "false") return Take(")") ? Value::Of(name == "true") : Fail();
        Value argument = Inner();
        if (name == "not") return Value::Of(!argument.AsSwitch());
        if (name == "boolean") return Value::Of(argument.AsSwitch());
        if (name == "number") return Value::Of(argument.AsNumber());
        if (name == "floor") return Value::Of(std::floor(argument.AsNumber()));
        if (name == "ceiling") return Value::Of(std::ceil(argument.AsNumber()));
        // Halves go up: 2.5 gives 3 and -2.5 gives -2.
        if (name == "round") return Value::Of(std::floor(argument.AsNumber() + 0.5));
        return Fail();
    }

    Value Fail() {
        failed = true;
        // No sign or word matches an empty rest, so the callers' loops end without checks of their
        // own. Run needs the flag because an empty rest is also what success looks like.
        rest = {};
        return {};
    }

    void SkipSpaces() {
        while (!rest.empty() && Spaces.find(rest.front()) != std::string_view::npos) rest.remove_prefix(1);
    }
    bool Take(std::string_view sign) {
        SkipSpaces();
        if (!rest.starts_with(sign)) return false;
        rest.remove_prefix(sign.size());
        return true;
    }
    bool TakeWord(std::string_view word) {
        SkipSpaces();
        // The word must end here, so "order" isn't read as "or".
        if (!rest.starts_with(word) || (rest.size() > word.size() && IsNamePart(rest[word.size()]))) return false;
        rest.remove_prefix(word.size());
        return true;
    }
    std::string_view TakeName() {
        size_t length = 0;
        while (length < rest.size() && IsNamePart(rest[length])) ++length;
        std::string_view name = rest.substr(0, length);
        rest.remove_prefix(length);
        return name;
    }

    std::string_view rest;
    int depth = 0;
    bool failed = false;
};

}  // namespace

double EvaluateExpression(std::string_view text) {
    return Reader(text).Run();
}

std::optional<int> EvaluateWholeNumber(std::string_view text) {
    const double number = EvaluateExpression(text);
    using Limits = std::numeric_limits<int>;
    // Not-a-number fails these comparisons and infinity lies outside the limits, so the cast sees
    // only values that an int can hold. "6 / 2" gives 3, "7 / 2" nothing.
    const bool fits = number >= Limits::min() && number <= Limits::max() && number == std::floor(number);
    return fits ? std::optional(static_cast<int>(number)) : std::nullopt;
}

}  // namespace ZOGameEvents
