#pragma once

#include <vector>

#include "config/RoomsAbove.h"
#include "core/scene/Manager.h"

/// The badges that the player has earned, in the order in which they came.
class BadgesManager final : public Manager<BadgesManager>, public IBadgeOwner {
public:
    /// None, until the session's products bring them.
    void Initialize() { userBadges.clear(); }
    void AddBadge(int id) override { userBadges.push_back(id); }
    const std::vector<int>& GetUserBadges() const override { return userBadges; }

    void OnWake() override;

private:
    std::vector<int> userBadges;
};
