#pragma once

#include "core/scene/Manager.h"
#include "ui/RoomsAbove.h"
#include "ui/screens/UIManager.h"

/// Shows flyers, but only during a match: a message that comes late doesn't fly over the menu.
class UIFlyersRequestsManager final : public Manager<UIFlyersRequestsManager> {
public:
    /// Null when nothing was shown.
    template <typename T>
    T* RequestInGameFlyerShow() {
        return IsInMatch() ? UIManager::Instance->Show<T>() : nullptr;
    }
    /// By name, for rooms below the flyer's. Nothing outside a match.
    void RequestInGameFlyerShow(std::string_view flyer) {
        if (IsInMatch()) UIManager::Instance->Show(flyer);
    }
    template <typename T>
    T* RequestInGameFlyerHide() {
        return UIManager::Instance ? UIManager::Instance->Hide<T>() : nullptr;
    }

private:
    static bool IsInMatch() {
        const IMatchState* match = RoomAbove<IMatchState>();
        return UIManager::Instance && match && !match->IsOffgame();
    }
};
