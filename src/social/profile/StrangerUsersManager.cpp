#include "social/profile/StrangerUsersManager.h"

#include "core/time/TimeManager.h"
#include "net/login/OnGetUserInfo.h"
#include "protocol/Profile.h"
#include "social/friends/FriendsManager.h"

REGISTER(StrangerUsersManager) {}

const UserData* StrangerUsersManager::GetDataForUser(const std::string& userId) const {
    const auto found = usersById.find(userId);
    return found == usersById.end() ? nullptr : &found->second;
}

std::vector<std::string> StrangerUsersManager::GetUsersWithMissingDetails(const std::vector<std::string>& userIds) const {
    std::vector<std::string> missing;
    for (const std::string& id : userIds)
        if (!id.empty() && !FriendsManager::DetailsOf(id)) missing.push_back(id);
    return missing;
}

void StrangerUsersManager::RequestDetailsForUsers(const std::vector<std::string>& userIds, std::function<void()> onReady) {
    asking.Stop();
    asking = Start(AskOneByOne(userIds, std::move(onReady)));
}

Routine StrangerUsersManager::AskOneByOne(std::vector<std::string> userIds, std::function<void()> onReady) {
    constexpr double patience = 5;  // seconds for each
    for (const std::string& id : userIds) {
        auto isAnswered = std::make_shared<bool>(false);
        OnGetUserInfo::SendUserInfoRequest(id, [self = Ref<StrangerUsersManager>(this), isAnswered](const golf::user_data& profile) {
            if (self) self->usersById.insert_or_assign(profile.user_id, UserData(profile));
            *isAnswered = true;
        });
        const double end = TimeManager::time() + patience;
        while (!*isAnswered && TimeManager::time() < end) co_await NextFrame();
    }
    if (onReady) onReady();
}
