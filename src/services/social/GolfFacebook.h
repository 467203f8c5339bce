#pragma once

#include <map>

#include "core/scene/Manager.h"
#include "menu/doors/Facebook.h"

/// The game's dealings with the social network, apart from signing in: what the player lets it see, and whom he invites.
class GolfFacebook final : public Manager<GolfFacebook>, public IFacebook {
public:
    struct UserDetails {
        std::string Name = "unknown", Email = "unknown";
        std::string TokenForBusiness;
    };
    /// Of who has signed in there. Comes a moment after that.
    const UserDetails& Details() const { return details; }

    /// Reads anew what the network knows of the player, and what he lets the game see.
    void RefreshPermissionsStatus();
    bool CheckPermission(const std::string& name) const override;
    void RequestPermission(const std::string& name) override;
    void InviteFriends() override;
    void AskForPendingApprequests() override;

    /// So many were invited.
    Event<int> FriendsInvited;

    void OnWake() override;
    void OnPause(bool paused) override;

private:
    void ActivateApp();

    UserDetails details;
    std::map<std::string, std::string> permissionsStatus;
    bool hasToActivateApp = true;  // once for each time that the game comes to the front
};
