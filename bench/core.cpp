// What the game's events promise: the missions listen to all of them, and most events interest no mission.

#include <unordered_map>

#include "Ratio.h"
#include "core/gameevents/GolfGameEvents.h"

using namespace ZOGameEvents;

namespace {

int passed = 0;

std::shared_ptr<GameEventItem> Mission(const std::string& condition) {
    auto item = std::make_shared<GameEventItem>();
    item->AddEventFunctionToDelegate(GameEventFunctionToDelegateBuilder()
                                         .ChooseGameEventFunction(typeid(match_end_evt))
                                         .ChooseConditionDescriptor(condition)
                                         .AddDelegate([](GameEventItem&, GameEventTriggerData&, const std::string&) { ++passed; }, "")
                                         .Create());
    return item;
}

}  // namespace

int main() {
    constexpr int Listeners = 1000;
    auto data = std::make_shared<GameEventTriggerData>();
    data->AddData("tierId", 12);
    data->AddData("rankPos", 1);
    for (int i = 0; i < Listeners; ++i)
        GameEventsSystem::AddGameEventItem(Mission("CHECK(VAR(rankPos) = " + std::to_string(i % 4) + ")"), nullptr);

    std::unordered_map<std::type_index, int> map;
    for (GameEventType type : {GameEventType(typeid(shot_evt)), GameEventType(typeid(login_evt)), GameEventType(typeid(hole_evt))})
        map[type] = 1;

    Ratios ratios;
    double lookUp = ratios.Time([&] { passed += map.find(typeid(shot_evt))->second; });
    double quiet = ratios.Time([&] { GameEventsSystem::TriggerGameEvent<shot_evt>(data); });
    ratios.AtMost("an event that interests nobody / one look-up in a hash map", quiet / lookUp, 1);

    double comparisons = ratios.Time([&] {
        for (int i = 0; i < Listeners; ++i) passed += GameEventsSyntaxHelper::Evaluate("1 = 2") > 0;
    });
    double all = ratios.Time([&] { GameEventsSystem::TriggerGameEvent<match_end_evt>(data); });
    ratios.AtMost("1000 listeners with conditions / working out their comparisons alone", all / comparisons, 5);
    return ratios.Result();
}
