#pragma once

#include <map>
#include <string>
#include <vector>

/// Notes that follow one another (or sound together) on one instrument, as one line of a recipe tells them.
struct Layer {
    std::string instrument;
    std::vector<std::vector<double>> chords;  // hertz; an empty chord is a rest
    double at = 0;                            // seconds, like every time here
    double every = 0.1;
    double length = 0.2;
    double volume = 0.5;
    double attack = 0.003;
    double fade = 2;     // 0 holds to the end, higher values die sooner
    double bend = 0;     // semitones from the beginning to the end of each note
    double vibrato = 0;  // semitones
    double pan = 0;      // -1 left, 1 right
    int times = 1;
    double per = 0;  // distance of the repetitions
    double up = 0;   // semitones from one repetition to the next
};

struct Recipe {
    std::string name;
    std::vector<Layer> layers;
    double loop = 0;     // length of a sound that is repeated without a gap; 0 for one that ends
    double room = 0;     // share of reverberation
    double hand = 0;     // how unevenly notes are struck; 0 is a machine, 0.2 somebody who plays
    double level = 0.8;  // how loud it seems; the same for a click and a chord
    int takes = 1;       // recordings that differ as two strokes of one hand do
};

/// Samples of one sound, between -1 and 1; `right` is empty for a sound in one channel.
struct Samples {
    std::vector<float> left, right;
};

Samples Render(const Recipe& recipe, int take);
