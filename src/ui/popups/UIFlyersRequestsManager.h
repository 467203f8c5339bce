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
        const IMatchState* match = RoomAbove<IMatchState>();
        if (!UIManager::Instance || !match || match->IsOffgame()) return nullptr;
        return UIManager::Instance->Show<T>();
    }
    /// By name, for rooms below the flyer's. Nothing outside a match.
    void RequestInGameFlyerShow(std::string_view flyer) {
        const IMatchState* match = RoomAbove<IMatchState>();
        if (UIManager::Instance && match && !match->IsOffgame()) UIManager::Instance->Show(flyer);
    }
    template <typename T>
    T* RequestInGameFlyerHide() {
        return UIManager::Instance ? UIManager::Instance->Hide<T>() : nullptr;
    }
};
