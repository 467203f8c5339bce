#include "engine/animation/Clip.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/math/Color.h"
#include "engine/math/Easing.h"
#include "engine/objects/TypeInfo.h"

REGISTER(ClipTrack) {
    FIELDS(path, what);
    Field("keys", &ClipTrack::SetKeys);
}
REGISTER(ClipEvent) {
    FIELDS(time, call);
}
REGISTER(AnimationClip) {
    FIELDS(length, end, tracks, events);
}

namespace {

struct NamedEase {
    std::string_view name;
    Easing::EaseFunction function;
};
constexpr NamedEase eases[] = {
    {"InQuad", Easing::EaseInQuad},       {"OutQuad", Easing::EaseOutQuad},   {"InOutQuad", Easing::EaseInOutQuad},
    {"InCubic", Easing::EaseInCubic},     {"OutCubic", Easing::EaseOutCubic}, {"InOutCubic", Easing::EaseInOutCubic},
    {"InQuart", Easing::EaseInQuart},     {"InQuint", Easing::EaseInQuint},   {"OutQuint", Easing::EaseOutQuint},
    {"InOutSine", Easing::EaseInOutSine}, {"InExpo", Easing::EaseInExpo},     {"InOutCirc", Easing::EaseInOutCirc},
    {"OutBack", Easing::EaseOutBack},     {"InBounce", Easing::EaseInBounce}, {"OutBounce", Easing::EaseOutBounce},
};

float& PartOf(Vector4& value, int part) {
    return (&value.x)[part];
}
float PartOf(const Vector4& value, int part) {
    return (&value.x)[part];
}

/// Takes the word that says how the movement arrives; false when it is something else.
bool ReadArrival(std::string_view word, ClipKey& key) {
    if (word == "Smooth") return key.arrival = ClipKey::Smooth, true;
    if (word == "Linear") return key.arrival = ClipKey::Linear, true;
    if (word == "Hold") return key.arrival = ClipKey::Hold, true;
    auto ease = std::ranges::find(eases, word, &NamedEase::name);
    if (ease == std::end(eases)) return false;
    key.arrival = ClipKey::Eased;
    key.ease = ease->function;
    return true;
}

/// "0.3 1 0 0 OutBack"; tells what kind of value it was and of how many parts.
bool ReadKey(std::string_view text, ClipKey& key, ClipTrack::Kind& kind, int& parts) {
    std::istringstream words{std::string(text)};
    std::vector<std::string> values;
    for (std::string word; words >> word;) values.push_back(word);
    if (values.size() < 2) return false;
    std::optional<float> time = Numbers::ParseSingle(values[0]);
    if (!time || *time < 0) return false;
    key.time = *time;
    if (values.size() > 2 && ReadArrival(values.back(), key)) values.pop_back();

    parts = static_cast<int>(values.size()) - 1;
    kind = ClipTrack::Numbers;
    for (int i = 0; i < parts && kind == ClipTrack::Numbers; i++) {
        std::optional<float> number = i < 4 ? Numbers::ParseSingle(values[static_cast<size_t>(i) + 1]) : std::nullopt;
        if (number)
            PartOf(key.value, i) = *number;
        else
            kind = ClipTrack::Text;
    }
    if (kind == ClipTrack::Numbers) return true;
    if (parts != 1) return false;
    key.text = values[1];
    if (key.text[0] != '#') return true;
    std::optional<Color> colour = Color::Parse(key.text);
    if (!colour) return false;
    key.value = {colour->r, colour->g, colour->b, colour->a};
    kind = ClipTrack::Colour;
    parts = 4;
    return true;
}

/// Slopes that never overshoot a key: flat where the direction changes.
void FindSlopes(std::vector<ClipKey>& keys) {
    for (size_t i = 1; i + 1 < keys.size(); i++)
        for (int part = 0; part < 4; part++) {
            float before =
                (PartOf(keys[i].value, part) - PartOf(keys[i - 1].value, part)) / std::max(keys[i].time - keys[i - 1].time, 1e-6f);
            float after =
                (PartOf(keys[i + 1].value, part) - PartOf(keys[i].value, part)) / std::max(keys[i + 1].time - keys[i].time, 1e-6f);
            PartOf(keys[i].slope, part) = before * after > 0 ? 2 * before * after / (before + after) : 0;
        }
}

}  // namespace

