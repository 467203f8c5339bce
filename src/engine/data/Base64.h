#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Base64 {

std::string Encode(std::string_view bytes);
/// White space is skipped; anything else that doesn't belong there gives nothing.
std::optional<std::string> Decode(std::string_view text);

}  // namespace Base64
