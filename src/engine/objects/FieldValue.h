#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/data/DataNode.h"
#include "engine/data/Enumeration.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/objects/Asset.h"
#include "engine/objects/CallByName.h"

class Component;
class Curve;
class Gradient;
struct TypeInfo;

/// Fills references once everything that was read together stands.
class LateBinding {
public:
    virtual ~LateBinding() = default;
    /// Hands over the object of that name or path in the same file.
    virtual void BindObject(std::string path, int line, std::function<bool(SceneObject&)> use) = 0;
    /// Hands over the designer asset of that name.
    virtual void BindAsset(std::string name, int line, std::function<bool(Asset&)> use) = 0;
    /// The object that is being read now; null in designer assets.
    virtual SceneObject* Here() = 0;
    /// Something in it is no field, or doesn't fit its field. It was told, and is left out.
    virtual void OnMistake() {}
};

/// What a field is read from: the text of an attribute, or a whole element for lists and nested parts.
struct FieldSource {
    std::string_view text;
    const DataNode* node = nullptr;  // null for an attribute
    int line = 0;
    std::string_view file;
    LateBinding* late = nullptr;

    FieldSource Of(const DataNode& child) const { return {child.text, &child, child.line, file, late}; }
    FieldSource Of(std::string_view item) const { return {item, nullptr, line, file, late}; }
    /// One line in the log, with file and line.
    void TellMistake(std::string_view mistake) const;
};

namespace detail {

bool ReadWhole(std::string_view text, int64_t& value);
bool ReadFraction(std::string_view text, double& value);
bool ReadSwitch(std::string_view text, bool& value);
std::vector<std::string_view> SplitList(std::string_view text);
/// Reads the element's attributes and children into the fields of a record.
bool ReadRecord(const FieldSource& source, const TypeInfo& type, void* record);
/// Makes the part that the element's `type` names, if it is of the wanted type.
std::shared_ptr<Part> ReadPart(const FieldSource& source, const TypeInfo& wanted);
std::vector<Component*> ComponentsOf(SceneObject& object);

}  // namespace detail

template <typename T>
const TypeInfo& TypeOf();

/// How a value of type T is written in a layout or designer asset:
///
///   numbers, switches, texts      speed="0.6" loud="true" key="menu_yes"
///   enumerations                  terrain="Sand"
///   vectors, colours, rectangles  size="320 96" tint="#FFD24A" area="0 0 100 50"
///   rotations                     turn="0 90 0" (Euler degrees)
///   objects and components        player="Course/Ball": by name or path in the same file
///   designer assets               sheet="ClubStats"
///   calls                         tap="Signal_OnBuy" (of the nearest ancestor that has it), tap="Shop.Signal_OnTab(2)"
///   curves, gradients             curve="0,0 0.5,1.2 1,1" colours="#fff #000" (see Curve::Parse and Gradient::Parse)
///   lists                         names="a, b" or one child element for each item: <names><item>a</item>...</names>
///   registered records            <stats power="3"/>
///   parts of a chosen type        <trigger type="DateTrigger" from="..."/>, for a shared_ptr to a Part
///
/// This general form is the registered record.
template <typename T>
struct FieldValue {
    static constexpr const char* expected = "an element with the record's fields";
    static bool Read(const FieldSource& source, T& value) { return detail::ReadRecord(source, TypeOf<T>(), &value); }
};

template <>
struct FieldValue<bool> {
    static constexpr const char* expected = "true or false";
    static bool Read(const FieldSource& source, bool& value) { return detail::ReadSwitch(source.text, value); }
};

template <std::integral T>
struct FieldValue<T> {
    static constexpr const char* expected = "a whole number that fits";
    static bool Read(const FieldSource& source, T& value) {
        int64_t read = 0;
        if (!detail::ReadWhole(source.text, read) || !std::in_range<T>(read)) return false;
        value = static_cast<T>(read);
        return true;
    }
};

template <std::floating_point T>
struct FieldValue<T> {
    static constexpr const char* expected = "a number";
    static bool Read(const FieldSource& source, T& value) {
        double read = 0;
        if (!detail::ReadFraction(source.text, read)) return false;
        value = static_cast<T>(read);
        return true;
    }
};

template <NamedEnumeration T>
struct FieldValue<T> {
    static constexpr const char* expected = "one of the value names";
    static bool Read(const FieldSource& source, T& value) {
        std::optional<T> read = Parse<T>(source.text);
        if (read) value = *read;
        return read.has_value();
    }
};

template <>
struct FieldValue<std::string> {
    static constexpr const char* expected = "a text";
    static bool Read(const FieldSource& source, std::string& value) {
        value = source.text;
        return true;
    }
};

