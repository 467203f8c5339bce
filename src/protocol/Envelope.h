#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

#include "protocol/Codec.h"

namespace golf {
struct envelope;
struct req;
}  // namespace golf

/// Bytes from the other side that are no message of the protocol.
class DamagedMessage : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Puts messages into envelopes and takes them out again. On the wire each envelope follows its length, in four bytes with the most
/// significant one first. Keeps no state, so any thread may use it.
class Envelope {
public:
    static constexpr size_t LengthBytes = 4;            // before each envelope
    static constexpr int kPacketCompressTreshold = 80;  // bytes; longer messages travel compressed
    static constexpr size_t MaxFrame = 16 << 20;        // bytes of one envelope
    static constexpr size_t MaxMessage = 64 << 20;      // bytes of one message after inflating

    static golf::envelope AddEnvelope(const golf::req& message, int compressThreshold = kPacketCompressTreshold);
    /// The message inside; absent when the envelope is empty. Throws DamagedMessage.
    static golf::Optional<golf::req> RemoveEnvelope(golf::envelope envelope);

    /// The bytes that travel: length and envelope.
    static std::string Frame(const golf::req& message);
    /// The message of one frame, without its length. Throws DamagedMessage.
    static golf::Optional<golf::req> Open(std::string_view frame);

    template <typename T>
    static std::int32_t GetObjectSize(const T& message) {
        return static_cast<std::int32_t>(golf::Encode(message).size());
    }
};

/// Cuts what arrives on a stream into frames.
class FrameReader {
public:
    void Add(std::string_view bytes);
    /// True while a whole frame waits; `frame` stays valid until the next call of Add. Throws DamagedMessage when the next frame claims
    /// more than an envelope may hold: from there on the stream makes no sense any more.
    bool Next(std::string_view& frame);
    /// Part of a frame has come, its end has not.
    bool IsInsideFrame() const { return read < buffer.size(); }

private:
    std::string buffer;
    size_t read = 0;
};
