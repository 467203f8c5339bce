#pragma once

#include <concepts>
#include <cstddef>
#include <functional>
#include <type_traits>

#include "engine/data/Expect.h"
#include "engine/objects/Tracked.h"

/// What all references share, whatever they point at.
class RefBase {
protected:
    RefBase() = default;
    RefBase(void* target, const Tracked* tracked);
    RefBase(const RefBase& other);
    RefBase(RefBase&& other) noexcept;
    RefBase& operator=(const RefBase& other);
    RefBase& operator=(RefBase&& other) noexcept;
    ~RefBase() { Release(); }

    void* Live() const { return mark && mark->object ? target : nullptr; }

    void* target = nullptr;
    LifeMark* mark = nullptr;

private:
    friend class CloneScope;
    void Release();
};

/// How anything holds an object that it doesn't own. Reads as empty once the object is destroyed; using an empty one is an error.
/// Inside a tree that is cloned, references into the tree point into the copy afterwards. T may be an interface.
template <typename T>
class Ref : public RefBase {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template <typename U>
    requires std::convertible_to<U*, T*> Ref(U* object)
        : RefBase(const_cast<std::remove_const_t<T>*>(static_cast<T*>(object)), AsTracked(object)) {}
    template <typename U>
    requires(std::convertible_to<U*, T*> && !std::same_as<U, T>) Ref(const Ref<U>& other) : Ref(other.Get()) {}

    T* Get() const { return static_cast<T*>(Live()); }
    explicit operator bool() const { return Live() != nullptr; }

    T* operator->() const {
        Expect(Live() != nullptr, "an empty reference was used");
        return static_cast<T*>(target);
    }
    T& operator*() const { return *operator->(); }

    /// The same object as another type, empty when it isn't one.
    template <typename U>
    Ref<U> As() const {
        return Ref<U>(dynamic_cast<U*>(Get()));
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.Live() == b.Live(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Live() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

private:
    template <typename U>
    static const Tracked* AsTracked(U* object) {
        if constexpr (std::derived_from<U, Tracked>)
            return object;
        else
            return dynamic_cast<const Tracked*>(object);
    }
};

template <typename T>
struct std::hash<Ref<T>> {
    size_t operator()(const Ref<T>& ref) const { return std::hash<void*>()(ref.Get()); }
};

/// A member that a clone doesn't take over: caches, owned resources, what only makes sense for one object.
template <typename T>
class NotCloned {
public:
    NotCloned() = default;
    NotCloned(const NotCloned&) {}
    NotCloned(NotCloned&&) = default;
    NotCloned& operator=(const NotCloned&) = delete;  // whoever means the value says so: a = *b
    NotCloned& operator=(NotCloned&&) = default;
    template <typename U>
    requires(!std::same_as<std::remove_cvref_t<U>, NotCloned>) NotCloned& operator=(U&& other) {
        value = std::forward<U>(other);
        return *this;
    }

    T& operator*() { return value; }
    const T& operator*() const { return value; }
    T* operator->() { return &value; }
    const T* operator->() const { return &value; }

private:
    T value{};
};
