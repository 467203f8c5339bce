#pragma once

#include <type_traits>
#include <utility>

/// Gives a variable another value until the scope ends, whether it returns or throws.
template <typename T>
class Meanwhile {
public:
    Meanwhile(T& variable, std::type_identity_t<T> value) : variable(variable), before(std::exchange(variable, std::move(value))) {}
    ~Meanwhile() { variable = std::move(before); }
    Meanwhile(const Meanwhile&) = delete;

private:
    T& variable;
    T before;
};
