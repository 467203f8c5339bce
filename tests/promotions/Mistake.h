#pragma once

#include <cctype>
#include <string>
#include <utility>
#include <vector>

#include "engine/math/Random.h"

/// What designers do to a text when they are tired. The same seed makes the same mistakes.
class Mistake {
public:
    Mistake(std::string text, uint64_t seed) : text(std::move(text)), chance(seed) {}

    /// In any layout or asset.
    std::string OfText() {
        switch (chance.Whole(0, 6)) {
            case 0: text.resize(Place()); break;
            case 1: text.erase(Place(), Size(200)); break;
            case 2: text[Letter()] = 'q'; break;
            case 3: {
                const auto [from, length] = Value();
                const std::string other = text.substr(from, length);
                Replace(Value(), other);
                break;
            }
            default: Replace(Value(), OneOf({"maybe", "", "-7", "99999999999999999999", "2147483647", "1e400", "true", "0", "a, b, a"}));
        }
        return text;
    }

    /// In a campaign: what can be read, and makes no sense.
    std::string OfCampaign() {
        switch (chance.Whole(0, 5)) {
            case 0: Replace(Value("EventsNames"), Event() + ", " + Event()); break;
            case 1: Replace(Value("DeltaTime"), OneOf({"0", "1", "2147483647"})); break;
            case 2:
                Insert(" offerType", OneOf({" startDate='", " endDate='", " endOfActivationDate='"}) +
                                         OneOf({"0", "1", "1750000100", "253402300799", "9223372036854775807"}) + "'");
                break;
            default: ReplaceTrigger();
        }
        return text;
    }

private:
    size_t Size(size_t end) { return static_cast<size_t>(chance.Whole(0, static_cast<int>(end))); }
    size_t Place() { return Size(text.size()); }
    std::string OneOf(const std::vector<std::string>& values) { return values[Size(values.size())]; }

    size_t Letter() {
        size_t at = Place();
        for (int i = 0; i < 100 && !std::isalpha(static_cast<unsigned char>(text[at])); i++) at = Place();
        return at;
    }
    /// Where one stands, and how long it is.
    std::pair<size_t, size_t> Value(const std::string& attribute = "") {
        const std::string begin = attribute + "=\"";
        const size_t after = text.find(begin, Place()), from = after == std::string::npos ? text.find(begin) : after;
        if (from == std::string::npos) return {0, 0};
        return {from + begin.size(), text.find('"', from + begin.size()) - from - begin.size()};
    }
    void Replace(std::pair<size_t, size_t> value, const std::string& other) { text.replace(value.first, value.second, other); }
    void Insert(const std::string& before, const std::string& more) {
        if (const size_t at = text.find(before); at != std::string::npos) text.insert(at, more);
    }

    std::string Event() {
        return OneOf({"SESSION_STARTED", "promo_welcome_START_EVENT", "ActionSuccess_offer_box_buy", "DisplayGotDismissed_OutOfCoins",
                      "LOBBY_BUTTONS_RESET", "OutOfCoins_START_EVENT", "DismissDisplays_promo_welcome"});
    }
    void ReplaceTrigger() {
        const std::string slot = OneOf({"start", "wakeUp", "badgeEnd", "interrupt", "resume", "kill", "reset", "popup"}) + "TriggerConfig";
        if (const size_t old = text.find("<" + slot); old != std::string::npos) {
            const size_t close = text.find("</" + slot + ">"),
                         end = close == std::string::npos ? text.find("/>", old) + 2 : close + slot.size() + 3;
            text.erase(old, end - old);
        }
        Insert("<actionConfigs>", Trigger(slot, 0));
    }
    std::string Trigger(const std::string& element, int depth) {
        const auto maybe = [&](float probability, const std::string& what) { return chance.Chance(probability) ? what : ""; };
        const std::string listens = maybe(0.3f, "<" + OneOf({"Enable", "Disable", "Reset"}) + "EventInfo EventsNames='" + Event() + "'/>");
        const std::string begin = "<" + element + maybe(0.5f, " OnActivateEvents='" + Event() + ", " + Event() + "'") +
                                  maybe(0.3f, " MaxActivations='1'") + maybe(0.2f, " ResetOnDisable='true'") +
                                  " TriggerName='new' type='TriggerOn";
        const std::string end = listens + "</" + element + ">";
        switch (chance.Whole(0, depth > 2 ? 4 : 7)) {
            case 0: return begin + "EventConfig'><activationEventConfig ActivateOnFirstEvent='true' EventsNames='" + Event() + "'/>" + end;
            case 1:
                return begin + "DeltaTimeConfig' DeltaTime='" + OneOf({"1", "60", "5000", "0"}) + "' allowTriggerMoreThanOnceOnUpdate='" +
                       OneOf({"true", "false"}) + "'>" + end;
            case 2:
                return begin + "DateConfig' ActivationDates='" + OneOf({"", "100", "1750000100", "1750000100, 1760000000"}) + "'>" + end;
            case 3:
                return begin + "RecurringDateConfig'><ActivationDates><date hour='" + OneOf({"-1", "5", "23"}) +
                       "' minute='0'/></ActivationDates>" + end;
            default:
                return begin + OneOf({"NestedAndTriggersConfig", "NestedOrTriggersConfig", "NestedSequencedTriggersConfig"}) +
                       "'><triggerConfigs>" + Trigger("one", depth + 1) + maybe(0.8f, Trigger("two", depth + 1)) + "</triggerConfigs>" +
                       end;
        }
    }

    std::string text;
    Random chance;
};