void ClipTrack::SetKeys(const std::string& text) {
    keys.clear();
    for (std::string_view item : detail::SplitList(text)) {
        ClipKey key;
        Kind keyKind = Numbers;
        int keyParts = 1;
        if (!ReadKey(item, key, keyKind, keyParts) || (!keys.empty() && (keyKind != kind || keyParts != parts))) {
            Log::Warning("The key \"{}\" of {}/{} was left out: it wants a time and a value like those before it", item, path, what);
            continue;
        }
        kind = keyKind;
        parts = keyParts;
        keys.push_back(std::move(key));
    }
    std::ranges::stable_sort(keys, {}, &ClipKey::time);
    FindSlopes(keys);
}

Vector4 ClipTrack::At(float time) const {
    if (keys.empty()) return {};
    auto next = std::ranges::upper_bound(keys, time, {}, &ClipKey::time);
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;
    const ClipKey& from = *(next - 1);
    const ClipKey& to = *next;
    if (to.arrival == ClipKey::Hold) return from.value;

    float length = to.time - from.time, t = (time - from.time) / length;
    Vector4 value;
    for (int part = 0; part < parts; part++) {
        float a = PartOf(from.value, part), b = PartOf(to.value, part), result;
        if (to.arrival == ClipKey::Linear) {
            result = a + (b - a) * t;
        } else if (to.arrival == ClipKey::Eased) {
            result = to.ease(time - from.time, a, b - a, length);
        } else {
            float t2 = t * t, t3 = t2 * t;
            result = (2 * t3 - 3 * t2 + 1) * a + (t3 - 2 * t2 + t) * length * PartOf(from.slope, part) + (3 * t2 - 2 * t3) * b +
                     (t3 - t2) * length * PartOf(to.slope, part);
        }
        PartOf(value, part) = result;
    }
    return value;
}

const std::string& ClipTrack::TextAt(float time) const {
    static const std::string none;
    if (keys.empty()) return none;
    auto next = std::ranges::upper_bound(keys, time, {}, &ClipKey::time);
    return next == keys.begin() ? keys.front().text : (next - 1)->text;
}

void AnimationClip::OnLoaded() {
    std::ranges::stable_sort(events, {}, &ClipEvent::time);
    if (length > 0) return;
    for (const ClipTrack& track : tracks)
        if (!track.keys.empty()) length = std::max(length, track.keys.back().time);
    if (!events.empty()) length = std::max(length, events.back().time);
}

void AnimationClip::AddEvent(float time, std::string method, CallArgument argument) {
    ClipEvent event;
    event.time = std::clamp(time, 0.0f, length);
    event.call.method = std::move(method);
    event.call.argument = std::move(argument);
    events.insert(std::ranges::upper_bound(events, event.time, {}, &ClipEvent::time), std::move(event));
}

float AnimationClip::PlaceAt(float played) const {
    if (length <= 0) return 0;
    switch (end) {
        case ClipEnd::Loop: return Scalar::Repeat(played, length);
        case ClipEnd::PingPong: return Scalar::PingPong(played, length);
        case ClipEnd::Hold: break;
    }
    return std::clamp(played, 0.0f, length);
}

std::vector<ClipEvent> AnimationClip::EventsBetween(float from, float to, bool withStart) const {
    std::vector<ClipEvent> due;
    if (events.empty()) return due;
    bool backwards = to < from;
    float low = std::min(from, to), high = std::max(from, to);
    std::vector<std::pair<float, const ClipEvent*>> found;
    auto look = [&](float at, const ClipEvent& event) {
        bool inside = at >= low && at <= high && (at != from || withStart);
        if (inside) found.emplace_back(at, &event);
    };
    float round = end == ClipEnd::Hold || length <= 0 ? 0 : end == ClipEnd::Loop ? length : 2 * length;
    float first = round > 0 ? std::floor(low / round) : 0, last = round > 0 ? std::floor(high / round) : 0;
    for (float turn = first; turn <= last; turn++)
        for (const ClipEvent& event : events) {
            look(turn * round + event.time, event);
            if (end == ClipEnd::PingPong && event.time > 0 && event.time < length) look((turn + 1) * round - event.time, event);
        }
    std::ranges::stable_sort(found, [&](const auto& a, const auto& b) { return backwards ? a.first > b.first : a.first < b.first; });
    for (const auto& [at, event] : found) due.push_back(*event);
    return due;
}
