#include "Synthesizer.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <numeric>
#include <stdexcept>

namespace {

constexpr double rate = 44100;
constexpr double turn = 2 * std::numbers::pi;

class Noise {
public:
    explicit Noise(int take) : state(12345u + 7919u * static_cast<std::uint32_t>(take)) {}

    double Next() {
        state = state * 1664525u + 1013904223u;
        return state / 2147483648.0 - 1;
    }

private:
    std::uint32_t state;
};

/// A tone made of partials, each with its own loudness and its own way of dying.
struct Partial {
    double ratio, volume, decay;
};

const std::map<std::string, std::vector<Partial>> instruments = {
    {"sine", {{1, 1, 0}}},
    {"triangle", {{1, 1, 0}, {3, -0.11, 0}, {5, 0.04, 0}}},
    {"reed", {{1, 1, 0}, {2, 0.5, 0}, {3, 0.33, 1}, {4, 0.25, 2}, {5, 0.15, 3}, {6, 0.08, 4}}},
    {"square", {{1, 1, 0}, {3, 0.33, 0}, {5, 0.2, 1}, {7, 0.12, 2}}},
    {"bell", {{1, 1, 1}, {2.005, 0.5, 3}, {3.01, 0.35, 5}, {4.2, 0.25, 8}, {5.4, 0.15, 12}}},
    {"marimba", {{1, 1, 1.5}, {3.95, 0.35, 14}, {9.2, 0.1, 30}}},
    {"glock", {{1, 1, 1}, {2.76, 0.35, 7}, {5.4, 0.2, 14}}},
    {"bass", {{1, 0.55, 0.5}, {2, 0.5, 1.5}, {3, 0.4, 2}, {4, 0.3, 3}, {6, 0.2, 5}, {8, 0.1, 8}}},
    {"pad", {{0.997, 0.6, 0}, {1.003, 0.6, 0}, {2.002, 0.2, 0}, {2.997, 0.1, 0}}},
    {"wood", {{1, 1, 10}, {2.7, 0.5, 18}, {5.1, 0.25, 30}}},
};

struct Note {
    double hertz, start, strength = 1;
};

constexpr double fullLoudness = 0.35;  // of a sound of level 1
constexpr double highestPeak = 0.55;   // several sounds at once must still fit into the speaker
constexpr double mostHeld = 3;         // times of that: what would stand out farther is made quieter as a whole

/// Turns the sound down round each peak, so gently that ears hear a fuller stroke and no edge. Goes round, as loops do.
void HoldPeaks(Samples& samples) {
    constexpr std::size_t width = 441;  // 10 ms
    const std::size_t count = samples.left.size();
    std::vector<double> held(count, 1);
    for (std::size_t i = 0; i < count; ++i) {
        const double peak = std::max(std::abs(samples.left[i]), samples.right.empty() ? 0 : std::abs(samples.right[i]));
        for (std::size_t near = 0; peak > highestPeak && near < width; ++near) {
            double& gain = held[(i + near) % count];
            gain = std::min(gain, highestPeak / peak);
        }
    }
    double sum = std::accumulate(held.begin(), held.begin() + width, 0.0);
    for (std::size_t i = 0; i < count; ++i) {
        const float gain = float(sum / width);
        samples.left[i] *= gain;
        if (!samples.right.empty()) samples.right[i] *= gain;
        sum += held[(i + width) % count] - held[i];
    }
}

/// Of the loudest tenth of a second, which is how long ears listen before they judge. They hardly mind the lowest tones, and high ones
/// most.
double Loudness(const std::vector<double>& samples) {
    const std::size_t window = std::size_t(rate / 10);
    const double lowest = 1 - std::exp(-turn * 60 / rate), middle = 1 - std::exp(-turn * 1500 / rate);
    std::vector<double> power(samples.size());
    double rumble = 0, dull = 0, sum = 0, most = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        rumble += lowest * (samples[i] - rumble);
        const double heard = samples[i] - rumble;
        dull += middle * (heard - dull);
        power[i] = std::pow(dull + 1.6 * (heard - dull), 2);
        sum += power[i] - (i >= window ? power[i - window] : 0);
        most = std::max(most, sum);
    }
    return std::sqrt(most / double(window));
}

