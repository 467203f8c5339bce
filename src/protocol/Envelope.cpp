#include "protocol/Envelope.h"

#include <zlib.h>

#include <algorithm>
#include <memory>

#include "protocol/Request.h"

namespace {

std::string Deflate(const std::string& plain) {
    uLongf size = compressBound(plain.size());
    std::string packed(size, '\0');
    int result = compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(plain.data()), plain.size(),
                           Z_BEST_COMPRESSION);
    Expect(result == Z_OK, "a message could not be compressed");
    packed.resize(size);
    return packed;
}

/// The announced size is only a hint: the stream itself says how long it is, and it may claim anything up to the limit.
std::string Inflate(const std::string& packed, size_t sizeHint) {
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());
    if (inflateInit(&stream) != Z_OK) throw DamagedMessage("no memory for inflating");
    std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);

    // No stream grows by more than about a thousand times.
    std::string plain(std::clamp<size_t>(sizeHint, 256, std::min(Envelope::MaxMessage, 1032 * packed.size() + 256)), '\0');
    for (;;) {
        stream.next_out = reinterpret_cast<Bytef*>(plain.data()) + stream.total_out;
        stream.avail_out = static_cast<uInt>(plain.size() - stream.total_out);
        int result = inflate(&stream, Z_NO_FLUSH);
        if (result == Z_STREAM_END) break;
        if (result != Z_OK && result != Z_BUF_ERROR) throw DamagedMessage("a damaged compressed message");
        if (stream.avail_out > 0) throw DamagedMessage("a compressed message without its end");
        if (plain.size() >= Envelope::MaxMessage) throw DamagedMessage("a compressed message beyond the limit");
        plain.resize(std::min(2 * plain.size(), Envelope::MaxMessage));
    }
    plain.resize(stream.total_out);
    return plain;
}

}  // namespace

golf::envelope Envelope::AddEnvelope(const golf::req& message, int compressThreshold) {
    golf::envelope envelope;
    std::string plain = golf::Encode(message);
    if (plain.size() <= static_cast<size_t>(compressThreshold)) {
        envelope.uncompressed_data = message;
        return envelope;
    }
    envelope.compression_type = golf::envelope::compressed;
    envelope.compressed_data = Deflate(plain);
    envelope.uncompressed_size = static_cast<std::int32_t>(plain.size());
    return envelope;
}

golf::Optional<golf::req> Envelope::RemoveEnvelope(golf::envelope envelope) {
    if (envelope.compression_type == golf::envelope::uncompressed) return std::move(envelope.uncompressed_data);
    auto message = golf::Decode<golf::req>(Inflate(envelope.compressed_data, static_cast<size_t>(std::max(0, envelope.uncompressed_size))));
    if (!message) throw DamagedMessage("a message that doesn't decode");
    return std::move(*message);
}

std::string Envelope::Frame(const golf::req& message) {
    std::string envelope = golf::Encode(AddEnvelope(message));
    Expect(envelope.size() <= MaxFrame, "a message is too long to be sent");
    std::string frame;
    frame.reserve(LengthBytes + envelope.size());
    for (int shift = 24; shift >= 0; shift -= 8) frame += static_cast<char>(envelope.size() >> shift);
    return frame += envelope;
}

golf::Optional<golf::req> Envelope::Open(std::string_view frame) {
    auto envelope = golf::Decode<golf::envelope>(frame);
    if (!envelope) throw DamagedMessage("an envelope that doesn't decode");
    return RemoveEnvelope(std::move(*envelope));
}

void FrameReader::Add(std::string_view bytes) {
    buffer.erase(0, read);
    read = 0;
    buffer += bytes;
}

bool FrameReader::Next(std::string_view& frame) {
    std::string_view rest = std::string_view(buffer).substr(read);
    if (rest.size() < Envelope::LengthBytes) return false;
    size_t length = 0;
    for (char byte : rest.substr(0, Envelope::LengthBytes)) length = length << 8 | static_cast<unsigned char>(byte);
    if (length > Envelope::MaxFrame) throw DamagedMessage("a frame beyond the limit");
    if (rest.size() < Envelope::LengthBytes + length) return false;
    frame = rest.substr(Envelope::LengthBytes, length);
    read += Envelope::LengthBytes + length;
    return true;
}
