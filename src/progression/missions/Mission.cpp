#include "progression/missions/Mission.h"

#include <algorithm>

#include "config/player/ProductIdsMapper.h"
#include "core/gameevents/Expression.h"
#include "core/gameevents/GameEventsSystem.h"
#include "engine/data/Log.h"
#include "protocol/Missions.h"

using namespace ZOGameEvents;

namespace ZOMissions {

std::vector<PrizeData> ConvertProtoMissionPrizes(const std::vector<golf::prize>& prizes) {
    std::vector<PrizeData> read;
    for (const golf::prize& prize : prizes) {
        const std::uint32_t product = prize.type == golf::prize::coins  ? ProductIdsMapper::SoftCurrency
                                      : prize.type == golf::prize::cash ? ProductIdsMapper::HardCurrency
                                                                        : prize.product_id;
        read.push_back({product, static_cast<int>(prize.amount)});
    }
    return read;
}

Mission::Mission(const GolfMissionConfigData& config, const golf::mission& told, Ask ask)
    : Config(config), SlotId(told.slot_id), ask(std::move(ask)) {
    AddCommand("STEP", &Mission::AddProgress);
    AddCommand("SET", &Mission::SetProgress);
    AddBindings();
    Update(told);
}

void Mission::AddCommand(const char* name, void (Mission::*run)(int)) {
    CreateCustomCommand(name, [=, this](auto, std::string_view argument, auto, auto&) -> std::optional<std::string> {
        const std::optional<int> number = EvaluateWholeNumber(argument);
        if (!number) return std::nullopt;
        (this->*run)(*number);
        return std::to_string(*number);
    });
}

void Mission::AddBindings() {
    const auto runAction = [](GameEventItem& mission, GameEventTriggerData& data, const std::string& action) {
        GameEventsSyntaxHelper::ComputeActions(action, &data, &mission);
    };
    for (size_t i = 0; i < Config.gameEvent.size(); i++) {
        const std::optional<GameEventType> type = GameEventsSystem::FindType(Config.gameEvent[i]);
        if (!type) {
            Log::Error("mission {} waits for {}, which never happens", Config.ID, Config.gameEvent[i]);
            continue;
        }
        AddEventFunctionToDelegate(GameEventFunctionToDelegateBuilder()
                                       .ChooseGameEventFunction(*type)
                                       .ChooseConditionDescriptor(Config.gameEventCondition[i])
                                       .AddDelegate(runAction, Config.gameEventAction[i])
                                       .Create());
    }
}

const PrizeData& Mission::Prize() const {
    static const PrizeData none;
    return prizes.empty() ? none : prizes.front();
}

void Mission::Update(const golf::mission& told) {
    progress = told.current_progression;
    total = told.goal;
    prizes = ConvertProtoMissionPrizes(told.prizes);
    bigPrizePoints = told.big_chest_points;
    if (unanswered == 0) asked = 0;
}

// What it counts

void Mission::AddProgress(int steps) {
    if (steps != 0) Request(std::int64_t{ExpectedProgress()} + steps);
}

void Mission::SetProgress(int value) {
    Request(value);
}

void Mission::Request(std::int64_t value) {
    if (ExpectedProgress() < total) ask(*this, static_cast<std::uint32_t>(std::clamp<std::int64_t>(value, 0, total)));
}

std::uint32_t Mission::ExpectedProgress() const {
    return std::max(progress, asked);
}

void Mission::OnAsked(std::uint32_t value) {
    asked = value;
    unanswered++;
}

void Mission::OnAnswered(bool isRefused) {
    unanswered--;
    if (isRefused) asked = 0;
}

}  // namespace ZOMissions
