#pragma once

#include <algorithm>
#include <deque>
#include <mutex>

/// A first-in first-out queue for several threads that holds no item twice.
template <typename T>
class ConcurrentQueue {
public:
    int Count() const {
        std::scoped_lock lock(guard);
        return static_cast<int>(items.size());
    }

    void Enqueue(T data) {
        std::scoped_lock lock(guard);
        if (std::find(items.begin(), items.end(), data) == items.end()) items.push_back(std::move(data));
    }

    /// Takes the oldest item; when there is none, `data` becomes the default value and the answer is false.
    bool TryDequeue(T& data) {
        std::scoped_lock lock(guard);
        if (items.empty()) {
            data = T{};
            return false;
        }
        data = std::move(items.front());
        items.pop_front();
        return true;
    }

    void Clear() {
        std::scoped_lock lock(guard);
        items.clear();
    }

private:
    mutable std::mutex guard;
    std::deque<T> items;
};
