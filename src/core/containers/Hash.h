#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

namespace KDT::Core {

/// A hash multimap that keeps its entries in the order of insertion and never removes one.
/// Different keys may share a bucket, and GetNext follows the bucket: callers compare what they find with what they look for.
template <typename T>
class Hash {
    static constexpr int kNullIndex = -1;
    static constexpr float kMaxLoadFactor = 0.7f;

public:
    struct Iterator {
        uint64_t key = 0;
        int index = kNullIndex;
        std::vector<T>* values = nullptr;

        const T& GetValue() const { return values->at(index); }
        void SetValue(T value) { values->at(index) = std::move(value); }
    };

    int Count() const { return static_cast<int>(values.size()); }
    int BucketCount() const { return static_cast<int>(buckets.size()); }

    const T& operator[](int position) const { return values.at(Checked(position)); }
    T& operator[](int position) { return values.at(Checked(position)); }

    void Add(uint64_t key, T value) {
        if (IsFull()) Rehash(8 + 2 * buckets.size());
        elements.push_back({key, kNullIndex});
        values.push_back(std::move(value));
        Link(Count() - 1);
    }

    /// Finds the newest entry of the key.
    bool GetFirst(uint64_t key, Iterator& it) {
        it = {key, buckets[key % buckets.size()], &values};
        while (it.index != kNullIndex && elements[it.index].key != key) it.index = elements[it.index].next;
        if (it.index == kNullIndex) it.values = nullptr;
        return it.index != kNullIndex;
    }

    /// Goes on to the next older entry of the same bucket; false leaves the iterator where it was.
    bool GetNext(Iterator& it) {
        if (it.index == kNullIndex || elements[it.index].next == kNullIndex) return false;
        it.index = elements[it.index].next;
        it.values = &values;
        return true;
    }

private:
    struct Element {
        uint64_t key;
        int next;
    };

    int Checked(int position) const {
        if (position < 0 || position >= Count()) throw std::out_of_range("Hash position " + std::to_string(position));
        return position;
    }
    bool IsFull() const { return static_cast<float>(Count() + 1) >= static_cast<float>(buckets.size()) * kMaxLoadFactor; }

    void Link(int index) {
        int& head = buckets[elements[index].key % buckets.size()];
        elements[index].next = head;
        head = index;
    }
    void Rehash(size_t newSize) {
        buckets.assign(newSize, kNullIndex);
        for (int i = 0; i < static_cast<int>(elements.size()); ++i) Link(i);
    }

    std::vector<int> buckets{kNullIndex};
    std::vector<Element> elements;
    std::vector<T> values;
};

}  // namespace KDT::Core
