#include "engine/math/Gradient.h"

#include <algorithm>
#include <charconv>
#include <cmath>

Gradient::Gradient(std::vector<Key> keys) : keys(std::move(keys)) {
    std::stable_sort(this->keys.begin(), this->keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
}

Color Gradient::At(float time) const {
    if (keys.empty()) return Color::white;
    if (!(time > keys.front().time)) return keys.front().color;
    if (time >= keys.back().time) return keys.back().color;
    auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
    return Color::Lerp(next[-1].color, next->color, Scalar::InverseLerp(next[-1].time, next->time, time));
}

std::optional<Gradient> Gradient::Parse(std::string_view text) {
    std::vector<Key> keys;
    bool placed = false;
    while (true) {
        text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n"), text.size()));
        if (text.empty()) break;
        std::string_view word = text.substr(0, text.find_first_of(" \t\r\n"));
        text.remove_prefix(word.size());

        size_t at = word.find('@');
        std::optional<Color> color = Color::Parse(word.substr(0, at));
        if (!color) return std::nullopt;
        Key key{0, *color};
        if (at != std::string_view::npos) {
            const char* end = word.data() + word.size();
            auto [after, fault] = std::from_chars(word.data() + at + 1, end, key.time);
            if (fault != std::errc() || after != end || !std::isfinite(key.time)) return std::nullopt;
            placed = true;
        }
        keys.push_back(key);
    }
    if (keys.empty()) return std::nullopt;
    if (!placed && keys.size() > 1)
        for (size_t i = 0; i < keys.size(); i++) keys[i].time = static_cast<float>(i) / static_cast<float>(keys.size() - 1);
    return Gradient(std::move(keys));
}