#define ENGINE_FIELD_VALUE(Type, text)                            \
    template <>                                                   \
    struct FieldValue<Type> {                                     \
        static constexpr const char* expected = text;             \
        static bool Read(const FieldSource& source, Type& value); \
    }
ENGINE_FIELD_VALUE(Vector2, "two numbers, or one for both");
ENGINE_FIELD_VALUE(Vector3, "three numbers, or one for all");
ENGINE_FIELD_VALUE(Vector4, "four numbers, or one for all");
ENGINE_FIELD_VALUE(Rect, "x, y, width and height");
ENGINE_FIELD_VALUE(Quaternion, "three angles in degrees");
ENGINE_FIELD_VALUE(Color, "a colour such as #FFD24A");
ENGINE_FIELD_VALUE(Curve, "a curve such as \"0,0 1,1\"");
ENGINE_FIELD_VALUE(Gradient, "colours such as \"#fff #000\"");
ENGINE_FIELD_VALUE(NamedCall, "a method such as Signal_OnBuy or Shop.Signal_OnTab(2)");
#undef ENGINE_FIELD_VALUE

/// References to objects and components of the same file, and to designer assets.
template <typename T>
struct FieldValue<Ref<T>> {
    static constexpr const char* expected = "the name of an object or asset of the right type";

    static bool Read(const FieldSource& source, Ref<T>& value) {
        if (source.text.empty()) return true;
        if (!source.late) return false;
        if constexpr (std::is_base_of_v<Asset, T>)
            source.late->BindAsset(std::string(source.text), source.line, [&value](Asset& found) {
                value = Ref<T>(dynamic_cast<T*>(&found));
                return static_cast<bool>(value);
            });
        else
            source.late->BindObject(std::string(source.text), source.line, [&value](SceneObject& found) { return Bind(found, value); });
        return true;
    }

    static bool Bind(SceneObject& found, Ref<T>& value) requires(!std::is_base_of_v<Asset, T>) {
        if constexpr (std::is_same_v<T, SceneObject>) {
            value = &found;
        } else {
            for (Component* component : detail::ComponentsOf(found))
                if (T* fitting = dynamic_cast<T*>(component)) {
                    value = fitting;
                    break;
                }
        }
        return static_cast<bool>(value);
    }
};

template <typename T>
struct FieldValue<std::vector<T>> {
    static constexpr const char* expected = "a list";
    static bool Read(const FieldSource& source, std::vector<T>& value) {
        bool fromElements = source.node && !source.node->children.empty();
        std::vector<std::string_view> items;
        if (!fromElements) items = detail::SplitList(source.text);

        value.clear();
        value.resize(fromElements ? source.node->children.size() : items.size());  // references are bound later: items must not move
        bool fits = true;
        for (size_t i = 0; i < value.size(); i++) {
            FieldSource item = fromElements ? source.Of(source.node->children[i]) : source.Of(items[i]);
            T read{};
            if constexpr (std::is_same_v<T, bool>) {
                fits &= FieldValue<bool>::Read(item, read);
                value[i] = read;
            } else {
                fits &= FieldValue<T>::Read(item, value[i]);
            }
        }
        return fits;
    }
};

template <std::derived_from<Part> T>
struct FieldValue<std::shared_ptr<T>> {
    static constexpr const char* expected = "an element with the type of a part";
    static bool Read(const FieldSource& source, std::shared_ptr<T>& value) {
        value = std::dynamic_pointer_cast<T>(detail::ReadPart(source, TypeOf<T>()));
        return value != nullptr;
    }
};

// What a method called by name gets: its parameter filled from the argument; false when it doesn't fit.

inline bool TakeArgument(const CallArgument& argument, CallArgument& value) {
    return value = argument, true;
}
bool TakeArgument(const CallArgument& argument, bool& value);
bool TakeArgument(const CallArgument& argument, double& value);
bool TakeArgument(const CallArgument& argument, std::string& value);

template <typename T>
requires std::is_arithmetic_v<T> || std::is_enum_v<T>
bool TakeArgument(const CallArgument& argument, T& value) {
    double number = 0;
    if (!TakeArgument(argument, number)) return false;
    value = static_cast<T>(number);
    return true;
}

template <typename T>
bool TakeArgument(const CallArgument& argument, Ref<T>& value) {
    const Ref<Tracked>* given = std::get_if<Ref<Tracked>>(&argument);
    if (given) value = given->As<T>();
    return given != nullptr;
}

template <typename T>
bool TakeArgument(const CallArgument& argument, T*& value) {
    Ref<T> given;
    if (!TakeArgument(argument, given)) return false;
    value = given.Get();
    return true;
}
