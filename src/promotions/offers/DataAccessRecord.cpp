#include "promotions/offers/DataAccessRecord.h"

#include <map>
#include <set>
#include <stdexcept>

#include "engine/data/DataNode.h"

namespace Corvalen::PromoSystem {

namespace {

using Reader = Json (*)(const DataNode& element);

bool IsNil(const DataNode& element) {
    return element.Get("nil") == "true";
}

/// A number or a switch.
Json ReadLiteral(const DataNode& element) {
    const std::optional<Json> value = Json::Parse(element.text);
    if (!value || (!value->IsNumber() && value->GetKind() != Json::Kind::Switch))
        throw std::runtime_error(element.name + " can't be \"" + element.text + '"');
    return *value;
}

Json ReadText(const DataNode& element) {
    return element.text;
}

template <Reader Item>
Json ReadList(const DataNode& element) {
    Json list = Json::List();
    for (const DataNode& item : element.children) list.Add(IsNil(item) ? Json() : Item(item));
    return list;
}

/// A text or a record of texts: the field that takes it knows its type.
Json ReadPlain(const DataNode& element) {
    if (element.children.empty()) return element.text;
    Json record = Json::Object();
    for (const DataNode& member : element.children)
        if (!IsNil(member)) record.Set(member.name, ReadPlain(member));
    return record;
}

Json ReadValue(const DataNode& element) {
    static const std::map<std::string_view, Reader> types = {{"int", ReadLiteral},
                                                             {"bool", ReadLiteral},
                                                             {"float", ReadLiteral},
                                                             {"string[]", ReadList<ReadText>},
                                                             {"StoreChanges[]", ReadList<ReadPlain>},
                                                             {"PromotionDisplayConfig[]", ReadList<ReadPlain>},
                                                             {"ActionConfig[]", ReadList<ReadPlain>}};
    static const std::set<std::string_view> plainTypes = {"string",
                                                          "Rect",
                                                          "Color",
                                                          "Vector2",
                                                          "Vector3",
                                                          "Vector4",
                                                          "Quaternion",
                                                          "ColorBlock",
                                                          "Navigation",
                                                          "TextAnchor",
                                                          "OfferType",
                                                          "DisplayType",
                                                          "ProductInfoOperation",
                                                          "Sprite"};
    const std::string_view type = element.Get("type");
    if (const auto known = types.find(type); known != types.end()) return known->second(element);
    if (plainTypes.contains(type)) return ReadPlain(element);
    throw std::runtime_error(element.name + " has no type \"" + std::string(type) + '"');
}

Json ReadCondition(const DataNode& element) {
    const std::string_view type = element.Get("type");
    const Reader read = type == "StringUserPropertyInfo" ? ReadText : ReadLiteral;
    Json wanted = Json::Object();
    for (const DataNode& member : element.children) wanted.Set(member.name, read(member));
    return Json::Object({{std::string(type), wanted}});
}

Json ReadNode(const DataNode& element) {
    static const std::map<std::string_view, Reader> members = {{"Entries", ReadList<ReadNode>},
                                                               {"Default", ReadNode},
                                                               {"Value", ReadValue},
                                                               {"UserPropertyInfo", ReadCondition},
                                                               {"MethodId", ReadLiteral},
                                                               {"Parameters", ReadList<ReadValue>},
                                                               {"PersistenceKey", ReadText},
                                                               {"PersistenceResetEvents", ReadList<ReadText>}};
    Json node = Json::Object();
    for (const DataNode& member : element.children) {
        const auto known = members.find(member.name);
        if (known == members.end()) throw std::runtime_error("a node has no \"" + member.name + '"');
        if (!IsNil(member)) node.Set(member.name, known->second(member));
    }
    return node;
}

}  // namespace

Json ReadDataAccessRecord(std::string_view xml, std::string& fault) {
    try {
        if (const std::optional<DataNode> root = ParseXml(xml, "what depends on the player")) return ReadNode(*root);
        fault = "its record is damaged";
    } catch (const std::runtime_error& mistake) {
        fault = mistake.what();
    }
    return {};
}

}  // namespace Corvalen::PromoSystem
