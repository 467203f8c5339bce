#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/scene/Manager.h"
#include "matchview/matchmaking/UIMatchmaking.h"

/// Waits for matches, matches, and their shootouts.
class MatchReports final : public Manager<MatchReports> {
public:
    void OnGameStarting(const std::string& matchId, const std::vector<bool>& mirroredHoles);
    void OnGameEnded();

    void OnStart() override;

private:
    void OnScreenEntered(const std::string& name);
    void OnScreenLeft(const std::string& name);
    void OnMatchMakingStart();
    void OnMatchMakingEnd();
    void OnWaitEnded(UIMatchmaking::End how);
    void OnNextHoleAssigned(bool success);
    void ReportMatch() const;
    void ReportShootout();

    struct MatchMakingData {
        double startTime = 0;  // on the device's own clock
        std::string MatchId, Placement;
        std::optional<UIMatchmaking::End> CurrentResult;  // the first one; none for success
    };
    struct MatchData {
        std::string MatchId;
        std::vector<std::string> Holes;  // in the order in which they came
        std::vector<bool> MirroredHoles;
        bool isShootoutTold = false;
    };
    MatchMakingData matchmaking;
    MatchData match;
};
