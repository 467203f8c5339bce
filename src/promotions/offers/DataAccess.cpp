#include "promotions/offers/DataAccess.h"

#include <algorithm>
#include <cmath>

#include "engine/data/DataNode.h"
#include "engine/data/Log.h"
#include "engine/objects/FieldValue.h"
#include "engine/objects/TypeInfo.h"
#include "promotions/offers/PromoDelegates.h"
#include "promotions/offers/Trigger.h"

namespace Corvalen::PromoSystem {

void DataAccess::Load(const std::string& owner) {
    std::string fault;
    if (std::optional<Json> read = Json::Parse(jsonSerializedData, &fault))
        tree = *std::move(read);
    else
        Log::Warning("{} can't know {}: {}", owner, PropertyName, fault);
}

// Questions

static bool Fits(const Json& question, const PropertyValue& value) {
    if (question.Members().size() != 1) return false;
    const auto& [kind, wanted] = question.Members().front();
    const auto isWithin = [&](const char* from, const char* to, double number) {
        return wanted[from].AsNumber() <= number && number <= wanted[to].AsNumber();
    };
    const auto cents = [](double number) { return std::nearbyint(number * 100) / 100; };
    if (const bool* on = std::get_if<bool>(&value)) return kind == "BoolUserPropertyInfo" && *on == wanted["Expected"].AsSwitch();
    if (const int* number = std::get_if<int>(&value)) return kind == "IntUserPropertyInfo" && isWithin("Min", "Max", *number);
    if (const float* number = std::get_if<float>(&value)) return kind == "FloatUserPropertyInfo" && isWithin("Min", "Max", cents(*number));
    if (const DateTime* date = std::get_if<DateTime>(&value))
        return kind == "DateTimeUserPropertyInfo" && isWithin("StartDate", "EndDate", std::floor(date->UnixSeconds()));
    const std::string* text = std::get_if<std::string>(&value);
    return text && kind == "StringUserPropertyInfo" && *text == wanted["Expected"].AsText();
}

const Json& DataAccessPersistenceManager::Resolve(const Json& node) {
    if (node.Has("Entries")) {
        const PropertyValue value = ValueOf(node);
        for (const Json& entry : node["Entries"].Items())
            if (Fits(entry["UserPropertyInfo"], value)) return Resolve(entry);
    }
    return node.Has("Default") ? Resolve(node["Default"]) : node["Value"];
}

PropertyValue DataAccessPersistenceManager::ValueOf(const Json& node) {
    const auto ask = [&] { return player.Execute(node["MethodId"].AsInt(), node["Parameters"].Items()); };
    const std::string& key = node["PersistenceKey"].AsText();
    if (key.empty()) return ask();
    if (const auto known = dataAccessPersistenceInfo.find(key); known != dataAccessPersistenceInfo.end()) return known->second.value;
    PersistenceInfo info{{}, ask()};
    for (const Json& event : node["PersistenceResetEvents"].Items())
        if (!event.AsText().empty()) info.resetEvents.push_back(event.AsText());
    Keep(key, info);
    return info.value;
}

void DataAccessPersistenceManager::Keep(const std::string& key, PersistenceInfo info) {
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

template <typename Target>
static bool WriteInto(Target& target, std::string_view field, const Json& answer, std::string_view owner) {
    const DataNode written = AsWritten(std::string(field), answer);
    return Types::SetField(target, field, {.text = written.text, .node = &written, .file = owner});
}

bool DataAccess::Write(const Json& answer, std::string_view field, Component& target) {
    return WriteInto(target, field, answer, target.ObjectName());
}

bool DataAccessPersistenceManager::Process(const std::vector<DataAccess>& accesses, std::string_view property, Asset& target,
                                           Fields fields) {
    const auto access = std::ranges::find(accesses, property, &DataAccess::PropertyName);
    const auto field = std::ranges::find(fields, property, [](const auto& one) { return one.first; });
    if (access == accesses.end() || field == fields.end()) return false;
    const Json& value = Resolve(access->tree);
    return !value.IsNull() && WriteInto(target, field->second, value, target.name);
}

// In the store

Json DataAccessPersistenceManager::Save(const std::set<std::string>& keys) const {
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

void DataAccessPersistenceManager::Load(const Json& stored) {
    for (const Json& entry : stored.Items()) {
        PersistenceInfo info{{}, ReadValue(entry)};
        for (const Json& event : entry["resetEvents"].Items()) info.resetEvents.push_back(event.AsText());
        Keep(entry["key"].AsText(), std::move(info));
    }
}

}  // namespace Corvalen::PromoSystem
