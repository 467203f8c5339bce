#pragma once

#include <memory>

#include "debug/UIDebugPage.h"
#include "debug/offers/SimulationSystem.h"

class TextField;

/// Plays the campaigns' offers forward in time, from any date on, on an engine of its own. The player's own offers rest meanwhile, and go
/// on afterwards where they were.
class DebugNodeView final : public UIDebugPage {
public:
    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnFrame() override;

private:
    void Write() override;
    void Begin();
    void End();
    void GoTo(int64_t moment);
    /// A text that is no date changes nothing.
    void ReadDate(const std::string& text, int64_t& timestamp);
    void MoveBy(int64_t seconds) { GoTo(currentTimestamp + seconds); }
    Corvalen::PromoSystem::SimulationSystem& Simulation() { return **simulation; }

    NotCloned<std::unique_ptr<Corvalen::PromoSystem::PromoManager>> engine;
    NotCloned<std::unique_ptr<Corvalen::PromoSystem::SimulationSystem>> simulation;
    int64_t startTimestamp = 0, endTimestamp = 0, currentTimestamp = 0;  // promotion time
    std::string startText, currentText, endText;                         // as they are typed
    Ref<TextField> currentField;
    std::string selectedEvent;
};
