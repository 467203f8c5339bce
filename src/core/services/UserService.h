#pragma once

#include <memory>
#include <optional>
#include <string>

#include "core/services/ServiceProvider.h"
#include "engine/objects/Event.h"

namespace Corvalen::User {

class IUser {
public:
    virtual ~IUser() = default;
    virtual std::optional<std::string> UserId() const = 0;
};
using UserPointer = std::shared_ptr<IUser>;

class IUserService {
public:
    virtual ~IUserService() = default;
    /// Null while nobody is signed in.
    virtual UserPointer User() const = 0;
};

/// Holds the current user and tells when it changes.
class DefaultUserService final : public Asset, public IUserService, public Core::IServiceImplementation {
public:
    UserPointer User() const override { return user; }
    /// A user with the same id changes nothing: the old object stays.
    void SetUser(UserPointer newUser);
    void SetSelfAsImplementation() override;

private:
    UserPointer user;
};

/// The user for the in-house libraries.
class UserService {
public:
    using Provider = Core::ServiceProvider<IUserService, DefaultUserService>;

    static IUserService& Implementation() { return Provider::Implementation(); }
    static void SetImplementation(IUserService* value) { Provider::SetImplementation(value); }
    static UserPointer User() { return Implementation().User(); }

    /// From one user to the other, either may be null.
    static Event<UserPointer, UserPointer> UserWillUpdate;
    static Event<UserPointer, UserPointer> UserUpdated;
    static void SignalUserWillUpdate(const UserPointer& from, const UserPointer& to) { UserWillUpdate.Raise(from, to); }
    static void SignalUserUpdated(const UserPointer& from, const UserPointer& to) { UserUpdated.Raise(from, to); }
};

}  // namespace Corvalen::User
