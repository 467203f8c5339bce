#pragma once

#include <functional>
#include <map>

#include "core/scene/Manager.h"
#include "engine/device/SocialNetwork.h"
#include "engine/objects/Ref.h"
#include "menu/doors/Facebook.h"
#include "services/social/NetworkAnswers.h"

class Sprite;

/// The game's dealings with the social network, apart from signing in: what the player lets it see, whom he invites, what he shows.
class GolfFacebook final : public Manager<GolfFacebook>, public IFacebook {
public:
    std::string feedPageLink, feedLinkName, feedPictureLink;  // what posts lead to

    /// Of who has signed in there. Comes a moment after that.
    const UserDetails& Details() const { return details; }
    const std::string& TokenForBusiness() const { return tokenForBusiness; }

    /// Reads anew what the network knows of the player, and what he lets the game see.
    void RefreshPermissionsStatus();
    bool CheckPermission(const std::string& name) const override;
    void RequestPermission(const std::string& name) override;
    void InviteFriends() override;
    void AskForPendingApprequests() override;
    void DeleteApprequest(const std::string& requestId);

    /// The player's friends there who let the game see them; none without the permission.
    using FriendsById = std::map<std::string, FacebookUser>;
    void AskForFriends(std::function<void(const FriendsById&)> answered);
    /// By id; whoever's picture can't be had is missing.
    using Pictures = std::map<std::string, Ref<Sprite>>;
    void GetUsersListPictures(const std::vector<std::string>& ids, std::function<void(const Pictures&)> answered);

    /// With whom it reached; nobody when the player thought better of it.
    using Sent = std::function<void(const std::vector<std::string>& recipients)>;
    void SendGiftFriends(const std::string& title, const std::string& text, std::vector<std::string> friends, Sent sent);
    void SendRequestGiftFriends(const std::string& title, const std::string& text, std::vector<std::string> friends, Sent sent);
    /// A post about the game. True when the player sent it.
    void Feed(const std::string& contentDescription, std::function<void(bool)> answered);

    /// So many were invited.
    Event<int> FriendsInvited;

    void OnWake() override;
    void OnPause(bool paused) override;

private:
    void ActivateApp();
    void ShowRequest(SocialNetwork::AppRequest request, Sent sent);
    void SendGift(SocialNetwork::AppRequest gift, std::vector<std::string> friends, Sent sent);

    UserDetails details;
    std::string tokenForBusiness;
    std::map<std::string, std::string> permissionsStatus;
    bool hasToActivateApp = true;  // once for each time that the game comes to the front
};
