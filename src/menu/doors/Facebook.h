#pragma once

#include <string>
#include <vector>

#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"

/// What the player lets the game know of the social network, and what the game asks of it.
class IFacebook {
public:
    virtual ~IFacebook() = default;
    virtual bool CheckPermission(const std::string& name) const = 0;
    /// Asks the player for it.
    virtual void RequestPermission(const std::string& name) = 0;
    /// The address of somebody's picture there.
    virtual std::string PictureUrl(const std::string& /*id*/, int /*size*/) const { return ""; }
    /// The network's dialogue, in which the player chooses whom to bring into the game.
    virtual void InviteFriends() {}
    /// Looks for invitations that were answered; see InvitesAnswered.
    virtual void AskForPendingApprequests() {}

    /// With the ids of the requests.
    Event<const std::vector<std::string>&> InvitesAnswered;
};
