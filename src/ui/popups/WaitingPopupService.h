#pragma once

#include "config/RoomsAbove.h"
#include "engine/objects/Component.h"

/// Lets rooms below the screens keep the player waiting.
class WaitingPopupService final : public Component, public IWaitingPopup {
public:
    void Show(const std::string& message) override;
    void Hide() override;
    void OnWake() override;
};
