#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/objects/CallByName.h"
#include "engine/objects/Component.h"
#include "engine/objects/FieldValue.h"

/// What the engine knows of a type: how to make and copy it, which calls it wants, and which fields and methods data may name.
struct TypeInfo {
    struct Field {
        std::string name;
        /// Reads the value into the object; false when the text doesn't fit.
        std::function<bool(void* object, const FieldSource& source)> read;
        /// For a reference that is still empty: tries to fill it from the object tree of this name.
        std::function<bool(void* object, SceneObject& found)> bind;
        std::string expected;  // "a number", for messages
    };
    struct Method {
        std::string name;
        std::function<bool(void* object, const CallArgument&)> call;
    };

    std::string name;
    const std::type_info* type = nullptr;
    const TypeInfo* base = nullptr;

    Component* (*makeComponent)() = nullptr;  // null for abstract types, as the next ones
    Component* (*copyComponent)(const Component&) = nullptr;
    Asset* (*makeAsset)() = nullptr;
    std::shared_ptr<Part> (*makePart)() = nullptr;

    /// The address that fields and methods of this type work on.
    void* (*ofComponent)(Component&) = nullptr;
    void* (*ofAsset)(Asset&) = nullptr;
    void* (*ofPart)(Part&) = nullptr;

    bool wantsFrames = false, wantsLateFrames = false, wantsFixedSteps = false;

    std::vector<Field> fields;
    std::vector<Method> methods;

    bool IsA(const TypeInfo& other) const;
};

/// All registered types.
class Types {
public:
    /// Null when no type of that name is registered.
    static const TypeInfo* Find(std::string_view name);
    /// In alphabetical order, all that are of this base type or derive from it.
    static std::vector<const TypeInfo*> DerivedFrom(const TypeInfo& base);

    /// Sets a field of this type or one of its bases; a mistake is logged with file and line. False only when there is no such field.
    static bool SetField(Component& component, std::string_view field, const FieldSource& source);
    static bool SetField(Asset& asset, std::string_view field, const FieldSource& source);
    /// Calls a method of this type or one of its bases; false when there is none of that name or the argument doesn't fit.
    static bool Call(Component& component, std::string_view method, const CallArgument& argument);
    static bool HasMethod(const TypeInfo& type, std::string_view method);
    /// Logs an error for each type that is registered without its base: it would lack the fields and methods of that one. False if any is.
    static bool CheckBases();

private:
    template <typename T>
    friend class Registration;
    static void Add(TypeInfo& type);
};

namespace detail {

/// Without namespaces and outer classes.
std::string SimpleName(const std::type_info& type);

template <typename T>
TypeInfo DescribeType();

template <typename T>
TypeInfo& MutableTypeOf() {
    static TypeInfo info = DescribeType<T>();
    return info;
}

// A hook that T doesn't override has the type of the base class's hook. One that is overridden privately can't be named here at all.
#define ENGINE_OVERRIDES(T, Hook) (!requires { requires std::same_as<decltype(&T::Hook), void (Component::*)()>; })

template <typename T>
TypeInfo DescribeType() {
    TypeInfo info;
    info.type = &typeid(T);
    info.name = SimpleName(typeid(T));
    if constexpr (std::derived_from<T, Component>) {
        if constexpr (!std::is_abstract_v<T>) {
            info.makeComponent = [] { return static_cast<Component*>(new T()); };
            if constexpr (std::is_copy_constructible_v<T>)
                info.copyComponent = [](const Component& source) { return static_cast<Component*>(new T(static_cast<const T&>(source))); };
        }
        info.ofComponent = [](Component& component) { return static_cast<void*>(static_cast<T*>(&component)); };
        info.wantsFrames = ENGINE_OVERRIDES(T, OnFrame);
        info.wantsLateFrames = ENGINE_OVERRIDES(T, OnLateFrame);
        info.wantsFixedSteps = ENGINE_OVERRIDES(T, OnFixedStep);
    } else if constexpr (std::derived_from<T, Asset>) {
        if constexpr (!std::is_abstract_v<T>) info.makeAsset = [] { return static_cast<Asset*>(new T()); };
        info.ofAsset = [](Asset& asset) { return static_cast<void*>(static_cast<T*>(&asset)); };
    } else if constexpr (std::derived_from<T, Part>) {
        if constexpr (!std::is_abstract_v<T>) info.makePart = [] { return std::shared_ptr<Part>(std::make_shared<T>()); };
        info.ofPart = [](Part& part) { return static_cast<void*>(static_cast<T*>(&part)); };
    }
    return info;
}

}  // namespace detail

template <typename T>
const TypeInfo& TypeOf() {
    return detail::MutableTypeOf<T>();
}

