#pragma once

#include <functional>
#include <iterator>

#include "engine/objects/Component.h"

namespace KDT::Core {
template <typename T>
class IntrusiveList;
}

/// A component that carries the links of a list itself: `class TimeSource : public IntrusiveListNode<TimeSource>`.
/// It stands in at most one list at a time.
template <typename T>
class IntrusiveListNode : public Component {
public:
    T* Previous() const { return previous->Get(); }
    T* Next() const { return next->Get(); }

private:
    friend class KDT::Core::IntrusiveList<T>;
    NotCloned<Ref<T>> previous, next;
};

namespace KDT::Core {

/// A list of components without storage of its own. A destroyed component ends every walk:
/// components leave the list before they are destroyed.
template <typename T>
class IntrusiveList {
    using Node = IntrusiveListNode<T>;

public:
    int Count() const { return size; }
    T* Head() const { return head.Get(); }
    T* Tail() const { return tail.Get(); }

    /// At the end. The item must not stand in any list.
    void Add(T& item) {
        Node& node = item;
        node.previous = tail;
        node.next = Ref<T>();
        if (tail) {
            Links(*tail).next = Ref<T>(&item);
        } else {
            head = Ref<T>(&item);
        }
        tail = Ref<T>(&item);
        ++size;
    }

    /// False when the item is in no list.
    bool Remove(T& item) {
        Node& node = item;
        bool isHead = head == &item, isTail = tail == &item;
        if (!isHead && !isTail && !node.Previous() && !node.Next()) return false;
        if (node.Previous()) Links(*node.Previous()).next = *node.next;
        if (node.Next()) Links(*node.Next()).previous = *node.previous;
        if (isHead) head = *node.next;
        if (isTail) tail = *node.previous;
        node.previous = Ref<T>();
        node.next = Ref<T>();
        --size;
        return true;
    }

    void Clear() {
        while (T* item = head.Get()) Remove(*item);
        head = tail = nullptr;
        size = 0;
    }

    bool Contains(const T& item) const {
        for (const T& other : *this)
            if (&other == &item) return true;
        return false;
    }

    void ForEach(const std::function<void(T&)>& action) const {
        for (T& item : *this) action(item);
    }

    class Iterator {
    public:
        explicit Iterator(T* node) : node(node) {}
        T& operator*() const { return *node; }
        Iterator& operator++() {
            node = node ? node->Next() : nullptr;
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return !node; }

    private:
        Ref<T> node;
    };
    Iterator begin() const { return Iterator(head.Get()); }
    std::default_sentinel_t end() const { return {}; }

private:
    static Node& Links(T& item) { return item; }

    Ref<T> head, tail;
    int size = 0;
};

}  // namespace KDT::Core
