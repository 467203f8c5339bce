#include "protocol/Wire.h"

#include <algorithm>

namespace golf {

namespace {
constexpr int MaxDepth = 64;
}

void WireWriter::Grow(size_t length) {
    size_t written = Size();
    size_t larger = std::max<size_t>(512, 2 * (written + length));
    auto moved = std::make_unique_for_overwrite<char[]>(larger);
    if (written > 0) std::memcpy(moved.get() + larger - written, buffer.get() + head, written);
    buffer = std::move(moved);
    capacity = larger;
    head = larger - written;
}

std::uint64_t WireReader::LongVarint() {
    std::uint64_t value = 0;
    for (int shift = 0; shift < 70 && at != end; shift += 7) {
        std::uint64_t byte = static_cast<unsigned char>(*at++);
        value |= (byte & 0x7f) << shift;
        if (!(byte & 0x80)) return value;
    }
    Fail();
    return 0;
}

const char* WireReader::Enter() {
    const char* outerEnd = end;
    std::uint64_t length = Varint();
    if (++depth > MaxDepth || length > static_cast<std::uint64_t>(end - at)) Fail();
    if (!failed) end = at + length;
    return outerEnd;
}

void WireReader::Leave(const char* outerEnd) {
    depth--;
    end = outerEnd;
    if (failed) at = end;
}

void WireReader::Unknown(std::uint32_t key, Optional<std::string>& fields) {
    const char* start = keyStart;
    Skip(key);
    if (!failed) fields.Make().append(start, at);
}

void WireReader::Skip(std::uint32_t key) {
    switch (static_cast<WireType>(key & 7)) {
        case WireType::Varint: Varint(); return;
        case WireType::Fixed64: Bytes(8); return;
        case WireType::Fixed32: Bytes(4); return;
        case WireType::Bytes: Bytes(Varint()); return;
        case WireType::GroupStart:
            if (++depth > MaxDepth) return Fail();
            while (std::uint32_t inner = NextKey()) {
                if (static_cast<WireType>(inner & 7) == WireType::GroupEnd) {
                    depth--;
                    return inner >> 3 == key >> 3 ? void() : Fail();
                }
                Skip(inner);
            }
            return Fail();
        default: return Fail();
    }
}

}  // namespace golf
