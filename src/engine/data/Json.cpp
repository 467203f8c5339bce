#include "engine/data/Json.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <unordered_map>

#include "engine/data/Numbers.h"
#include "engine/data/Text.h"
#include "engine/data/Utf8.h"

Json::Json() = default;
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json& Json::operator=(const Json&) = default;
Json& Json::operator=(Json&&) noexcept = default;
Json::~Json() = default;
bool Json::operator==(const Json&) const = default;

Json::Json(float number) : value(std::isfinite(number) ? *Numbers::ParseFraction(Numbers::Shortest(number)) : double{number}) {}

void Json::SetNatural(uint64_t number) {
    if (number <= INT64_MAX)
        value = static_cast<int64_t>(number);
    else
        value = number;
}

Json Json::List(std::initializer_list<Json> items) {
    Json list;
    list.value = std::vector<Json>(items);
    return list;
}

Json Json::Object(std::initializer_list<Member> members) {
    Json object;
    object.value = std::vector<Member>(members);
    return object;
}

Json::Kind Json::GetKind() const {
    constexpr Kind kinds[] = {Kind::Null, Kind::Switch, Kind::Whole, Kind::Whole, Kind::Fraction, Kind::Text, Kind::List, Kind::Object};
    return kinds[value.index()];
}

bool Json::AsSwitch(bool fallback) const {
    const bool* on = std::get_if<bool>(&value);
    return on ? *on : fallback;
}

int64_t Json::AsWhole(int64_t fallback) const {
    if (const int64_t* whole = std::get_if<int64_t>(&value)) return *whole;
    const double* fraction = std::get_if<double>(&value);
    return fraction && std::fabs(*fraction) < 0x1p63 ? static_cast<int64_t>(*fraction) : fallback;
}

int Json::AsInt(int fallback) const {
    int64_t whole = AsWhole(fallback);
    return whole >= INT32_MIN && whole <= INT32_MAX ? static_cast<int>(whole) : fallback;
}

uint64_t Json::AsNatural(uint64_t fallback) const {
    if (const uint64_t* natural = std::get_if<uint64_t>(&value)) return *natural;
    int64_t whole = AsWhole(-1);
    return whole >= 0 ? static_cast<uint64_t>(whole) : fallback;
}

double Json::AsNumber(double fallback) const {
    if (const double* fraction = std::get_if<double>(&value)) return *fraction;
    if (const int64_t* whole = std::get_if<int64_t>(&value)) return static_cast<double>(*whole);
    if (const uint64_t* natural = std::get_if<uint64_t>(&value)) return static_cast<double>(*natural);
    return fallback;
}

const std::string& Json::AsText() const {
    static const std::string none;
    const std::string* text = std::get_if<std::string>(&value);
    return text ? *text : none;
}

std::string Json::AsText(std::string_view fallback) const {
    return IsText() ? AsText() : std::string(fallback);
}

size_t Json::Size() const {
    return IsObject() ? Members().size() : Items().size();
}

const std::vector<Json>& Json::Items() const {
    static const std::vector<Json> none;
    const auto* items = std::get_if<std::vector<Json>>(&value);
    return items ? *items : none;
}

const std::vector<Json::Member>& Json::Members() const {
    static const std::vector<Member> none;
    const auto* members = std::get_if<std::vector<Member>>(&value);
    return members ? *members : none;
}

std::vector<Json>& Json::Items() {
    if (!IsList()) value = std::vector<Json>();
    return std::get<std::vector<Json>>(value);
}

std::vector<Json::Member>& Json::Members() {
    if (!IsObject()) value = std::vector<Member>();
    return std::get<std::vector<Member>>(value);
}

const Json* Json::Find(std::string_view name) const {
    for (const Member& member : Members())
        if (member.name == name) return &member.value;
    return nullptr;
}

const Json& Json::operator[](std::string_view name) const {
    static const Json null;
    const Json* found = Find(name);
    return found ? *found : null;
}

const Json& Json::operator[](size_t index) const {
    static const Json null;
    return index < Items().size() ? Items()[index] : null;
}

Json& Json::Set(std::string_view name, Json member) {
    std::vector<Member>& members = Members();
    auto found = std::find_if(members.begin(), members.end(), [&](const Member& m) { return m.name == name; });
    if (found == members.end()) return members.emplace_back(Member{std::string(name), std::move(member)}).value;
    return found->value = std::move(member);
}

bool Json::Remove(std::string_view name) {
    return IsObject() && std::erase_if(Members(), [&](const Member& m) { return m.name == name; }) > 0;
}

Json& Json::Add(Json item) {
    return Items().emplace_back(std::move(item));
}

// ---- Writing

namespace {

class Writer {
public:
    explicit Writer(const JsonForm& form) : form(form) {}

    void Write(const Json& json, int level = 0) {
        switch (json.GetKind()) {
            case Json::Kind::Null: text += "null"; break;
            case Json::Kind::Switch: text += json.AsSwitch() ? "true" : "false"; break;
            case Json::Kind::Whole: WriteWhole(json); break;
            case Json::Kind::Fraction: WriteFraction(json.AsNumber()); break;
            case Json::Kind::Text: WriteText(json.AsText()); break;
            case Json::Kind::List: WriteAll(json.Items(), '[', ']', level, [&](const Json& item) { Write(item, level + 1); }); break;
            case Json::Kind::Object:
                WriteAll(json.Members(), '{', '}', level, [&](const Json::Member& member) {
                    WriteText(member.name);
                    text += form.indent < 0 ? ":" : ": ";
                    Write(member.value, level + 1);
                });
                break;
        }
    }

