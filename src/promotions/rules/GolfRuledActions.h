#pragma once

#include "core/scene/Manager.h"
#include "promotions/rules/Rule.h"
#include "promotions/rules/RuledActionData.h"

struct Club;

/// What rules may wait for.
enum class RuleEvent {
    purchase_completed,
    match_ended,
    session_started,
    club_upgrade_done,
    hard_currency_spent,
    level_updated,
    chest_opened,
    video_ad_watched,
    test_event,  // only developers tell it
    application_paused,
    playtime_updated
};
VALUE_NAMES(RuleEvent, purchase_completed, match_ended, session_started, club_upgrade_done, hard_currency_spent, level_updated,
            chest_opened, video_ad_watched, test_event, application_paused, playtime_updated)

/// Runs the rules of the sheet "ruledActions" when their events happen in the game. What they ask for is counted before.
class GolfRuledActions final : public Manager<GolfRuledActions> {
public:
    RuledActionData Data;

    void OnSessionStarted();
    void OnMatchEnded(int playerRank);  // 1 is the first
    void OnTestEvent() { Run(RuleEvent::test_event); }

    void OnWake() override;
    void OnPause(bool paused) override;

private:
    void TakeRules();
    void OnPurchase(const std::string& product, bool isBought);
    void OnClubUpgraded(Club& club);
    void OnLevelUpdate(int level);
    void OnChestOpened(bool isTimedBox, bool isTutorialBox);
    void OnVideoAdWatched(const std::string& ad, const std::string& result);
    void OnPlaytime();
    void Run(RuleEvent event) { ruledActions.TryExecuteRulesForEvent(Name(event)); }

    Orv_RuledActions::RuledActions ruledActions;
    bool isPaused = false;
};
