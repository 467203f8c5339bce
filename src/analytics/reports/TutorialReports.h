#pragma once

#include <string>

#include "core/scene/Manager.h"

/// How new players get through the chapters of the tutorial.
class TutorialReports final : public Manager<TutorialReports> {
public:
    /// By the name of its class.
    void OnChapterBegun(const std::string& name) { chapter = name; }
    void OnChapterDone() { Report(); }
    void OnShotMissed() { wrongShots++; }
    void OnGameEnded(bool wasFirst) { result = wasFirst ? "win" : "lost"; }

    void OnStart() override;

private:
    bool IsInterruptingGameplayTutorial() const;
    void OnGameAborted();
    void OnConnectionEnded();
    void OnPaidToOpen() { userPaid = true; }
    void Report();

    std::string chapter;
    const char* result = "none";
    int wrongShots = 0;
    bool userPaid = false;
};
