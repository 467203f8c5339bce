#pragma once

#include <algorithm>
#include <iterator>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

/// A list that can be read by position.
template <typename T>
class IReadOnlyList {
public:
    virtual ~IReadOnlyList() = default;
    virtual int Count() const = 0;
    virtual const T& operator[](int index) const = 0;
};

/// A ring of fixed capacity that grows and shrinks at both ends. A push into a full ring drops the item at the other end.
/// Position 0 is the front. After construction nothing allocates but ToArray.
template <typename T>
class CircularBuffer final : public IReadOnlyList<T> {
public:
    explicit CircularBuffer(int capacity, std::span<const T> items = {}) {
        if (capacity < 1) throw std::invalid_argument("Circular buffer cannot have negative or zero capacity.");
        if (items.size() > static_cast<size_t>(capacity)) throw std::invalid_argument("Too many items to fit circular buffer");
        slots.resize(capacity);
        std::copy(items.begin(), items.end(), slots.begin());
        count = static_cast<int>(items.size());
    }

    int Capacity() const { return static_cast<int>(slots.size()); }
    int Count() const override { return count; }
    bool IsFull() const { return count == Capacity(); }
    bool IsEmpty() const { return count == 0; }
    void Clear() { start = count = 0; }

    const T& operator[](int index) const override { return slots[Checked(index)]; }
    T& operator[](int index) { return slots[Checked(index)]; }

    const T& Front() const {
        ThrowIfEmpty("Cannot access an empty buffer.");
        return slots[start];
    }
    const T& Back() const {
        ThrowIfEmpty("Cannot access an empty buffer.");
        return slots[Slot(count - 1)];
    }

    void PushBack(T item) {
        slots[Slot(count)] = std::move(item);
        if (IsFull()) {
            start = Slot(1);
        } else {
            ++count;
        }
    }
    void PushFront(T item) {
        start = Slot(Capacity() - 1);
        slots[start] = std::move(item);
        if (!IsFull()) ++count;
    }
    void PopBack() {
        ThrowIfEmpty("Cannot take elements from an empty buffer.");
        slots[Slot(--count)] = T{};
    }
    void PopFront() {
        ThrowIfEmpty("Cannot take elements from an empty buffer.");
        slots[start] = T{};
        start = Slot(1);
        --count;
    }

    std::vector<T> ToArray() const {
        std::vector<T> items;
        items.reserve(count);
        for (const T& item : *this) items.push_back(item);
        return items;
    }

    /// Walks the slots that were filled when the walk began; pushing or popping meanwhile does not disturb it.
    class Iterator {
    public:
        Iterator(const CircularBuffer& ring) : ring(&ring), slot(ring.start), left(ring.count) {}
        const T& operator*() const { return ring->slots[slot]; }
        Iterator& operator++() {
            slot = slot + 1 == ring->Capacity() ? 0 : slot + 1;
            --left;
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return left == 0; }

    private:
        const CircularBuffer* ring;
        int slot;
        int left;
    };
    Iterator begin() const { return Iterator(*this); }
    std::default_sentinel_t end() const { return {}; }

private:
    /// The slot of a position between 0 and the capacity, counted from the front.
    int Slot(int index) const { return index < Capacity() - start ? start + index : start + index - Capacity(); }

    int Checked(int index) const {
        if (IsEmpty()) throw std::out_of_range("Cannot access index " + std::to_string(index) + ". Buffer is empty");
        if (index < 0 || index >= count)
            throw std::out_of_range("Cannot access index " + std::to_string(index) + ". Buffer size is " + std::to_string(count));
        return Slot(index);
    }
    void ThrowIfEmpty(const char* message) const {
        if (IsEmpty()) throw std::logic_error(message);
    }

    std::vector<T> slots;
    int start = 0;
    int count = 0;
};
