#include "core/persistence/MessagePack.h"

#define MSGPACK_NO_BOOST
#include <msgpack.hpp>
#include <stdexcept>

namespace Corvalen::Persistence::MessagePack {

namespace {

using Packer = msgpack::packer<msgpack::sbuffer>;

std::string Taken(const msgpack::sbuffer& buffer) {
    return {buffer.data(), buffer.size()};
}

struct ValueWriter {
    Packer& packer;
    void operator()(std::monostate) const { packer.pack_nil(); }
    void operator()(bool value) const { packer.pack(value); }
    void operator()(int64_t value) const { packer.pack(value); }
    void operator()(double value) const { packer.pack(value); }
    void operator()(const std::string& value) const { packer.pack(value); }
    void operator()(const Bytes& value) const {
        packer.pack_bin(static_cast<uint32_t>(value.size()));
        packer.pack_bin_body(reinterpret_cast<const char*>(value.data()), static_cast<uint32_t>(value.size()));
    }
};

/// The whole text must be exactly one object.
msgpack::object_handle Unpack(std::string_view bytes) {
    size_t used = 0;
    msgpack::object_handle unpacked = msgpack::unpack(bytes.data(), bytes.size(), used);
    if (used != bytes.size()) throw std::runtime_error("a stored value has something behind it");
    return unpacked;
}

}  // namespace

std::string Write(const PersistentValue& value) {
    msgpack::sbuffer buffer;
    Packer packer(buffer);
    std::visit(ValueWriter{packer}, value);
    return Taken(buffer);
}

PersistentValue Read(std::string_view bytes) {
    msgpack::object_handle unpacked = Unpack(bytes);
    const msgpack::object& object = unpacked.get();
    switch (object.type) {
        case msgpack::type::NIL: return {};
        case msgpack::type::BOOLEAN: return object.via.boolean;
        case msgpack::type::POSITIVE_INTEGER:
        case msgpack::type::NEGATIVE_INTEGER: return object.as<int64_t>();
        case msgpack::type::FLOAT32:
        case msgpack::type::FLOAT64: return object.via.f64;
        case msgpack::type::STR: return object.as<std::string>();
        case msgpack::type::BIN: return Bytes(object.via.bin.ptr, object.via.bin.ptr + object.via.bin.size);
        default: throw std::runtime_error("a stored value is of an unknown type");
    }
}

std::string WriteMap(const DomainValues& values) {
    msgpack::sbuffer buffer;
    Packer packer(buffer);
    packer.pack_map(static_cast<uint32_t>(values.size()));
    for (const auto& [key, bytes] : values) {
        packer.pack(key);
        packer.pack_bin(static_cast<uint32_t>(bytes.size()));
        packer.pack_bin_body(bytes.data(), static_cast<uint32_t>(bytes.size()));
    }
    return Taken(buffer);
}

DomainValues ReadMap(std::string_view bytes) {
    msgpack::object_handle unpacked = Unpack(bytes);
    const msgpack::object& object = unpacked.get();
    if (object.type != msgpack::type::MAP) throw std::runtime_error("a stored domain is no map");
    DomainValues values;
    for (const msgpack::object_kv& entry : object.via.map) {
        if (entry.key.type != msgpack::type::STR || entry.val.type != msgpack::type::BIN)
            throw std::runtime_error("a stored domain has an entry of the wrong type");
        values.insert_or_assign(entry.key.as<std::string>(), std::string(entry.val.via.bin.ptr, entry.val.via.bin.size));
    }
    return values;
}

}  // namespace Corvalen::Persistence::MessagePack
