#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "config/player/GameActivityUserDetails.h"
#include "core/scene/Manager.h"

/// Profiles of players who are no friends: whoever else sits in a room, or invites the player.
class StrangerUsersManager final : public Manager<StrangerUsersManager> {
public:
    /// Null while nothing is known.
    const UserData* GetDataForUser(const std::string& userId) const;
    /// Those of whom the game knows nothing yet: neither friends, nor the player, nor here.
    std::vector<std::string> GetUsersWithMissingDetails(const std::vector<std::string>& userIds) const;
    /// One after the other. `onReady` runs once after the last one, also when some can't be had; the next call replaces an unfinished one.
    void RequestDetailsForUsers(const std::vector<std::string>& userIds, std::function<void()> onReady = {});

private:
    Routine AskOneByOne(std::vector<std::string> userIds, std::function<void()> onReady);

    std::map<std::string, UserData> usersById;
    RoutineHandle asking;
};
