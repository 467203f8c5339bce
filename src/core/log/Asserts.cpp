/*
 * Reports a failed condition as an error and returns, so the caller carries on with the condition
 * unmet.
 */
#include "core/log/Asserts.h"

#include "engine/data/Log.h"

namespace KDT::Core::Asserts {

void Assert(bool value, std::string_view msg, const std::source_location& where) {
    if (value) return;
    // Without a message the label goes too.
    std::string_view message = msg.empty() ? "" : "\nmessage: ";
    Log::Error("assertion failed @ {} ({}){}{}", where.file_name(), where.line(), message, msg);
}

}  // namespace KDT::Core::Asserts
