#pragma once

#include <string>
#include <variant>

#include "engine/data/Dates.h"

namespace Corvalen::PromoSystem {

/// Something that campaigns know of the player; nothing when it isn't known.
using PropertyValue = std::variant<std::monostate, bool, int, float, std::string, DateTime>;

}  // namespace Corvalen::PromoSystem
