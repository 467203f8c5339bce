#pragma once

#include <string>

/// Sound as a whole. Without a device everything plays all the same, only that nobody hears it.
class Sound {
public:
    /// False, and a line in the log, when the machine has no sound.
    static bool OpenDevice();
    static void CloseDevice();

    /// Makes a SoundClip of every .wav file in the folder, under its name without ending. Files are read when they are first played.
    /// "hit.2.wav" is another take of "hit".
    static void LoadFolder(const std::string& folder);

    /// Of everything that is heard, 0..1.
    static float Volume();
    static void SetVolume(float volume);
};