/// Names the fields and methods of one type; written through REGISTER.
template <typename T>
class Registration {
public:
    explicit Registration(const TypeInfo* base) : info(detail::MutableTypeOf<T>()) {
        info.base = base;
        Types::Add(info);
        Describe();
    }

private:
    using Self = T;
    void Describe();

    /// A member that layouts and designer assets can set. Its type decides what its text looks like (see FieldValue.h).
    template <typename U, typename M>
    void Field(const char* name, M U::*member) {
        TypeInfo::Field field;
        field.name = name;
        field.expected = FieldValue<M>::expected;
        field.read = [member](void* object, const FieldSource& source) {
            return FieldValue<M>::Read(source, static_cast<T*>(object)->*member);
        };
        if constexpr (requires(M & value, SceneObject & found) { FieldValue<M>::Bind(found, value); })
            field.bind = [member](void* object, SceneObject& found) {
                M& value = static_cast<T*>(object)->*member;
                return value || FieldValue<M>::Bind(found, value);
            };
        info.fields.push_back(std::move(field));
    }

    /// A value with a function behind it: `Field("text", &UIText::SetText)`.
    template <typename U, typename R, typename V>
    void Field(const char* name, R (U::*set)(V)) {
        using Value = std::remove_cvref_t<V>;
        TypeInfo::Field field;
        field.name = name;
        field.expected = FieldValue<Value>::expected;
        field.read = [set](void* object, const FieldSource& source) {
            Value value{};
            if (!FieldValue<Value>::Read(source, value)) return false;
            (static_cast<T*>(object)->*set)(value);
            return true;
        };
        info.fields.push_back(std::move(field));
    }

    /// A method that layouts, signals and messages can call, with one argument or none.
    template <typename U, typename R>
    void Method(const char* name, R (U::*method)()) {
        info.methods.push_back({name, [method](void* object, const CallArgument&) {
                                    (static_cast<T*>(object)->*method)();
                                    return true;
                                }});
    }
    template <typename U, typename R, typename A>
    void Method(const char* name, R (U::*method)(A)) {
        info.methods.push_back({name, [method](void* object, const CallArgument& argument) {
                                    std::remove_cvref_t<A> value{};
                                    if (!TakeArgument(argument, value)) return false;
                                    (static_cast<T*>(object)->*method)(value);
                                    return true;
                                }});
    }

    TypeInfo& info;
};

/// Stands once beside a class, in its .cpp file:
///
///     REGISTER(BallRespawn) {                       // or REGISTER(UIQuitPopup, UIPopup): also has the fields and methods of UIPopup
///         FIELDS(delay, flash);                     // data name them as the code does ...
///         Method("Signal_OnRespawn", &BallRespawn::Respawn);  // ... or otherwise
///     }
#define REGISTER(Type, ...)                                                                             \
    template <>                                                                                         \
    void Registration<Type>::Describe();                                                                \
    static const Registration<Type> ENGINE_JOIN(registration, __LINE__)(detail::BaseOf<__VA_ARGS__>()); \
    template <>                                                                                         \
    void Registration<Type>::Describe()

#define FIELDS(...) ENGINE_FOR_EACH(ENGINE_FIELD, __VA_ARGS__)
#define METHODS(...) ENGINE_FOR_EACH(ENGINE_METHOD, __VA_ARGS__)
#define ENGINE_FIELD(name) Field(#name, &Self::name);
#define ENGINE_METHOD(name) Method(#name, &Self::name);

// The preprocessor expands a name once in each pass: these are passes enough for eighty names.
#define ENGINE_FOR_EACH(use, ...) __VA_OPT__(ENGINE_PASS(ENGINE_NEXT(use, __VA_ARGS__)))
#define ENGINE_NEXT(use, name, ...) use(name) __VA_OPT__(ENGINE_NEXT_AGAIN ENGINE_PARENS(use, __VA_ARGS__))
#define ENGINE_NEXT_AGAIN() ENGINE_NEXT
#define ENGINE_PARENS ()
#define ENGINE_PASS(...) ENGINE_PASS_3(ENGINE_PASS_3(ENGINE_PASS_3(ENGINE_PASS_3(__VA_ARGS__))))
#define ENGINE_PASS_3(...) ENGINE_PASS_2(ENGINE_PASS_2(ENGINE_PASS_2(ENGINE_PASS_2(__VA_ARGS__))))
#define ENGINE_PASS_2(...) ENGINE_PASS_1(ENGINE_PASS_1(ENGINE_PASS_1(ENGINE_PASS_1(__VA_ARGS__))))
#define ENGINE_PASS_1(...) __VA_ARGS__

#define ENGINE_JOIN_(a, b) a##b
#define ENGINE_JOIN(a, b) ENGINE_JOIN_(a, b)

namespace detail {
template <typename Base = void>
const TypeInfo* BaseOf() {
    if constexpr (std::is_void_v<Base>)
        return nullptr;
    else
        return &TypeOf<Base>();
}
}  // namespace detail
