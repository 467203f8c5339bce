#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

/// Where the texts of this room get their translations from. The localization manager registers itself here.
class Translation {
public:
    using Lookup = std::function<std::string(std::string_view key)>;

    static void SetLookup(Lookup lookup);
    static bool IsReady();
    /// The key itself while nobody translates.
    static std::string Text(std::string_view key);

    using Value = std::pair<std::string_view, std::string_view>;
    /// With values where the translation has marks: Text("unlocks_at_level", {{"$1", level}}). All in one pass, so that a "$" inside a
    /// value, such as a player's name, stays. Of marks that begin alike the longer one stands first.
    static std::string Text(std::string_view key, std::initializer_list<Value> values);
};
