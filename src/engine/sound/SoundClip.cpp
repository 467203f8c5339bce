#include "engine/sound/SoundClip.h"

#include <cstring>

#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/Files.h"

REGISTER(SoundClip) {
    Field("path", &SoundClip::path);
}

float SoundClip::Length() const {
    std::shared_ptr<const Samples> loaded = Load();
    return loaded ? loaded->Length() : 0;
}

std::shared_ptr<const SoundClip::Samples> SoundClip::Load() const {
    if (isRead) return samples;
    isRead = true;
    std::optional<std::string> bytes = Files::Read(path);
    if (bytes)
        samples = ParseWav(*bytes, path);
    else
        Log::Warning("The sound {} has no file {}", name, path);
    return samples;
}

void SoundClip::SetSamples(Samples newSamples) {
    Expect(newSamples.channels >= 1 && newSamples.channels <= 2 && newSamples.rate > 0, "a sound has one or two channels and a rate");
    samples = std::make_shared<Samples>(std::move(newSamples));
    isRead = true;
}

std::shared_ptr<const SoundClip::Samples> SoundClip::ParseWav(std::string_view bytes, std::string_view file) {
    auto number = [&](size_t at, size_t size) {
        uint32_t value = 0;
        for (size_t i = 0; i < size; i++) value |= static_cast<uint32_t>(static_cast<unsigned char>(bytes[at + i])) << (8 * i);
        return value;
    };
    auto refuse = [&](const char* why) {
        Log::Warning("{} can't be played: {}", file, why);
        return nullptr;
    };
    constexpr size_t headSize = 12, chunkHead = 8, formatSize = 16;
    if (bytes.size() < headSize || !bytes.starts_with("RIFF") || bytes.substr(8, 4) != "WAVE") return refuse("it is no WAV file");

    auto made = std::make_shared<Samples>();
    uint32_t bits = 0;
    for (size_t at = headSize; at + chunkHead <= bytes.size();) {
        std::string_view kind = bytes.substr(at, 4);
        size_t size = std::min<size_t>(number(at + 4, 4), bytes.size() - at - chunkHead);
        size_t start = at + chunkHead;
        if (kind == "fmt " && size >= formatSize) {
            uint32_t coding = number(start, 2), channels = number(start + 2, 2), rate = number(start + 4, 4);
            constexpr uint32_t plain = 1, extensible = 0xFFFE, mostRate = 192'000;
            bits = number(start + 14, 2);
            if (coding != plain && coding != extensible) return refuse("it is compressed");
            if (channels < 1 || channels > 2 || rate < 1 || rate > mostRate || (bits != 8 && bits != 16)) return refuse("of its format");
            made->channels = static_cast<int>(channels);
            made->rate = static_cast<int>(rate);
        } else if (kind == "data") {
            if (bits == 0) return refuse("its format comes too late");
            size_t count = size / (bits / 8) / static_cast<size_t>(made->channels) * static_cast<size_t>(made->channels);
            made->values.resize(count);
            if (bits == 16)
                std::memcpy(made->values.data(), bytes.data() + start, count * 2);
            else
                for (size_t i = 0; i < count; i++)
                    made->values[i] = static_cast<int16_t>((static_cast<unsigned char>(bytes[start + i]) - 128) * 256);
            return made;
        }
        at = start + size + (size & 1);
    }
    return refuse("there is no sound in it");
}
