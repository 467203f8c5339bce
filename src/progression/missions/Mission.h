#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "config/handlers/GoalsConfigurationHandlers.h"
#include "core/gameevents/GameEventItem.h"

namespace golf {
struct mission;
struct prize;
}  // namespace golf

namespace ZOMissions {

struct PrizeData {
    std::uint32_t prizeId = 0;  // a product, as coins and gems are
    int amount = 0;
};
std::vector<PrizeData> ConvertProtoMissionPrizes(const std::vector<golf::prize>& prizes);

/// The chest that the points of claimed missions fill.
struct BigPrizeStatus {
    std::vector<PrizeData> prizes;
    std::uint32_t progress = 0, total = 0;

    bool IsCompleted() const { return progress >= total; }
};

/// Counts what happens in the game in the way that its configuration describes. Its numbers are the server's: what it counts is only asked
/// for.
///
/// The scripts of its configuration have two commands more: STEP(n) asks for n more, SET(n) for n.
class Mission final : public ZOGameEvents::GameEventItem {
public:
    using Ask = std::function<void(Mission& mission, std::uint32_t newProgress)>;
    Mission(const GolfMissionConfigData& config, const golf::mission& told, Ask ask);
    Mission(const Mission&) = delete;

    const GolfMissionConfigData Config;
    const std::string SlotId;
    std::uint32_t progress = 0, total = 0;
    std::vector<PrizeData> prizes;
    std::uint32_t bigPrizePoints = 0;

    const std::string& Id() const { return Config.ID; }
    bool IsCompleted() const { return progress >= total; }
    const PrizeData& Prize() const;

    /// The server's numbers.
    void Update(const golf::mission& told);

    void AddProgress(int steps);
    void SetProgress(int value);
    /// With everything that the server was asked for and hasn't answered.
    std::uint32_t ExpectedProgress() const;
    void OnAsked(std::uint32_t value);
    void OnAnswered(bool isRefused);

private:
    void AddBindings();
    void AddCommand(const char* name, void (Mission::*run)(int));
    void Request(std::int64_t value);

    Ask ask;
    std::uint32_t asked = 0;  // the value asked for last
    int unanswered = 0;
};

}  // namespace ZOMissions
