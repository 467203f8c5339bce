#pragma once

#include <concepts>
#include <source_location>
#include <stdexcept>
#include <string_view>

/// A wrong call by our own code.
class ContractError : public std::logic_error {
public:
    using std::logic_error::logic_error;
};

[[noreturn]] void FailExpectation(std::string_view whatWasWrong, const std::source_location& where);

/// Throws a ContractError with this text and the caller's place when the condition doesn't hold, in every build.
inline void Expect(bool condition, std::string_view whatWasWrong, const std::source_location& where = std::source_location::current()) {
    if (!condition) [[unlikely]]
        FailExpectation(whatWasWrong, where);
}

/// The same with a text that is only put together when it's needed.
template <std::invocable Text>
void Expect(bool condition, const Text& whatWasWrong, const std::source_location& where = std::source_location::current()) {
    if (!condition) [[unlikely]]
        FailExpectation(whatWasWrong(), where);
}
