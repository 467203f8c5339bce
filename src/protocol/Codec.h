#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "protocol/Wire.h"

namespace golf {

/// The bytes of any message of the protocol. Optional fields that hold their defaults are left out.
template <typename T>
std::string Encode(const T& message) {
    WireWriter out;
    Write(out, message);
    return out.Bytes();
}

/// None when the bytes are damaged, ask for too much memory, or hold an enumeration value that this version doesn't know.
template <typename T>
std::optional<T> Decode(std::string_view bytes) {
    std::optional<T> message(std::in_place);
    WireReader in(bytes);
    Read(in, *message);
    if (in.Failed()) message.reset();
    return message;
}

}  // namespace golf
