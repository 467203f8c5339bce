#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/objects/Asset.h"

/// One recording, shared by everybody who plays it.
class SoundClip final : public Asset {
public:
    struct Samples {
        int channels = 1, rate = 44100;
        std::vector<int16_t> values;
        float Length() const { return static_cast<float>(values.size()) / static_cast<float>(channels) / static_cast<float>(rate); }
    };

    std::string path;  // of a .wav file
    /// More recordings of the same, equally long.
    std::vector<Ref<const SoundClip>> otherTakes;

    /// Seconds; 0 when the file can't be played.
    float Length() const;
    /// Reads the file when that hasn't happened yet.
    std::shared_ptr<const Samples> Load() const;
    void SetSamples(Samples samples);
    /// This recording or another take, in turn: what is heard often must not sound stamped.
    const SoundClip& NextTake() const;

    /// Reads whole 8 and 16 bit PCM files with one or two channels; nothing, and a log line, for others.
    static std::shared_ptr<const Samples> ParseWav(std::string_view bytes, std::string_view file);

private:
    mutable std::shared_ptr<const Samples> samples;
    mutable size_t turn = 0;
    mutable bool isRead = false;
    mutable float length = -1;  // unknown
};
