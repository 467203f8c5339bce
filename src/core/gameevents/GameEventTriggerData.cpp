/*
 * Keeps the values of one event in a short list that is searched from the front, and turns them
 * into text for scripts and for display.
 */
#include "core/gameevents/GameEventTriggerData.h"

#include "engine/data/Numbers.h"
#include "engine/data/Text.h"

namespace ZOGameEvents {

void GameEventTriggerData::AddData(std::string_view key, Value value) {
    for (auto& [name, old] : rawData) {
        if (name == key) {
            // The entry keeps its place, so replacing a value doesn't change the order in
            // ToString.
            old = std::move(value);
            return;
        }
    }
    rawData.emplace_back(key, std::move(value));
}

const GameEventTriggerData::Value* GameEventTriggerData::GetData(std::string_view key) const {
    // The pointer leads into the list; adding a new key may move the entries and end its validity.
    for (const auto& [name, value] : rawData)
        if (name == key) return &value;
    return nullptr;
}

std::string GameEventTriggerData::TextOf(const Value& value) {
    if (auto* number = std::get_if<int64_t>(&value)) return std::to_string(*number);
    if (auto* text = std::get_if<std::string>(&value)) return *text;
    if (auto* isOn = std::get_if<bool>(&value)) return *isOn ? "1" : "0";
    // Formatted as a float, since 0.1f widened to double is about 0.100000001.
    if (auto* single = std::get_if<float>(&value)) return Format("{}", *single);
    if (auto* number = std::get_if<double>(&value)) return Numbers::General(*number);
    return {};
}

std::string GameEventTriggerData::ToString() const {
    if (rawData.empty()) return "Empty GameEventTriggerData";
    std::string text;
    for (const auto& [name, value] : rawData) {
        if (!text.empty()) text += "; ";
        text += name + ":" + (std::holds_alternative<std::monostate>(value) ? "?" : TextOf(value));
    }
    return text;
}

}  // namespace ZOGameEvents
