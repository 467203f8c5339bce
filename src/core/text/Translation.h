#pragma once

#include <functional>
#include <string>
#include <string_view>

/// Where the texts of this room get their translations from. The localization manager registers itself here.
class Translation {
public:
    using Lookup = std::function<std::string(std::string_view key)>;

    static void SetLookup(Lookup lookup);
    static bool IsReady();
    /// The key itself while nobody translates.
    static std::string Text(std::string_view key);
};
