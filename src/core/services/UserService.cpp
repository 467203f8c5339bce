#include "core/services/UserService.h"

#include "engine/objects/TypeInfo.h"

using Corvalen::User::DefaultUserService;

REGISTER(DefaultUserService) {}

namespace Corvalen::User {

Event<UserPointer, UserPointer> UserService::UserWillUpdate;
Event<UserPointer, UserPointer> UserService::UserUpdated;

namespace {
std::optional<std::string> IdOf(const UserPointer& user) {
    return user ? user->UserId() : std::nullopt;
}
}  // namespace

void DefaultUserService::SetUser(UserPointer newUser) {
    if (IdOf(user) == IdOf(newUser)) return;
    UserPointer previous = user;
    UserService::SignalUserWillUpdate(previous, newUser);
    user = newUser;
    UserService::SignalUserUpdated(previous, newUser);
}

void DefaultUserService::SetSelfAsImplementation() {
    UserService::SetImplementation(this);
}

}  // namespace Corvalen::User