/// Echoes that come back ever duller, and are scattered until none is heard by itself.
class Room {
public:
    explicit Room(int farther) {
        for (const int delay : {1116, 1188, 1277, 1356, 1422, 1491, 1557, 1617}) echoes.push_back({Line(delay + farther)});
        for (const int delay : {556, 441, 341, 225}) scatterers.emplace_back(delay + farther);
    }

    double Answer(double sample) {
        double sum = 0;
        for (auto& [line, dull] : echoes) {
            const double out = line.Oldest();
            dull = out * 0.7 + dull * 0.3;
            line.Push(sample + dull * 0.78);
            sum += out;
        }
        for (Line& line : scatterers) {
            const double out = line.Oldest();
            line.Push(sum + out * 0.5);
            sum = out - sum * 0.5;
        }
        return sum;
    }

private:
    class Line {
    public:
        explicit Line(int delay) : samples(std::size_t(delay)) {}
        double Oldest() const { return samples[place]; }
        void Push(double sample) {
            samples[place] = sample;
            place = (place + 1) % samples.size();
        }

    private:
        std::vector<double> samples;
        std::size_t place = 0;
    };
    struct Echo {
        Line line;
        double dull = 0;
    };
    std::vector<Echo> echoes;
    std::vector<Line> scatterers;
};

class Mixer {
public:
    Mixer(const Recipe& recipe, int take)
        : recipe(recipe),
          pitch(std::exp2(semitonesApart[take % 4] / 12)),
          samples(Count(LengthOf(recipe))),
          right(samples.size()),
          noise(take) {}

    void Play(const Layer& layer) {
        for (int repetition = 0; repetition < layer.times; ++repetition) {
            const double factor = pitch * std::exp2(layer.up * repetition / 12);
            double start = layer.at + layer.per * repetition;
            for (const auto& chord : layer.chords) {
                const double late = 0.02 * recipe.hand * (1 + hand.Next()), stronger = 1 + recipe.hand * hand.Next();
                for (double hertz : chord) Play(layer, {hertz * factor, start + late, stronger});
                start += layer.every;
            }
        }
    }

    Samples Finish() {
        const bool stereo = std::ranges::any_of(recipe.layers, [](const Layer& layer) { return layer.pan != 0; });
        if (recipe.room > 0) {
            Reverberate(samples, 0);
            if (stereo) Reverberate(right, 23);  // the two walls are not equally far
        }
        double loudest = 1e-6;
        for (std::size_t i = 0; i < samples.size(); ++i)
            loudest = std::max({loudest, std::abs(samples[i]), stereo ? std::abs(right[i]) : 0.0});
        const double loudness = std::max({Loudness(samples), stereo ? Loudness(right) : 0.0, 1e-6});
        const double gain = std::min(recipe.level * fullLoudness / loudness, highestPeak * mostHeld / loudest);
        Samples result;
        for (double sample : samples) result.left.push_back(float(sample * gain));
        if (stereo)
            for (double sample : right) result.right.push_back(float(sample * gain));
        HoldPeaks(result);
        return result;
    }

private:
    static std::size_t Count(double seconds) { return std::size_t(seconds * rate); }

    static double LengthOf(const Recipe& recipe) {
        if (recipe.loop > 0) return recipe.loop;
        double end = 0.02;
        for (const Layer& layer : recipe.layers) {
            const double last = layer.at + layer.per * (layer.times - 1) + layer.every * (double(layer.chords.size()) - 1);
            end = std::max(end, last + layer.length);
        }
        return end + (recipe.room > 0 ? 0.4 + recipe.room : 0.01);
    }

    static double Envelope(const Layer& layer, double progress, double seconds) {
        const double release = std::min(1.0, (layer.length - seconds) / 0.006);  // never ends with a click
        return std::min(1.0, seconds / layer.attack) * std::pow(1 - progress, layer.fade) * release;
    }

    static double Pitch(const Layer& layer, Note note, double progress, double seconds) {
        return note.hertz * std::exp2((layer.bend * progress + layer.vibrato * std::sin(turn * 5.5 * seconds)) / 12);
    }

