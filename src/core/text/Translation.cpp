#include "core/text/Translation.h"

#include <algorithm>

namespace {
Translation::Lookup lookup;
}

void Translation::SetLookup(Lookup newLookup) {
    lookup = std::move(newLookup);
}
bool Translation::IsReady() {
    return lookup != nullptr;
}
std::string Translation::Text(std::string_view key) {
    return lookup ? lookup(key) : std::string(key);
}

std::string Translation::Text(std::string_view key, std::initializer_list<Value> values) {
    const std::string translation = Text(key);
    std::string text;
    for (std::string_view rest = translation; !rest.empty();) {
        const Value* value = std::ranges::find_if(values, [&](const Value& one) { return rest.starts_with(one.first); });
        const bool isMark = value != values.end();
        text += isMark ? value->second : rest.substr(0, 1);
        rest.remove_prefix(isMark ? value->first.size() : 1);
    }
    return text;
}
