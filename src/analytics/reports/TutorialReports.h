#pragma once

#include <string>

#include "core/scene/Manager.h"

/// How new players get through the chapters of the tutorial.
class TutorialReports final : public Manager<TutorialReports> {
public:
    /// By the name of its class.
    void OnTutorialStateBegun(const std::string& name) { StateType = name; }
    void OnTutorialStateDone();
    void OnWrongShot() { tutorialData.WrongShots++; }
    void OnGameEnded(bool wasFirstInRank) { tutorialData.CurrentResult = wasFirstInRank ? "win" : "lost"; }

    void OnStart() override;

private:
    bool IsInterruptingGameplayTutorial() const;
    void OnGameAborted();
    void OnConnectionEnded();
    void OnTutorialTimedBagPayToOpen();
    void Report();

    std::string StateType;  // of the chapter that is being played; empty between two, and after the last
    struct TutorialData {
        bool UserPaid = false;
        int WrongShots = 0;
        const char* CurrentResult = "none";
    };
    TutorialData tutorialData;  // since the last report
};