    static auto Tone(const Layer& layer, Note note) {
        const auto found = instruments.find(layer.instrument);
        if (found == instruments.end()) throw std::runtime_error("no instrument is called " + layer.instrument);
        return [&layer, note, partials = found->second, phase = 0.0](double progress, double seconds) mutable {
            const double hertz = Pitch(layer, note, progress, seconds);
            phase += hertz / rate;
            double sample = 0;
            for (Partial& partial : partials) {
                if (hertz * partial.ratio > rate * 0.45) continue;
                sample += partial.volume * std::sin(turn * phase * partial.ratio);
                partial.volume *= 1 - partial.decay / rate;
            }
            return sample;
        };
    }

    /// Noise round one frequency, the narrower the more like a tone: wind, water, sand, brushes.
    auto Rush(const Layer& layer, Note note, double width) {
        return [&layer, note, width, this, low = 0.0, band = 0.0](double progress, double seconds) mutable {
            const double cut = 2 * std::sin(std::numbers::pi * std::min(Pitch(layer, note, progress, seconds), 7000.0) / rate);
            low += cut * band;
            band += cut * (noise.Next() * std::sqrt(width) - low - 0.9 * width * band);
            return band;
        };
    }

    /// A plucked string: noise that runs round a delay line and loses its edge.
    auto String(Note note) {
        const double period = rate / note.hertz + 0.5;  // half a sample is lost with the edge
        std::vector<double> line(std::max<std::size_t>(2, std::size_t(period - 0.1)));
        for (double& value : line) value = noise.Next();
        for (int pass = 0; pass < 2; ++pass)
            for (std::size_t i = 1; i < line.size(); ++i) line[i] = (line[i] + line[i - 1]) / 2;  // a soft finger
        const double middle = std::accumulate(line.begin(), line.end(), 0.0) / double(line.size());
        for (double& value : line) value -= middle;  // it would never die
        // What is left of the period, as a delay that leaves all tones as loud as they are: without it high strings are out of tune.
        const double rest = period - double(line.size()), tuning = (1 - rest) / (1 + rest);
        return [line = std::move(line), place = std::size_t(0), tuning, before = 0.0, tuned = 0.0, last = 0.0, swinging = 0.0](
                   double, double) mutable {
            const std::size_t next = (place + 1) % line.size();
            const double sample = line[place], softer = 0.4985 * (line[place] + line[next]);
            tuned = tuning * (softer - tuned) + before;
            before = softer;
            line[place] = tuned;
            place = next;
            swinging = sample - last + 0.998 * swinging;  // what only pushes to one side isn't heard, and takes the room of what is
            last = sample;
            return swinging * 2;
        };
    }

    void Play(const Layer& layer, Note note) {
        const std::size_t first = Count(note.start), count = Count(layer.length);
        const double volume = layer.volume * note.strength;
        const double left = volume * std::min(1.0, 1 - layer.pan), rightVolume = volume * std::min(1.0, 1 + layer.pan);
        auto sound = [&](auto&& sampleAt) {
            for (std::size_t i = 0; i < count; ++i) {
                std::size_t place = first + i;
                if (recipe.loop > 0) place %= samples.size();  // the end of a loop rings on at its beginning
                if (place >= samples.size()) return;
                const double sample =
                    sampleAt(double(i) / double(count), double(i) / rate) * Envelope(layer, double(i) / double(count), double(i) / rate);
                samples[place] += sample * left;
                right[place] += sample * rightVolume;
            }
        };
        if (layer.instrument == "noise")
            sound(Rush(layer, note, 1));
        else if (layer.instrument == "whistle")
            sound(Rush(layer, note, 0.05));
        else if (layer.instrument == "pluck")
            sound(String(note));
        else
            sound(Tone(layer, note));
    }

    void Reverberate(std::vector<double>& dry, int farther) const {
        Room room(farther);
        if (recipe.loop > 0)
            for (double sample : dry) room.Answer(sample);  // a loop's first round fills the room that its second one is heard in
        for (double& sample : dry) sample += room.Answer(sample) * recipe.room * 0.2;
    }

    static constexpr double semitonesApart[] = {0, -0.6, 0.5, -0.25};  // of the takes

    const Recipe& recipe;
    const double pitch;
    std::vector<double> samples, right;
    Noise noise, hand{1};
};

}  // namespace

Samples Render(const Recipe& recipe, int take) {
    Mixer mixer(recipe, take);
    for (const Layer& layer : recipe.layers) mixer.Play(layer);
    return mixer.Finish();
}
