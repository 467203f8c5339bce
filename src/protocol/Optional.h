#pragma once

#include <utility>

#include "engine/data/Expect.h"

namespace golf {

/// A part of a message that may be absent. Copied with its message; T needs to be complete only where the value is touched.
template <typename T>
class Optional {
public:
    Optional() = default;
    Optional(T present) : value(new T(std::move(present))) {}
    Optional(const Optional& other) : value(other.value ? new T(*other.value) : nullptr) {}
    Optional(Optional&& other) noexcept : value(std::exchange(other.value, nullptr)) {}
    ~Optional() { delete value; }
    Optional& operator=(Optional other) noexcept {
        std::swap(value, other.value);
        return *this;
    }

    explicit operator bool() const { return value != nullptr; }
    const T& operator*() const { return Value(); }
    T& operator*() { return Value(); }
    const T* operator->() const { return &Value(); }
    T* operator->() { return &Value(); }

    /// The value, made with its defaults when it was absent: for filling a message in place.
    T& Make() {
        if (!value) value = new T();
        return *value;
    }
    /// The value for reading; its defaults when it is absent.
    const T& OrDefault() const {
        static const T defaults{};
        return value ? *value : defaults;
    }
    void Clear() { delete std::exchange(value, nullptr); }

    bool operator==(const Optional& other) const { return value && other.value ? *value == *other.value : !value && !other.value; }

private:
    T& Value() const {
        Expect(value != nullptr, "an absent part of a message was used");
        return *value;
    }

    T* value = nullptr;  // owned; a std::unique_ptr takes the compiler ten times as long, for hundreds of parts
};

}  // namespace golf
