#include "engine/sound/SoundClip.h"

#include <cstring>

#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/Files.h"

REGISTER(SoundClip) {
    FIELDS(path);
}

namespace {

/// What stands before the sound in a WAV file.
struct Wav {
    const char* fault = nullptr;  // why it can't be played
    size_t channels = 1, rate = 0, bits = 0;
    size_t start = 0, values = 0;  // the sound itself

    /// From the file's first bytes; the sound may lie behind them.
    static Wav Read(std::string_view bytes, size_t fileSize) {
        const auto number = [&](size_t at, size_t size) {
            size_t value = 0;
            for (size_t i = 0; i < size; i++) value |= size_t{static_cast<unsigned char>(bytes[at + i])} << (8 * i);
            return value;
        };
        constexpr size_t headSize = 12, chunkHead = 8, formatSize = 16;
        if (bytes.size() < headSize || !bytes.starts_with("RIFF") || bytes.substr(8, 4) != "WAVE") return {"it is no WAV file"};

        Wav wav;
        for (size_t at = headSize; at + chunkHead <= bytes.size();) {
            const std::string_view kind = bytes.substr(at, 4);
            const size_t start = at + chunkHead, size = std::min(number(at + 4, 4), fileSize - start);
            if (kind == "fmt " && size >= formatSize && start + formatSize <= bytes.size()) {
                constexpr size_t plain = 1, extensible = 0xFFFE, mostRate = 192'000;
                const size_t coding = number(start, 2);
                wav.channels = number(start + 2, 2);
                wav.rate = number(start + 4, 4);
                wav.bits = number(start + 14, 2);
                if (coding != plain && coding != extensible) return {"it is compressed"};
                if (wav.channels < 1 || wav.channels > 2 || wav.rate < 1 || wav.rate > mostRate || (wav.bits != 8 && wav.bits != 16))
                    return {"of its format"};
            } else if (kind == "data") {
                if (wav.bits == 0) return {"its format comes too late"};
                wav.start = start;
                wav.values = size / (wav.bits / 8) / wav.channels * wav.channels;
                return wav;
            }
            at = start + size + (size & 1);
        }
        return {"there is no sound in it"};
    }
};

}  // namespace

float SoundClip::Length() const {
    if (isRead) return samples ? samples->Length() : 0;
    if (length < 0) {  // where there is no device, this is all that is ever read
        constexpr size_t head = 4096;
        const Wav wav = Wav::Read(Files::ReadStart(path, head).value_or(""), Files::Size(path));
        if (wav.fault) return Load() ? samples->Length() : 0;
        length = static_cast<float>(wav.values / wav.channels) / static_cast<float>(wav.rate);
    }
    return length;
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

const SoundClip& SoundClip::NextTake() const {
    const size_t take = turn++ % (otherTakes.size() + 1);
    return take > 0 ? *otherTakes[take - 1] : *this;
}

std::shared_ptr<const SoundClip::Samples> SoundClip::ParseWav(std::string_view bytes, std::string_view file) {
    const Wav wav = Wav::Read(bytes, bytes.size());
    if (wav.fault) {
        Log::Warning("{} can't be played: {}", file, wav.fault);
        return nullptr;
    }
    auto made =
        std::make_shared<Samples>(Samples{static_cast<int>(wav.channels), static_cast<int>(wav.rate), std::vector<int16_t>(wav.values)});
    if (wav.bits == 16)
        std::memcpy(made->values.data(), bytes.data() + wav.start, wav.values * 2);
    else
        for (size_t i = 0; i < wav.values; i++)
            made->values[i] = static_cast<int16_t>((static_cast<unsigned char>(bytes[wav.start + i]) - 128) * 256);
    return made;
}
