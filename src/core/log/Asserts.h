#pragma once

#include <source_location>
#include <string_view>

namespace KDT::Core::Asserts {

/// Logs a condition that doesn't hold, with the caller's place, and goes on.
void Assert(bool value, std::string_view msg = {}, const std::source_location& where = std::source_location::current());

}  // namespace KDT::Core::Asserts
