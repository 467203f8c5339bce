#pragma once

#include <memory>
#include <utility>

#include "engine/data/Expect.h"

namespace golf {

/// A part of a message that may be absent. Copied with its message; T needs to be complete only where the value is touched.
template <typename T>
class Optional {
public:
    Optional() = default;
    Optional(T present) : value(std::make_unique<T>(std::move(present))) {}
    Optional(const Optional& other) : value(other.value ? std::make_unique<T>(*other.value) : nullptr) {}
    Optional(Optional&&) noexcept = default;
    Optional& operator=(const Optional& other) { return *this = Optional(other); }
    Optional& operator=(Optional&&) noexcept = default;

    explicit operator bool() const { return value != nullptr; }
    const T& operator*() const { return Value(); }
    T& operator*() { return Value(); }
    const T* operator->() const { return &Value(); }
    T* operator->() { return &Value(); }

    /// The value, made with its defaults when it was absent: for filling a message in place.
    T& Make() {
        if (!value) value = std::make_unique<T>();
        return *value;
    }
    /// The value for reading; its defaults when it is absent.
    const T& OrDefault() const {
        static const T defaults{};
        return value ? *value : defaults;
    }
    void Clear() { value.reset(); }

    bool operator==(const Optional& other) const { return value && other.value ? *value == *other.value : !value && !other.value; }

private:
    T& Value() const {
        Expect(value != nullptr, "an absent part of a message was used");
        return *value;
    }

    std::unique_ptr<T> value;
};

}  // namespace golf
