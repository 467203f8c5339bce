/*
 * Does the untemplated work for the serializers: whole files, the two stored forms of a Json tree,
 * and the step from Json to plain values. Both forms carry the type's name, which is compared
 * before the object is handed out. Writing goes from Json to text to file, reading goes the other
 * way, and a file that can't be read or written throws.
 */
#include "core/persistence/GenericSerializer.h"

#include <stdexcept>

#include "engine/data/DataNode.h"
#include "engine/storage/Files.h"

namespace GenericSerializer::detail {

namespace {

constexpr std::string_view TypeAttribute = "type";

void Refuse(bool isOfAnotherType) {
    if (isOfAnotherType) throw std::runtime_error("the stored object is of another type");
}

std::string Escaped(std::string_view text) {
    std::string escaped;
    for (char character : text) {
        switch (character) {
            case '<': escaped += "&lt;"; break;
            case '>': escaped += "&gt;"; break;
            case '&': escaped += "&amp;"; break;
            case '"': escaped += "&quot;"; break;
            // XML readers turn a bare carriage return into a line feed, so it is written as a
            // character reference.
            case '\r': escaped += "&#13;"; break;
            default: escaped += character;
        }
    }
    return escaped;
}

std::string Content(const Json& json);

std::string Element(std::string_view name, const Json& json) {
    std::string text(name);
    return "<" + text + ">" + Content(json) + "</" + text + ">";
}

// Calls Element for each part, which calls back here: the list [1, 2] becomes
// "<item>1</item><item>2</item>".
std::string Content(const Json& json) {
    std::string text;
    for (const Json& item : json.Items()) text += Element("item", item);
    for (const Json::Member& member : json.Members()) text += Element(member.name, member.value);
    // Quoted, since a reader may drop the blanks around plain text.
    if (json.IsText()) return Escaped(json.Write());
    return json.IsList() || json.IsObject() ? text : json.Write();
}

Json FromElement(const DataNode& node) {
    if (node.children.empty()) return Json::Parse(node.text).value_or(Json());
    Json object = Json::Object();
    // Appended rather than set by name, so that all "item" children of a list stay, in order;
    // Assign fills a list from members as well.
    for (const DataNode& child : node.children) object.Members().push_back({child.name, FromElement(child)});
    return object;
}

}  // namespace

void WriteFile(const std::string& path, std::string_view content) {
    if (!Files::Write(path, content)) throw std::runtime_error("can't write " + path);
}

std::string ReadFile(const std::string& path) {
    if (!Files::Exists(path)) throw std::runtime_error("File doesn't exist");
    std::optional<std::string> content = Files::Read(path);
    if (!content) throw std::runtime_error("can't read " + path);
    return std::move(*content);
}

std::string ToBinary(const Json& object, std::string_view type) {
    return Json::List({Json(type), object}).Write();
}

Json FromBinary(std::string_view bytes, std::string_view type) {
    std::string fault;
    std::optional<Json> stored = Json::Parse(bytes, &fault);
    if (!stored) throw std::runtime_error("the stored object is damaged: " + fault);
    // The name comes from typeid, so a file written before its type was renamed is refused.
    Refuse((*stored)[0].AsText() != type);
    return (*stored)[1];
}

// The name is escaped because on some compilers that of a template holds "<" and ">".
std::string ToXml(const Json& object, std::string_view type) {
    return "<object " + std::string(TypeAttribute) + "=\"" + Escaped(type) + "\">" + Content(object) + "</object>\n";
}

Json FromXml(std::string_view xml, std::string_view type) {
    std::optional<DataNode> root = ParseXml(xml, "a stored object");
    if (!root) throw std::runtime_error("the stored object is damaged");
    Refuse(root->Get(TypeAttribute) != type);
    return FromElement(*root);
}

// On false the value stays untouched, here and in the other overloads.
bool Read(const Json& json, bool& value) {
    if (json.GetKind() != Json::Kind::Switch) return false;
    value = json.AsSwitch();
    return true;
}

// Assign asks for 64 bits whatever the field's width and checks the range itself: 300 for an 8-bit
// field passes here and is dropped there.
bool Read(const Json& json, int64_t& value) {
    if (json.GetKind() != Json::Kind::Whole) return false;
    value = json.AsWhole();
    return true;
}

bool Read(const Json& json, double& value) {
    if (!json.IsNumber()) return false;
    value = json.AsNumber();
    return true;
}

bool Read(const Json& json, std::string& value) {
    if (!json.IsText()) return false;
    value = json.AsText();
    return true;
}

}  // namespace GenericSerializer::detail
