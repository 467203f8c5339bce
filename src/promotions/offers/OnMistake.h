#pragma once

#include <functional>
#include <string_view>

namespace Corvalen::PromoSystem {

/// Hears what designers have got wrong, and tells it with its place.
using OnMistake = std::function<void(std::string_view mistake)>;

}  // namespace Corvalen::PromoSystem
