#pragma once

#include <optional>
#include <string_view>
#include <vector>

/// A line through keys that designers set, with a slope on each side of every key. Flat before the first key and after the last.
class Curve {
public:
    struct Key {
        float time = 0, value = 0;
        float inSlope = 0, outSlope = 0;  // an infinite slope holds the earlier value up to the next key
        bool operator==(const Key&) const = default;
    };

    /// Straight from (0, 0) to (1, 1).
    Curve() : Curve(Linear(0, 0, 1, 1)) {}
    /// Keys may come in any order.
    explicit Curve(std::vector<Key> keys);

    static Curve Linear(float startTime, float startValue, float endTime, float endValue);
    static Curve Constant(float value);
    /// Leaves and arrives with slope 0.
    static Curve EaseInOut(float startTime, float startValue, float endTime, float endValue);

    /// Reads "0,0 0.5,1.2 1,1": points joined by straight lines. A third number is the slope through the point,
    /// a third and a fourth are the slopes before and after it: "0,0,2 1,1,0".
    static std::optional<Curve> Parse(std::string_view text);

    float At(float time) const;
    const std::vector<Key>& Keys() const { return keys; }
    float StartTime() const { return keys.empty() ? 0 : keys.front().time; }

    bool operator==(const Curve&) const = default;

private:
    std::vector<Key> keys;
};
