#pragma once

#include <string>

#include "core/scene/Manager.h"

class UIObject;

/// Follows what the player is looking at, by the names of the screens without "UI": "ShopPopup", "Matchmaking". What only covers another
/// screen for a moment, or belongs to it, changes nothing.
class UIStateDetector final : public Manager<UIStateDetector> {
public:
    // Empty before the first screen
    static std::string CurrentPage();
    static std::string PreviousPage();

    /// First what the player leaves, then what he comes to. The two functions above tell the new state at both.
    Event<const std::string&> Left, Entered;

    void OnStart() override;

private:
    void OnUIStateChanged(UIObject* screen);
    void OnPopupShowed(UIObject* top);
    void UpdateCurrentState(const std::string& name);

    std::string currentState, previousState;
};
