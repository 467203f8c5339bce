#pragma once

#include <string>
#include <string_view>

/// As one piece of an address, which it can't change whatever it holds.
std::string UrlEscaped(std::string_view text);
