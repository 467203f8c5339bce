// Turns a text of sound recipes into WAV files, one for each sound:   make_sounds RECIPES.txt OUTPUT_FOLDER
//
//     sound collect_coins room .2                          what follows belongs to this sound
//         bell notes B5 E6 every .07 for .4 volume .5      one instrument and what it plays
//
// A sound may say: tempo BEATS_A_MINUTE (times are then beats), loop LENGTH, room SHARE, hand UNEVENNESS, level LOUDNESS (0 to 1),
// takes NUMBER (up to 4, for what is heard most: the game plays NAME.wav, NAME.2.wav and so on in turn).
// Instruments stand in Synthesizer.cpp, with "noise", "whistle" and "pluck". What they are told is listed in Layer; pitches are notes
// (C4, F#5, chords as C4+E4+G4, "." for a rest) or `hertz` with numbers.

#include <cmath>
#include <cstdint>
#include <fstream>
#include <functional>
#include <iostream>
#include <set>
#include <sstream>
#include <stdexcept>

#include "Synthesizer.h"

namespace {

using Words = std::vector<std::string>;

double Number(const std::string& word) {
    std::size_t end = 0;
    const double number = std::stod(word, &end);
    if (end != word.size()) throw std::runtime_error("not a number: " + word);
    return number;
}

double Hertz(const std::string& note) {
    static const std::string letters = "C D EF G A B";
    const std::size_t letter = letters.find(note.at(0));
    if (letter == std::string::npos || note[0] == ' ') throw std::runtime_error("not a note: " + note);
    std::size_t octave = 1;
    int semitone = int(letter);
    if (note.size() > 1 && note[1] == '#') {
        ++semitone;
        ++octave;
    }
    if (note.size() > 1 && note[1] == 'b') {
        --semitone;
        ++octave;
    }
    return 440 * std::exp2((semitone - 9 + 12 * (Number(note.substr(octave)) - 4)) / 12);
}

std::vector<double> Chord(const std::string& word) {
    std::vector<double> chord;
    std::istringstream parts(word);
    for (std::string note; word != "." && std::getline(parts, note, '+');) chord.push_back(Hertz(note));
    return chord;
}

/// Calls `take(key, values)` for each key of a line, with the words up to the next key.
void ForEachKey(const Words& words, std::size_t first, const std::set<std::string>& keys,
                const std::function<void(const std::string&, const Words&)>& take) {
    while (first < words.size()) {
        const std::string& key = words[first++];
        if (!keys.contains(key)) throw std::runtime_error("unknown word: " + key);
        Words values;
        while (first < words.size() && !keys.contains(words[first])) values.push_back(words[first++]);
        if (values.empty()) throw std::runtime_error("nothing follows " + key);
        take(key, values);
    }
}

Layer ReadLayer(const Words& words, double beat) {
    Layer layer;
    layer.instrument = words[0];
    const std::map<std::string, double*> times = {{"at", &layer.at}, {"every", &layer.every}, {"for", &layer.length}, {"per", &layer.per}};
    const std::map<std::string, double*> numbers = {{"volume", &layer.volume}, {"attack", &layer.attack},   {"fade", &layer.fade},
                                                    {"bend", &layer.bend},     {"vibrato", &layer.vibrato}, {"pan", &layer.pan},
                                                    {"up", &layer.up}};
    std::set<std::string> keys = {"notes", "hertz", "times"};
    for (const auto& [key, value] : times) keys.insert(key);
    for (const auto& [key, value] : numbers) keys.insert(key);

    ForEachKey(words, 1, keys, [&](const std::string& key, const Words& values) {
        if (key == "notes")
            for (const auto& word : values) layer.chords.push_back(Chord(word));
        else if (key == "hertz")
            for (const auto& word : values) layer.chords.push_back({Number(word)});
        else if (key == "times")
            layer.times = int(Number(values[0]));
        else if (times.contains(key))
            *times.at(key) = Number(values[0]) * beat;
        else
            *numbers.at(key) = Number(values[0]);
    });
    return layer;
}

std::vector<Recipe> ReadRecipes(std::istream& text) {
    std::vector<Recipe> recipes;
    double beat = 1;
    int number = 0;
    for (std::string line; std::getline(text, line);) {
        ++number;
        std::istringstream stream(line.substr(0, line.find("//")));
        Words words;
        for (std::string word; stream >> word;) words.push_back(word);
        if (words.empty()) continue;
        try {
            if (words[0] != "sound") {
                recipes.at(recipes.size() - 1).layers.push_back(ReadLayer(words, beat));
                continue;
            }
            Recipe& recipe = recipes.emplace_back();
            recipe.name = words.at(1);
            beat = 1;
            ForEachKey(words, 2, {"tempo", "loop", "room", "hand", "level", "takes"}, [&](const std::string& key, const Words& values) {
                if (key == "tempo")
                    beat = 60 / Number(values[0]);
                else if (key == "loop")
                    recipe.loop = Number(values[0]) * beat;
                else if (key == "takes")
                    recipe.takes = int(Number(values[0]));
                else
                    (key == "room" ? recipe.room : key == "hand" ? recipe.hand : recipe.level) = Number(values[0]);
            });
        } catch (const std::exception& error) {
            throw std::runtime_error("line " + std::to_string(number) + ": " + error.what());
        }
    }
    return recipes;
}

void Write(std::ostream& file, std::uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) file.put(char(value >> (8 * i)));
}

void WriteWav(const std::string& path, const Samples& samples) {
    constexpr std::uint32_t rate = 44100;
    const std::uint32_t channels = samples.right.empty() ? 1 : 2;
    const std::uint32_t size = std::uint32_t(samples.left.size()) * channels * 2;
    std::ofstream file(path, std::ios::binary);
    file << "RIFF";
    Write(file, 36 + size, 4);
    file << "WAVEfmt ";
    Write(file, 16, 4);
    Write(file, 1, 2);
    Write(file, channels, 2);
    Write(file, rate, 4);
    Write(file, rate * channels * 2, 4);
    Write(file, channels * 2, 2);
    Write(file, 16, 2);
    file << "data";
    Write(file, size, 4);
    for (std::size_t i = 0; i < samples.left.size(); ++i) {
        Write(file, std::uint32_t(std::int32_t(samples.left[i] * 32767)), 2);
        if (channels == 2) Write(file, std::uint32_t(std::int32_t(samples.right[i] * 32767)), 2);
    }
    if (!file.flush()) throw std::runtime_error("cannot write " + path);
}

}  // namespace

int main(int count, char** arguments) try {
    if (count != 3) throw std::runtime_error("make_sounds RECIPES.txt OUTPUT_FOLDER");
    std::ifstream text(arguments[1]);
    if (!text) throw std::runtime_error("cannot read it");
    for (const Recipe& recipe : ReadRecipes(text))
        for (int take = 0; take < recipe.takes; ++take) {
            const std::string number = take > 0 ? "." + std::to_string(take + 1) : "";
            WriteWav(std::string(arguments[2]) + "/" + recipe.name + number + ".wav", Render(recipe, take));
        }
} catch (const std::exception& error) {
    std::cerr << (count > 1 ? arguments[1] : "make_sounds") << ": " << error.what() << "\n";
    return 1;
}
