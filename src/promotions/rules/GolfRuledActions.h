#pragma once

#include "core/scene/Manager.h"
#include "promotions/rules/Rule.h"
#include "promotions/rules/RuledActionData.h"

struct Club;

/// Runs the rules of the sheet "ruledActions" when their events happen in the game. What they ask for is counted before.
class GolfRuledActions final : public Manager<GolfRuledActions> {
public:
    RuledActionData Data;

    void OnSessionStarted();
    void OnMatchEnded(int playerRank);  // 1 is the first

    void OnWake() override;
    void OnPause(bool paused) override;

private:
    void TakeRules();
    void OnPurchase(const std::string& product, bool isBought);
    void OnClubUpgraded(Club& club);
    void OnLevelUpdate(int level);
    void OnChestOpened(bool isTimedBox, bool isTutorialBox);
    void OnVideoAdsWatched(const std::string& ad, const std::string& result);
    void OnPlaytime();
    void Run(const char* event) { ruledActions.TryExecuteRulesForEvent(event); }

    Orv_RuledActions::RuledActions ruledActions;
};
