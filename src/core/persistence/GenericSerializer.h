#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/data/Json.h"

/// Whole objects in files. A type takes part by naming its fields:
///
///     template <typename Visit>
///     void Fields(Visit visit) { visit("level", level), visit("items", items); }
///
/// Fields are numbers, switches, texts, other such types, and lists of all of these. Files name no types that could be made:
/// one that was written for another type is refused.
namespace GenericSerializer {

enum class SerializationType { Xml = 0, Bin = 1 };

namespace detail {

/// Whole files; reading throws "File doesn't exist" when there is none, and std::runtime_error for any other failure.
void WriteFile(const std::string& path, std::string_view content);
std::string ReadFile(const std::string& path);

std::string ToBinary(const Json& object, std::string_view type);
Json FromBinary(std::string_view bytes, std::string_view type);
std::string ToXml(const Json& object, std::string_view type);
/// Lists come back as objects.
Json FromXml(std::string_view xml, std::string_view type);

bool Read(const Json& json, bool& value);
bool Read(const Json& json, int64_t& value);
bool Read(const Json& json, double& value);
bool Read(const Json& json, std::string& value);

template <typename T>
Json Write(const T& value) {
    if constexpr (requires(T & object) { object.Fields([](const char*, auto&) {}); }) {
        Json object = Json::Object();
        const_cast<T&>(value).Fields([&](const char* name, auto& field) { object.Set(name, Write(field)); });
        return object;
    } else if constexpr (requires { typename T::value_type; } && !std::same_as<T, std::string>) {
        Json list = Json::List();
        for (const auto& item : value) list.Add(Write(item));
        return list;
    } else {
        return Json(value);
    }
}

/// What doesn't fit its field leaves the field as it is.
template <typename T>
void Assign(const Json& json, T& value) {
    if constexpr (requires { value.Fields([](const char*, auto&) {}); }) {
        value.Fields([&](const char* name, auto& field) { Assign(json[name], field); });
    } else if constexpr (requires { typename T::value_type; } && !std::same_as<T, std::string>) {
        value.clear();
        for (const Json& item : json.Items()) Assign(item, value.emplace_back());
        for (const Json::Member& item : json.Members()) Assign(item.value, value.emplace_back());
    } else {
        using Stored = std::conditional_t<std::same_as<T, bool> || std::same_as<T, std::string>, T,
                                          std::conditional_t<std::floating_point<T>, double, int64_t>>;
        Stored stored{};
        if (!Read(json, stored)) return;
        if constexpr (std::integral<T> && !std::same_as<T, bool>) {
            if (!std::in_range<T>(stored)) return;
        }
        value = static_cast<T>(stored);
    }
}

template <typename T>
std::optional<T> Make(const Json& json) {
    if (json.IsNull()) return std::nullopt;
    T object{};
    Assign(json, object);
    return object;
}

}  // namespace detail

template <typename T>
class BinarySerializer {
public:
    static std::string Serialize(const T& toSerialize) { return detail::ToBinary(detail::Write(toSerialize), typeid(T).name()); }
    static void Serialize(const std::string& path, const T& toSerialize) { detail::WriteFile(path, Serialize(toSerialize)); }
    static std::optional<T> DeserializeBuffer(std::string_view buffer) {
        return detail::Make<T>(detail::FromBinary(buffer, typeid(T).name()));
    }
    static std::optional<T> Deserialize(const std::string& path) { return DeserializeBuffer(detail::ReadFile(path)); }
};

template <typename T>
class XmlSerializer {
public:
    static void Serialize(const std::string& path, const T& toSerialize) {
        detail::WriteFile(path, detail::ToXml(detail::Write(toSerialize), typeid(T).name()));
    }
    static std::optional<T> Deserialize(const std::string& path) {
        return detail::Make<T>(detail::FromXml(detail::ReadFile(path), typeid(T).name()));
    }
};

template <typename T>
class GenericSerializer {
public:
    static void Serialize(const std::string& path, const T& toSerialize, SerializationType type) {
        if (type == SerializationType::Bin) BinarySerializer<T>::Serialize(path, toSerialize);
        if (type == SerializationType::Xml) XmlSerializer<T>::Serialize(path, toSerialize);
    }
    static std::optional<T> Deserialize(const std::string& path, SerializationType type) {
        if (type == SerializationType::Bin) return BinarySerializer<T>::Deserialize(path);
        if (type == SerializationType::Xml) return XmlSerializer<T>::Deserialize(path);
        return std::nullopt;
    }
};

}  // namespace GenericSerializer
