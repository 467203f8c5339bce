#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "protocol/Optional.h"

/// How the fields of a message lie in bytes. Only the functions made from the schema use this; everybody else calls Encode and Decode.
namespace golf {

enum class WireType : std::uint32_t { Varint = 0, Fixed64 = 1, Bytes = 2, GroupStart = 3, GroupEnd = 4, Fixed32 = 5 };

template <typename T>
constexpr WireType WireTypeOf() {
    if constexpr (std::is_same_v<T, double>) return WireType::Fixed64;
    if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) return WireType::Varint;
    return WireType::Bytes;
}

template <typename T>
constexpr std::uint32_t WireKey(std::uint32_t tag) {
    return tag << 3 | static_cast<std::uint32_t>(WireTypeOf<T>());
}
constexpr std::uint32_t PackedKey(std::uint32_t tag) {
    return tag << 3 | static_cast<std::uint32_t>(WireType::Bytes);
}

/// Writes a message from its last byte to its first: when the length of an inner message is due, the inner message stands already.
class WireWriter {
public:
    template <typename T>
    void Required(std::uint32_t tag, const T& value) {
        Put(tag, value);
    }
    template <typename T>
    void Required(std::uint32_t tag, const Optional<T>& message) {
        Put(tag, message.OrDefault());
    }
    template <typename T>
    void Field(std::uint32_t tag, const T& value) {
        Put(tag, value);
    }
    template <typename T>
    void Field(std::uint32_t tag, const Optional<T>& message) {
        if (message) Put(tag, *message);
    }
    template <typename T>
    void Repeated(std::uint32_t tag, const std::vector<T>& values) {
        for (size_t i = values.size(); i-- > 0;) Put<T>(tag, values[i]);
    }
    template <typename T>
    void Packed(std::uint32_t tag, const std::vector<T>& values) {
        if (values.empty()) return;
        size_t before = Size();
        for (size_t i = values.size(); i-- > 0;) Plain<T>(values[i]);
        Varint(Size() - before);
        Varint(PackedKey(tag));
    }
    void Unknown(const Optional<std::string>& fields) {
        if (fields) Raw(*fields);
    }

    size_t Size() const { return capacity - head; }
    std::string Bytes() const { return {buffer.get() + head, Size()}; }

private:
    template <typename T>
    void Put(std::uint32_t tag, const T& value) {
        size_t before = Size();
        Plain(value);
        if constexpr (WireTypeOf<T>() == WireType::Bytes) Varint(Size() - before);
        Varint(WireKey<T>(tag));
    }

    template <typename T>
    void Plain(const T& value) {
        if constexpr (std::is_same_v<T, double>) {
            static_assert(std::endian::native == std::endian::little);
            Raw({reinterpret_cast<const char*>(&value), sizeof value});
        } else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>) {
            Varint(static_cast<std::uint64_t>(value));  // negative numbers travel sign-extended
        } else if constexpr (std::is_same_v<T, std::string>) {
            Raw(value);
        } else {
            Write(*this, value);
        }
    }

    void Varint(std::uint64_t value) {
        size_t length = value < 0x80 ? 1 : (std::bit_width(value) + 6) / 7;
        char* to = Reserve(length);
        for (; value >= 0x80; value >>= 7) *to++ = static_cast<char>(value | 0x80);
        *to = static_cast<char>(value);
    }

    void Raw(std::string_view bytes) {
        if (!bytes.empty()) std::memcpy(Reserve(bytes.size()), bytes.data(), bytes.size());
    }

    char* Reserve(size_t length) {
        if (length > head) [[unlikely]]
            Grow(length);
        head -= length;
        return buffer.get() + head;
    }

    void Grow(size_t length);

    std::unique_ptr<char[]> buffer;
    size_t capacity = 0;
    size_t head = 0;  // everything from here on is written
};

/// Reads a message. After the first fault it reports the end everywhere, so only the outermost caller needs to ask whether all went well.
class WireReader {
public:
    explicit WireReader(std::string_view bytes) : at(bytes.data()), end(bytes.data() + bytes.size()) {}

    bool Failed() const { return failed; }

    /// Tag and wire type of the next field; 0 at the end of the message.
    std::uint32_t NextKey() {
        keyStart = at;
        if (at == end) return 0;
        std::uint64_t key = Varint();
        if (key >> 3 == 0 || key > UINT32_MAX) {
            Fail();
            return 0;
        }
        return static_cast<std::uint32_t>(key);
    }

    template <typename T>
    void Value(T& value) {
        if constexpr (std::is_same_v<T, double>) {
            std::string_view bytes = Bytes(sizeof value);
            if (!failed) std::memcpy(&value, bytes.data(), sizeof value);
        } else if constexpr (std::is_enum_v<T>) {
            OpenValue(value);
            if (!IsListed(value)) Fail();
        } else if constexpr (std::is_integral_v<T>) {
            value = static_cast<T>(Varint());
        } else if constexpr (std::is_same_v<T, std::string>) {
            value = Bytes(Varint());
        } else {
            Message(value);
        }
    }
    template <typename T>
    void Value(Optional<T>& message) {
        if (!message) Spend(sizeof(T));
        if (!failed) Message(message.Make());
    }
    /// An enumeration that may hold values which this version doesn't know.
    template <typename T>
    void OpenValue(T& value) {
        value = static_cast<T>(static_cast<std::int32_t>(Varint()));
    }
    template <typename T>
    void Element(std::vector<T>& values) {
        Spend(sizeof(T));
        if (failed) return;
        if constexpr (std::is_same_v<T, bool>) {
            values.push_back(Varint() != 0);
        } else {
            Value(values.emplace_back());
        }
    }
    template <typename T>
    void Packed(std::vector<T>& values) {
        const char* outerEnd = Enter();
        while (at != end) Element(values);
        Leave(outerEnd);
    }

    /// Keeps a field that the schema doesn't have.
    void Unknown(std::uint32_t key, Optional<std::string>& fields);

private:
    template <typename T>
    void Message(T& message) {
        const char* outerEnd = Enter();
        Read(*this, message);
        Leave(outerEnd);
    }

    std::uint64_t Varint() {
        if (at != end && !(*at & 0x80)) return static_cast<unsigned char>(*at++);
        return LongVarint();
    }

    std::string_view Bytes(std::uint64_t length) {
        if (length > static_cast<std::uint64_t>(end - at)) {
            Fail();
            return {};
        }
        at += length;
        return {at - length, static_cast<size_t>(length)};
    }

    /// A few bytes on the wire can ask for a large record: the whole message may cost only so much memory.
    void Spend(size_t bytes) {
        if (bytes > budget) return Fail();
        budget -= bytes;
    }

    void Fail() {
        failed = true;
        at = end;
    }

    std::uint64_t LongVarint();
    const char* Enter();
    void Leave(const char* outerEnd);
    void Skip(std::uint32_t key);

    const char* at;
    const char* end;
    const char* keyStart = nullptr;
    size_t budget = 64 << 20;
    int depth = 0;
    bool failed = false;
};

}  // namespace golf
