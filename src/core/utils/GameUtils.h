#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/utils/GaussianRandom.h"
#include "core/utils/ListExtensions.h"
#include "engine/data/Dates.h"
#include "engine/data/Enumeration.h"
#include "engine/objects/SceneObject.h"

class Animator;
class ClipPlayer;

namespace GameUtils {

// Time

/// Seconds since 1970 in UTC, with their fraction.
double GetCurrentUnixTimestamp();
/// A local date is converted first; an unspecified one is taken as it reads, with a warning.
double GetUnixTimestampFromDateTime(const DateTime& dt);
DateTime GetDateTimeFromUnixTimestamp(double unixTimestamp, bool toLocalTime);
/// "2024_3_7_9_5": without seconds.
std::string DateTimeToDateStr(const DateTime& date);
/// Nothing when the text has fewer than five whole numbers, or when they are no date.
std::optional<DateTime> DateStrToDateTime(std::string_view dateStr);

// Texts

/// Whether there are only digits and other numerals, of any script.
bool IsNumber(std::string_view str);
/// The whole name when the separator doesn't occur. "_#" is searched as "_".
std::string GetSubstringBeforeFirstOcurrenceOf(std::string_view name, std::string_view splitString);
std::string GetSubstringBeforeLastOcurrenceOf(std::string_view name, std::string_view splitString);

// Scene objects

/// "Root.Panel.Title"
std::string GetFullName(const SceneObject& object);
std::string GetTag(const SceneObject& object);
/// The last child first; at once or at the end of the frame.
void DestroyChildren(SceneObject& parent, bool immediate = false);
SceneObject* FindChildRecursive(const SceneObject& node, std::string_view childName);
void DeactivateChildren(SceneObject& parent);
/// Leaves only this child active; null when there is none of that name.
SceneObject* ActivateChild(SceneObject& parent, std::string_view childName);
SceneObject* ActivateRandomChild(SceneObject& parent);
SceneObject* RandomChild(const SceneObject& parent);

/// The first component of the type on each object of the tree, parents first, whether active or not.
template <typename T>
void GetAllComponentsRecursive(const SceneObject& node, std::vector<T*>& list) {
    if (T* component = node.Get<T>()) list.push_back(component);
    for (const SceneObject* child : node.Children()) GetAllComponentsRecursive(*child, list);
}
template <typename T>
std::vector<T*> GetAllComponents(const SceneObject& node) {
    std::vector<T*> all;
    GetAllComponentsRecursive(node, all);
    return all;
}

// Particles and clips

/// All particle systems of the object and what hangs below it, inactive ones included.
void ClearParticles(SceneObject& object, bool disableObject = false);
void StopParticles(SceneObject& object);
void PlayParticles(SceneObject& object, bool enableObject = false);

/// Back to the first picture of the default clip, so that it can be played anew.
void Reset(ClipPlayer& animation);
/// Whether the animator is in this state.
bool IsPlaying(const Animator& animator, std::string_view animName);

// Chance

template <typename T>
const T& Random(const std::vector<T>& list) {
    return list.at(::Random::Shared().Whole(0, static_cast<int>(list.size())));
}
/// Any value of the enumeration.
template <NamedEnumeration T>
T Random(T) {
    return Random(AllValues<T>());
}
/// Mostly from the middle of the list.
template <typename T>
const T& GaussRandom(const std::vector<T>& list) {
    int last = static_cast<int>(list.size()) - 1;
    return list.at(std::min(GaussianRandom::NextGaussianClamped(0, last + 1), last));
}
/// No item stays in its place.
template <typename T>
void Shuffle(std::vector<T>& list) {
    ListExtensions::Shuffle(list, ::Random::Shared());
}

template <typename T>
void AddMultiple(std::vector<T>& list, std::initializer_list<T> items) {
    list.insert(list.end(), items);
}

// Currency

inline constexpr int MostCurrency = 2'000'000'000;

/// What counters show: at most MostCurrency, also for a number that has become negative.
int CurrencyTrim(uint64_t value);
int CurrencyTrim(int value);

// Files

/// The text behind an address, from a local copy when that is of this version or a later one. Calls back while `caller` lives.
/// A failed request keeps the copy and its version, and calls back with an empty text.
void DownloadFile(Component& caller, const std::string& url, std::function<void(const std::string& text)> onComplete, int version);

}  // namespace GameUtils

namespace DataUtils {
bool IsCurrencyOver(uint64_t value);
/// A negative balance has run over, too.
bool IsCurrencyOver(int value);
}  // namespace DataUtils

namespace TransformExtension {
/// The children of every child go before it.
void DestroyChildrenRecursive(SceneObject& parent, bool immediate);
}  // namespace TransformExtension
