#include "promotions/offers/DataAccess.h"

#include <algorithm>
#include <cmath>

#include "engine/data/DataNode.h"
#include "engine/objects/FieldValue.h"
#include "engine/objects/TypeInfo.h"
#include "promotions/offers/DataAccessRecord.h"
#include "promotions/offers/PromoDelegates.h"
#include "promotions/offers/Trigger.h"

namespace Corvalen::PromoSystem {

// Trees

static void ForEachNode(const Json& node, const std::function<void(const Json&)>& visit) {
    visit(node);
    for (const Json& entry : node["Entries"].Items()) ForEachNode(entry, visit);
    if (node.Has("Default")) ForEachNode(node["Default"], visit);
}

static bool IsQuestion(const Json& question) {
    if (question.Members().size() != 1) return false;
    const auto& [kind, wanted] = question.Members().front();
    const auto areWhole = [&](const char* from, const char* to) {
        return wanted[from].GetKind() == Json::Kind::Whole && wanted[to].GetKind() == Json::Kind::Whole;
    };
    if (kind == "BoolUserPropertyInfo") return wanted["Expected"].GetKind() == Json::Kind::Switch;
    if (kind == "IntUserPropertyInfo") return areWhole("Min", "Max");
    if (kind == "FloatUserPropertyInfo") return wanted["Min"].IsNumber() && wanted["Max"].IsNumber();
    if (kind == "DateTimeUserPropertyInfo") return areWhole("StartDate", "EndDate");
    return kind == "StringUserPropertyInfo" && wanted["Expected"].IsText();
}

/// Empty when there is none.
static std::string FaultOf(const Json& node) {
    static const std::set<std::string_view> known = {"Entries",  "Default",    "Value",          "UserPropertyInfo",
                                                     "MethodId", "Parameters", "PersistenceKey", "PersistenceResetEvents"};
    if (!node.IsObject()) return node.Write() + " is no node";
    for (const Json::Member& member : node.Members())
        if (!known.contains(member.name)) return "a node has no \"" + member.name + '"';
    const std::vector<Json>& entries = node["Entries"].Items();
    if (!entries.empty() && node["MethodId"].GetKind() != Json::Kind::Whole) return "its entries answer no question";
    for (const Json& entry : entries)
        if (!IsQuestion(entry["UserPropertyInfo"])) return entry["UserPropertyInfo"].Write() + " can't be compared";
    return "";
}

void DataAccess::Load(const OnMistake& tell) {
    std::string fault;
    tree = jsonSerializedData.empty() && !serializedData.empty() ? ReadDataAccessRecord(serializedData, fault)
                                                                 : Json::Parse(jsonSerializedData, &fault).value_or(Json());
    if (fault.empty())
        ForEachNode(tree, [&](const Json& node) {
            if (fault.empty()) fault = FaultOf(node);
        });
    if (fault.empty()) return;
    tell(PropertyName + " can't depend on the player: " + fault);
    tree = Json();
}

std::vector<std::string> DataAccess::PersistenceKeys() const {
    std::vector<std::string> keys;
    ForEachNode(tree, [&](const Json& node) {
        if (const std::string& key = node["PersistenceKey"].AsText(); !key.empty()) keys.push_back(key);
    });
    return keys;
}

std::vector<int> DataAccess::MethodIds() const {
    std::vector<int> ids;
    ForEachNode(tree, [&](const Json& node) {
        if (node.Has("MethodId")) ids.push_back(node["MethodId"].AsInt());
    });
    return ids;
}

// Questions

static bool Fits(const Json& question, const PropertyValue& value) {
    if (question.Members().size() != 1) return false;
    const auto& [kind, wanted] = question.Members().front();
    const auto isWithin = [&](const char* from, const char* to, double number) {
        return wanted[from].AsNumber() <= number && number <= wanted[to].AsNumber();
    };
    const auto cents = [](double number) { return std::nearbyint(number * 100); };
    if (const bool* on = std::get_if<bool>(&value)) return kind == "BoolUserPropertyInfo" && *on == wanted["Expected"].AsSwitch();
    if (const int* number = std::get_if<int>(&value)) return kind == "IntUserPropertyInfo" && isWithin("Min", "Max", *number);
    if (const float* number = std::get_if<float>(&value))
        return kind == "FloatUserPropertyInfo" && cents(wanted["Min"].AsNumber()) <= cents(*number) &&
               cents(*number) <= cents(wanted["Max"].AsNumber());
    if (const DateTime* date = std::get_if<DateTime>(&value))
        return kind == "DateTimeUserPropertyInfo" && isWithin("StartDate", "EndDate", std::floor(date->UnixSeconds()));
    const std::string* text = std::get_if<std::string>(&value);
    return text && kind == "StringUserPropertyInfo" && *text == wanted["Expected"].AsText();
}

const Json& DataAccessPersistenceManager::Resolve(const Json& node) {
    if (node.Has("Entries")) {
        const PropertyValue value = GetPersistenceKeyValue(node);
        for (const Json& entry : node["Entries"].Items())
            if (Fits(entry["UserPropertyInfo"], value)) return Resolve(entry);
    }
    return node.Has("Default") ? Resolve(node["Default"]) : node["Value"];
}

PropertyValue DataAccessPersistenceManager::GetPersistenceKeyValue(const Json& node) {
    const auto ask = [&] { return player.Execute(node["MethodId"].AsInt(), node["Parameters"].Items()); };
    const std::string& key = node["PersistenceKey"].AsText();
    if (key.empty()) return ask();
    if (const auto known = dataAccessPersistenceInfo.find(key); known != dataAccessPersistenceInfo.end()) return known->second.value;
    PersistenceInfo info{{}, ask()};
    for (const Json& event : node["PersistenceResetEvents"].Items())
        if (!event.AsText().empty()) info.resetEvents.push_back(event.AsText());
    StoreDataAccessPersistenceInfo(key, info);
    return info.value;
}

void DataAccessPersistenceManager::StoreDataAccessPersistenceInfo(const std::string& key, PersistenceInfo info) {
    for (const std::string& event : info.resetEvents) events.Named(event).Once(this, &DataAccessPersistenceManager::ResetEventReceived);
    dataAccessPersistenceInfo.insert_or_assign(key, std::move(info));
}

void DataAccessPersistenceManager::ResetEventReceived(const std::string& event) {
    std::erase_if(dataAccessPersistenceInfo, [&](const auto& one) {
        const std::vector<std::string>& resets = one.second.resetEvents;
        return std::ranges::find(resets, event) != resets.end();
    });
}

// Answers

/// The same as designers write it in a file: simple members are attributes, lists and objects are elements.
static DataNode AsWritten(std::string name, const Json& value) {
    DataNode node;
    node.name = std::move(name);
    for (const Json& item : value.Items()) node.children.push_back(AsWritten("item", item));
    for (const Json::Member& member : value.Members()) node.children.push_back(AsWritten(member.name, member.value));
    if (!value.IsList() && !value.IsObject()) node.text = value.IsText() ? value.AsText() : value.Write();
    return node;
}

/// Answers name no objects.
struct AnswerReader final : LateBinding {
    bool isRight = true;
    void BindObject(std::string, int, std::function<bool(SceneObject&)>) override { OnMistake(); }
    void BindAsset(std::string, int, std::function<bool(Asset&)>) override { OnMistake(); }
    SceneObject* Here() override { return nullptr; }
    void OnMistake() override { isRight = false; }
};

bool DataAccess::Write(const Json& answer, std::string_view field, Component& target) {
    const DataNode written = AsWritten(std::string(field), answer);
    return Types::SetField(target, field, {.text = written.text, .node = &written, .file = target.ObjectName()});
}

/// False when it doesn't fit, which is told.
static bool WriteInto(const Json& answer, std::string_view field, Asset& target, const Asset& writtenIn) {
    const DataNode written = AsWritten(std::string(field), answer);
    AnswerReader reader;
    return Types::SetField(target, field, {written.text, &written, writtenIn.Line(), writtenIn.File(), &reader}) && reader.isRight;
}

void DataAccess::Load(Asset& owner, Fields fields, Asset& trial) {
    const auto known = std::ranges::find(fields, PropertyName, [](const auto& one) { return one.first; });
    if (known == fields.end()) return owner.Warn("DataAccess: PropertyInfo not defined: " + PropertyName);
    field = known->second;
    Load([&](std::string_view mistake) { owner.TellMistake(mistake); });
    ForEachNode(tree, [&](const Json& node) {
        const Json& answer = node["Value"];
        if (!answer.IsNull() && !WriteInto(answer, field, trial, owner)) owner.TellMistake(PropertyName + " can't be " + answer.Write());
    });
}

bool DataAccessPersistenceManager::Process(const std::vector<DataAccess>& accesses, std::string_view property, Asset& target) {
    const auto access = std::ranges::find(accesses, property, &DataAccess::PropertyName);
    if (access == accesses.end()) return false;
    const Json& value = Resolve(access->tree);
    return !value.IsNull() && WriteInto(value, access->field, target, target);
}

// In the store

Json DataAccessPersistenceManager::SavePersistenceKeys(const std::set<std::string>& keys) const {
    Json stored = Json::List();
    for (const auto& [key, info] : dataAccessPersistenceInfo) {
        if (!keys.contains(key)) continue;
        Json& entry = stored.Add(Json::Object({{"key", key}}));
        Json& resets = entry.Set("resetEvents", Json::List());
        for (const std::string& event : info.resetEvents) resets.Add(event);
        if (const DateTime* date = std::get_if<DateTime>(&info.value))
            entry.Set("date", date->ticks);
        else
            entry.Set("value", std::visit(
                                   [](const auto& value) {
                                       if constexpr (requires { Json(value); })
                                           return Json(value);
                                       else
                                           return Json();
                                   },
                                   info.value));
    }
    return stored;
}

static PropertyValue ReadValue(const Json& entry) {
    if (entry.Has("date")) return DateTime(entry["date"].AsWhole(), DateKind::Local);
    const Json& value = entry["value"];
    switch (value.GetKind()) {
        case Json::Kind::Switch: return value.AsSwitch();
        case Json::Kind::Whole: return value.AsInt();
        case Json::Kind::Fraction: return static_cast<float>(value.AsNumber());
        case Json::Kind::Text: return value.AsText();
        default: return {};
    }
}

void DataAccessPersistenceManager::LoadPersistenceKeys(const Json& stored) {
    for (const Json& entry : stored.Items()) {
        PersistenceInfo info{{}, ReadValue(entry)};
        for (const Json& event : entry["resetEvents"].Items()) info.resetEvents.push_back(event.AsText());
        StoreDataAccessPersistenceInfo(entry["key"].AsText(), std::move(info));
    }
}

}  // namespace Corvalen::PromoSystem
