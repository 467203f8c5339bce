#include <gtest/gtest.h>
#include <zlib.h>

#include <fstream>
#include <random>

#include "protocol/Envelope.h"
#include "protocol/Message.h"

namespace {

golf::req WithText(size_t length) {
    golf::req request = golf::Message<golf::req::user_info_request>(std::string(length, 'a'));
    return request;
}

TEST(Envelope, CompressesOnlyLongMessages) {
    struct Case {
        size_t encoded;
        bool compressed;
    };
    for (auto [encoded, compressed] : {Case{80, false}, Case{81, true}, Case{5000, true}}) {
        SCOPED_TRACE(encoded);
        golf::req request = WithText(encoded - (encoded > 1000 ? 5 : 4));
        ASSERT_EQ(golf::Encode(request).size(), encoded);
        golf::envelope envelope = Envelope::AddEnvelope(request);
        EXPECT_EQ(envelope.compression_type, compressed ? golf::envelope::compressed : golf::envelope::uncompressed);
        EXPECT_EQ(static_cast<bool>(envelope.uncompressed_data), !compressed);
        EXPECT_EQ(envelope.uncompressed_size, compressed ? static_cast<int>(encoded) : 0);
        envelope.uncompressed_size += 7;  // only a hint
        EXPECT_EQ(*Envelope::RemoveEnvelope(envelope), request);
    }
    EXPECT_FALSE(Envelope::Open(golf::Encode(golf::envelope{})));
}

TEST(Envelope, FindsFramesInAnyPieces) {
    std::string stream;
    for (size_t length : {0, 70, 300, 20}) stream += Envelope::Frame(WithText(length));
    EXPECT_EQ(stream.substr(0, 4), std::string("\0\0\0\6", 4));
    for (size_t piece : {1, 3, 50, 10000}) {
        FrameReader frames;
        std::vector<size_t> lengths;
        for (size_t at = 0; at < stream.size(); at += piece) {
            frames.Add(std::string_view(stream).substr(at, piece));
            for (std::string_view frame; frames.Next(frame);) lengths.push_back(Envelope::Open(frame)->user_info_request_data.size());
        }
        EXPECT_EQ(lengths, (std::vector<size_t>{0, 70, 300, 20})) << piece;
        EXPECT_FALSE(frames.IsInsideFrame());
    }
}

size_t ResidentBytes() {
    size_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident * 4096;
}

std::string Bomb(size_t plainSize) {
    std::string plain(plainSize, '\0'), packed(compressBound(plain.size()), '\0');
    uLongf size = packed.size();
    compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<Bytef*>(plain.data()), plain.size(), 9);
    return golf::Encode(golf::envelope{.compression_type = golf::envelope::compressed, .compressed_data = packed.substr(0, size)});
}

TEST(Envelope, SurvivesHostileFrames) {
    std::string bomb = Bomb(Envelope::MaxMessage + 1000);
    EXPECT_THROW(Envelope::Open(bomb), DamagedMessage);

    std::mt19937 random(5);
    std::string good = Envelope::Frame(WithText(30)) + Envelope::Frame(WithText(2000));
    size_t halfway = 0;
    constexpr int Rounds = 10000;
    for (int round = 0; round < Rounds; round++) {
        if (round == Rounds / 2) halfway = ResidentBytes();
        std::string stream = good;
        for (auto changes = random() % 4 + 1; changes > 0; changes--) stream[random() % stream.size()] = static_cast<char>(random());
        stream.resize(random() % stream.size());
        FrameReader frames;
        try {
            frames.Add(stream);
            for (std::string_view frame; frames.Next(frame);) Envelope::Open(frame);
            if (round % (Rounds / 8) == 0) Envelope::Open(bomb);
        } catch (const DamagedMessage&) {
        }
    }
    EXPECT_LT(ResidentBytes(), halfway + (16 << 20)) << "memory grows with damaged frames";
}

}  // namespace
