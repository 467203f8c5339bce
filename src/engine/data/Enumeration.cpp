#include "engine/data/Enumeration.h"

#include "engine/data/Numbers.h"
#include "engine/data/TextParts.h"
#include "engine/data/Utf8.h"

namespace {

std::string_view LastName(std::string_view qualified) {
    size_t colon = qualified.rfind(':');
    return colon == std::string_view::npos ? qualified : qualified.substr(colon + 1);
}

}  // namespace

void Enumeration::Add(std::string_view& names, int64_t number) {
    values.push_back({Utf8::Trimmed(TextParts::Take(names, ",")), number});
}

std::string_view Enumeration::TypeName() const {
    return LastName(typeName);
}

std::string Enumeration::NameOf(int64_t number) const {
    for (const Value& value : values)
        if (value.number == number) return std::string(value.name);
    return std::to_string(number);
}

std::optional<int64_t> Enumeration::Find(std::string_view nameOrNumber) const {
    for (const Value& value : values)
        if (value.name == nameOrNumber) return value.number;
    std::optional<int64_t> number = Numbers::ParseWhole(nameOrNumber);
    return number && Has(*number) ? number : std::nullopt;
}

bool Enumeration::Has(int64_t number) const {
    for (const Value& value : values)
        if (value.number == number) return true;
    return false;
}
