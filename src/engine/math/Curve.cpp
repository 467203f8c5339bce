#include "engine/math/Curve.h"

#include <algorithm>
#include <charconv>
#include <cmath>

Curve::Curve(std::vector<Key> keys) : keys(std::move(keys)) {
    std::stable_sort(this->keys.begin(), this->keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
}

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
    float slope = startTime == endTime ? 0 : (endValue - startValue) / (endTime - startTime);
    return Curve({{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}});
}

Curve Curve::Constant(float value) {
    return Curve({{0, value}});
}

Curve Curve::EaseInOut(float startTime, float startValue, float endTime, float endValue) {
    return Curve({{startTime, startValue}, {endTime, endValue}});
}

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    if (!(time > keys.front().time)) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;

    auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
    const Key &a = next[-1], &b = *next;
    if (std::isinf(a.outSlope) || std::isinf(b.inSlope)) return a.value;

    float length = b.time - a.time;
    float t = (time - a.time) / length, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.outSlope + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * length * b.inSlope;
}

namespace {

struct Point {
    float numbers[4];
    int count = 0;
};

std::optional<Point> ParsePoint(std::string_view text) {
    Point point;
    const char *at = text.data(), *end = at + text.size();
    while (true) {
        if (point.count == 4) return std::nullopt;
        float& number = point.numbers[point.count++];
        auto [after, fault] = std::from_chars(at, end, number);
        bool isSlope = point.count > 2;
        if (fault != std::errc() || std::isnan(number) || (std::isinf(number) && !isSlope)) return std::nullopt;
        if (after == end) break;
        if (*after != ',') return std::nullopt;
        at = after + 1;
    }
    return point.count >= 2 ? std::optional(point) : std::nullopt;
}

}  // namespace

std::optional<Curve> Curve::Parse(std::string_view text) {
    std::vector<Point> points;
    while (true) {
        text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n"), text.size()));
        if (text.empty()) break;
        std::string_view word = text.substr(0, text.find_first_of(" \t\r\n"));
        std::optional<Point> point = ParsePoint(word);
        if (!point) return std::nullopt;
        if (!points.empty() && point->numbers[0] <= points.back().numbers[0]) return std::nullopt;
        points.push_back(*point);
        text.remove_prefix(word.size());
    }
    if (points.empty()) return std::nullopt;

    auto slope = [&](size_t from) {
        if (from + 1 >= points.size()) return 0.0f;
        const float *a = points[from].numbers, *b = points[from + 1].numbers;
        return (b[1] - a[1]) / (b[0] - a[0]);
    };
    std::vector<Key> keys;
    for (size_t i = 0; i < points.size(); i++) {
        const auto& [numbers, count] = points[i];
        float in = count > 2 ? numbers[2] : i == 0 ? 0 : slope(i - 1);
        float out = count == 4 ? numbers[3] : count == 3 ? numbers[2] : slope(i);
        keys.push_back({numbers[0], numbers[1], in, out});
    }
    return Curve(std::move(keys));
}
