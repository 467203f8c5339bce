#pragma once

#include <algorithm>
#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Text.h"
#include "engine/math/Random.h"

namespace ListExtensions {

/// Shuffles so that no item stays in its place: two items always change places. One seed always gives one order.
template <typename T>
void Shuffle(std::vector<T>& list, Random& random) {
    for (int i = static_cast<int>(list.size()) - 1; i > 0; --i) std::swap(list[i], list[random.Whole(0, i)]);
}
template <typename T>
void Shuffle(std::vector<T>& list, int randomSeed) {
    Random random(static_cast<uint64_t>(randomSeed));
    Shuffle(list, random);
}

/// The default value for an empty list.
template <typename T>
T GetLastItem(const std::vector<T>& list) {
    return list.empty() ? T{} : list.back();
}

template <typename T>
void InsertIfNotPresent(std::vector<T>& list, T item) {
    if (std::find(list.begin(), list.end(), item) == list.end()) list.push_back(std::move(item));
}

/// Before the first greater item, after its equals. Gives the place.
template <typename T>
int InsertSort(std::vector<T>& list, T item) {
    auto greater = std::find_if(list.begin(), list.end(), [&](const T& other) { return item < other; });
    auto place = list.insert(greater, std::move(item));
    return static_cast<int>(place - list.begin());
}

/// At most so many items from a position on; a negative one counts from the start.
template <typename T>
std::vector<T> SubList(const std::vector<T>& list, int startIdx, int maxItems) {
    size_t start = std::min(list.size(), static_cast<size_t>(std::max(startIdx, 0)));
    size_t count = std::min(list.size() - start, static_cast<size_t>(std::max(maxItems, 0)));
    return {list.begin() + static_cast<std::ptrdiff_t>(start), list.begin() + static_cast<std::ptrdiff_t>(start + count)};
}
template <typename T>
std::vector<T> SubList(const std::vector<T>& list, int maxItems) {
    return SubList(list, 0, maxItems);
}

template <typename T>
int GetNumberOfNullValues(const std::vector<T>& list) {
    return static_cast<int>(std::count_if(list.begin(), list.end(), [](const T& item) { return !item; }));
}

/// "1, 2" with ", " between the items, "[1, 2]" with "[]" around them; "empty" for an empty list.
template <typename T>
std::string Log(const std::vector<T>& list, std::string_view separator, std::string_view delimiters = {}) {
    if (list.empty()) return "empty";
    std::string text;
    for (const T& item : list) {
        if (&item != &list.front()) text += separator;
        text += Format("{}", item);
    }
    return delimiters.size() < 2 ? text : delimiters[0] + text + delimiters[1];
}

/// The texts of the items with the separator between them, without quotes.
template <typename T>
std::string CreateCSV(const std::vector<T>& list, char separator) {
    return list.empty() ? "" : Log(list, std::string_view(&separator, 1));
}

}  // namespace ListExtensions
