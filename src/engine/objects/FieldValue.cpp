/*
 * Turns the text or node of a FieldSource into typed values. The readers return false for what
 * doesn't fit and leave the message to the caller; ReadRecord is such a caller, tells the mistake
 * with the field's name and goes on with the next field. Scene objects named in a call aren't
 * looked up here: their paths go to the source's late binding, which sets the target later.
 */
#include "engine/objects/FieldValue.h"

#include <algorithm>
#include <charconv>

#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/data/TextParts.h"
#include "engine/data/Utf8.h"
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"
#include "engine/objects/SceneObject.h"

namespace {

/// Numbers separated by blanks or commas: exactly `count` of them, or one that stands for all.
bool ReadNumbers(std::string_view text, float* values, int count) {
    // With count 3, "1, 2, 3" gives 1, 2, 3 and "2" gives 2, 2, 2; "1, 2" and empty text fail.
    // After a failure values may be partly written.
    int found = 0;
    while (!text.empty()) {
        const std::string_view item = TextParts::Take(text, " \t\n\r,");
        if (item.empty()) continue;
        const std::optional<float> number = Numbers::ParseSingle(item);
        // The check against count comes before the write, so a number too many fails instead of
        // landing behind the last value.
        if (!number || found == count) return false;
        values[found++] = *number;
    }
    if (found == 1) std::fill(values, values + count, values[0]);
    return found == count || found == 1;
}

template <typename T>
bool Take(std::optional<T> read, T& value) {
    if (read) value = *std::move(read);
    return read.has_value();
}

}  // namespace

void FieldSource::TellMistake(std::string_view mistake) const {
    Log::Warning("{}:{}: {}", file, line, mistake);
    if (late) late->OnMistake();
}

bool detail::ReadWhole(std::string_view text, int64_t& value) {
    return Take(Numbers::ParseWhole(text), value);
}
bool detail::ReadFraction(std::string_view text, double& value) {
    return Take(Numbers::ParseFraction(text), value);
}

bool detail::ReadSwitch(std::string_view text, bool& value) {
    value = text == "true" || text == "1";
    return value || text == "false" || text == "0";
}

// "a, b,,c" gives a, b and c. The items point into the given text, which must outlive them.
std::vector<std::string_view> detail::SplitList(std::string_view text) {
    std::vector<std::string_view> items;
    while (!text.empty())
        if (const std::string_view item = Utf8::Trimmed(TextParts::Take(text, ",")); !item.empty()) items.push_back(item);
    return items;
}

std::vector<Component*> detail::ComponentsOf(SceneObject& object) {
    return object.Components();
}

bool detail::ReadRecord(const FieldSource& source, const TypeInfo& type, void* record) {
    if (!source.node) return false;
    auto read = [&](std::string_view name, const FieldSource& value) {
        if (name == "type") return;
        // Goes from the type itself up through its bases, so a subclass's field wins over a base's
        // of the same name.
        for (const TypeInfo* level = &type; level; level = level->base)
            for (const TypeInfo::Field& field : level->fields) {
                if (field.name != name) continue;
                if (!field.read(record, value))
                    value.TellMistake(Format("\"{}\" of {} wants {}, not \"{}\"", name, type.name, field.expected, value.text));
                return;
            }
        value.TellMistake(Format("{} has no field \"{}\"", type.name, name));
    };
    for (const DataNode::Attribute& attribute : source.node->attributes) read(attribute.name, source.Of(attribute.value));
    for (const DataNode& child : source.node->children) read(child.name, source.Of(child));
    return true;
}

std::shared_ptr<Part> detail::ReadPart(const FieldSource& source, const TypeInfo& wanted) {
    if (!source.node) return nullptr;
    const TypeInfo* type = &wanted;
    // An explicit "type" must be a registered one, else there is no part; an element name that is
    // no type falls back to wanted.
    if (const std::string* name = source.node->Find("type"))
        type = Types::Find(*name);
    else if (const TypeInfo* named = Types::Find(source.node->name))
        type = named;
    if (!type || !type->makePart || !type->IsA(wanted)) return nullptr;

    std::shared_ptr<Part> part = type->makePart();
    ReadRecord(source, *type, type->ofPart(*part));
    return part;
}

bool FieldValue<Vector2>::Read(const FieldSource& source, Vector2& value) {
    // Writes y through a pointer to x, so the members must lie next to each other as floats; the
    // larger vectors and Rect rely on this too.
    return ReadNumbers(source.text, &value.x, 2);
}
bool FieldValue<Vector3>::Read(const FieldSource& source, Vector3& value) {
    return ReadNumbers(source.text, &value.x, 3);
}
bool FieldValue<Vector4>::Read(const FieldSource& source, Vector4& value) {
    return ReadNumbers(source.text, &value.x, 4);
}
bool FieldValue<Rect>::Read(const FieldSource& source, Rect& value) {
    return ReadNumbers(source.text, &value.x, 4);
}
bool FieldValue<Color>::Read(const FieldSource& source, Color& value) {
    return Take(Color::Parse(source.text), value);
}
bool FieldValue<Curve>::Read(const FieldSource& source, Curve& value) {
    return Take(Curve::Parse(source.text), value);
}
bool FieldValue<Gradient>::Read(const FieldSource& source, Gradient& value) {
    return Take(Gradient::Parse(source.text), value);
}

bool FieldValue<Quaternion>::Read(const FieldSource& source, Quaternion& value) {
    Vector3 degrees;
    // "90" fills all three angles; a turn about one axis needs all of them, as in "0 90 0".
    if (!ReadNumbers(source.text, &degrees.x, 3)) return false;
    value = Quaternion::Euler(degrees);
    return true;
}

bool FieldValue<NamedCall>::Read(const FieldSource& source, NamedCall& value) {
    // Empty text is fine and leaves the call as it was; other text needs a late binding.
    if (!source.late || source.text.empty()) return source.text.empty();
    std::string_view text = source.text;
    // The argument is cut off first, as it may hold a dot itself: "Door.Open(12.5)" gives the
    // number 12.5 and leaves "Door.Open", whose last dot parts object and method.
    if (size_t open = text.find('('); open != std::string_view::npos) {
        if (!text.ends_with(')')) return false;
        value.argument = ParseArgument(std::string(text.substr(open + 1, text.size() - open - 2)));
        text = text.substr(0, open);
    }
    size_t dot = text.rfind('.');
    value.method = text.substr(dot == std::string_view::npos ? 0 : dot + 1);
    if (dot == std::string_view::npos) {
        value.target = source.late->Here();
        value.climbs = true;
        return true;
    }
    // The lambda keeps a reference: value must neither move nor die before the binding has run.
    source.late->BindObject(std::string(text.substr(0, dot)), source.line, [&value](SceneObject& found) {
        value.target = &found;
        return true;
    });
    return true;
}