    std::string text;

private:
    template <typename List, typename WriteOne>
    void WriteAll(const List& list, char open, char close, int level, WriteOne writeOne) {
        text += open;
        bool first = true;
        for (const auto& one : list) {
            if (!first) text += ',';
            first = false;
            BreakLine(level + 1);
            writeOne(one);
        }
        if (!list.empty()) BreakLine(level);
        text += close;
    }

    void BreakLine(int level) {
        if (form.indent < 0) return;
        text += '\n';
        text.append(static_cast<size_t>(form.indent) * level, ' ');
    }

    void WriteWhole(const Json& json) {
        uint64_t natural = json.AsNatural();
        text += natural > 0 ? std::to_string(natural) : std::to_string(json.AsWhole());
    }

    void WriteFraction(double number) {
        // JSON has no word for these.
        if (!std::isfinite(number)) {
            text += "null";
            return;
        }
        std::string digits = Numbers::Shortest(number);
        bool looksWhole = digits.find_first_of(".E") == std::string::npos;
        text += looksWhole && !form.plainWholeFractions ? digits + ".0" : digits;
    }

    void WriteText(std::string_view words) {
        text += '"';
        while (!words.empty()) WriteCharacter(Utf8::Next(words));
        text += '"';
    }

    void WriteCharacter(char32_t c) {
        constexpr std::string_view special = "\"\\\b\f\n\r\t", letters = "\"\\bfnrt";
        if (size_t found = c < 0x80 ? special.find(static_cast<char>(c)) : std::string_view::npos; found != std::string_view::npos) {
            text += '\\';
            text += letters[found];
        } else if (c < 0x20 || (form.ascii && c > 0x7E)) {
            WriteEscaped(c);
        } else {
            Utf8::Append(text, c);
        }
    }

    void WriteEscaped(char32_t c) {
        if (c > 0xFFFF) {
            WriteEscaped(0xD800 + ((c - 0x10000) >> 10));
            c = 0xDC00 + ((c - 0x10000) & 0x3FF);
        }
        text += "\\u";
        for (int shift = 12; shift >= 0; shift -= 4) text += "0123456789abcdef"[c >> shift & 15];
    }

    const JsonForm& form;
};

// ---- Reading

/// Of members with the same name the last value stays, in the place of the first.
void MergeSameNames(std::vector<Json::Member>& members) {
    if (members.size() < 2) return;
    std::unordered_map<std::string_view, size_t> places;
    places.reserve(members.size());
    std::vector<bool> repeated(members.size());
    bool any = false;
    for (size_t i = 0; i < members.size(); i++) {
        auto [place, isNew] = places.emplace(members[i].name, i);
        if (isNew) continue;
        members[place->second].value = std::move(members[i].value);
        any = repeated[i] = true;
    }
    if (!any) return;
    std::vector<Json::Member> kept;
    for (size_t i = 0; i < members.size(); i++)
        if (!repeated[i]) kept.push_back(std::move(members[i]));
    members = std::move(kept);
}

/// Puts the tree together from what the parser meets.
class Builder : public nlohmann::json_sax<nlohmann::json> {
public:
    Builder(std::string_view source, int mostDepth) : source(source), mostDepth(mostDepth) {}

    Json root;
    std::string fault;

    bool null() override { return Put(Json()); }
    bool boolean(bool on) override { return Put(on); }
    bool number_integer(number_integer_t number) override { return Put(number); }
    bool number_unsigned(number_unsigned_t number) override { return Put(number); }
    bool number_float(number_float_t number, const string_t&) override { return Put(number); }
    bool string(string_t& text) override { return Put(std::move(text)); }
    bool binary(binary_t&) override { return false; }

    bool start_object(size_t) override { return Open(Json::Object()); }
    bool start_array(size_t) override { return Open(Json::List()); }
    bool key(string_t& name) override {
        open.back()->Members().push_back({std::move(name), Json()});
        return true;
    }
    bool end_object() override {
        MergeSameNames(open.back()->Members());
        open.pop_back();
        return true;
    }
    bool end_array() override {
        open.pop_back();
        return true;
    }

    bool parse_error(size_t position, const std::string&, const nlohmann::detail::exception& error) override {
        auto end = source.begin() + static_cast<ptrdiff_t>(std::min(position, source.size()));
        std::string_view what = error.what();
        size_t detail = what.find(": ");
        if (detail != std::string_view::npos) what.remove_prefix(detail + 2);
        fault = Format("line {}: {}", 1 + std::count(source.begin(), end, '\n'), what);
        return false;
    }

private:
    // A parent's list doesn't grow while one of its children is open, so that the pointers in `open` stay good.
    Json* Place(Json json) {
        if (open.empty()) return &(root = std::move(json));
        if (open.back()->IsList()) return &open.back()->Add(std::move(json));
        return &(open.back()->Members().back().value = std::move(json));
    }
    bool Put(Json json) {
        Place(std::move(json));
        return true;
    }
    bool Open(Json json) {
        if (static_cast<int>(open.size()) >= mostDepth) {
            fault = "nested too deeply";
            return false;
        }
        open.push_back(Place(std::move(json)));
        return true;
    }

    std::string_view source;
    int mostDepth;
    std::vector<Json*> open;
};

}  // namespace

std::string Json::Write(const JsonForm& form) const {
    Writer writer(form);
    writer.Write(*this);
    return std::move(writer.text);
}

std::optional<Json> Json::Parse(std::string_view text, std::string* fault, const JsonLimits& limits) {
    std::string ignored;
    std::string& reason = fault ? *fault : ignored;
    if (text.size() > limits.bytes) {
        reason = "too large";
        return std::nullopt;
    }
    Builder builder(text, limits.depth);
    if (!nlohmann::json::sax_parse(text.begin(), text.end(), &builder)) {
        reason = builder.fault;
        return std::nullopt;
    }
    return std::move(builder.root);
}
