#pragma once

#include <functional>
#include <map>

#include "core/scene/Manager.h"
#include "core/visual/SpritesCacheController.h"
#include "engine/device/SocialNetwork.h"
#include "engine/objects/Ref.h"
#include "menu/doors/Facebook.h"
#include "services/social/NetworkAnswers.h"

/// How many pictures of people are kept; 0 for as many as come.
struct InitializationOptions {
    int friendsSpritesCacheSize = 0, otherUsersSpritesCacheSize = 0;
};

/// What isn't asked of the network when somebody has signed in there.
struct LoginOptions {
    bool skipUserData = false, skipUserPicture = true, skipFriends = true, skipTokenForBusiness = false;
};

/// The game's dealings with the social network, apart from signing in: what the player lets it see, whom he invites, what he shows.
class GolfFacebook final : public Manager<GolfFacebook>, public IFacebook {
public:
    std::string feedPageLink, feedLinkName, feedPictureLink;  // what posts lead to

    void InitFacebook(const InitializationOptions& options = {});
    void SetLoginOptions(const LoginOptions& options) { loginOptions = options; }

    /// Of who has signed in there. Comes a moment after that.
    const UserDetails& Details() const { return details; }
    const std::string& TokenForBusiness() const { return tokenForBusiness; }

    /// Reads anew what he lets the game see.
    void RefreshPermissionsStatus();
    bool CheckPermission(const std::string& name) const override;
    void RequestPermission(const std::string& name) override;
    /// Whom he could invite the network tells nobody: he chooses in its own dialogue.
    void InviteFriends() override;
    void AskForPendingApprequests() override;
    void AskForPendingApprequests(std::function<void(const FacebookAppRequestResponse&)> answered);
    void DeleteApprequest(const std::string& requestId);

    /// The player's friends there who let the game see them; none without the permission.
    using FriendsById = std::map<std::string, FacebookUser>;
    void AskForFriends(std::function<void(const FriendsById&)> answered);
    /// As they were told last.
    const FriendsById& Friends() const { return friendsById; }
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
    void GetLoggedInUserData();
    void ForgetPerson();
    void GetPicture(const std::string& id, std::function<void(Sprite*)> answered);
    void ShowRequest(SocialNetwork::AppRequest request, Sent sent);
    void SendGift(SocialNetwork::AppRequest gift, std::vector<std::string> friends, Sent sent);

    LoginOptions loginOptions;
    UserDetails details;
    FriendsById friendsById;
    std::shared_ptr<SpritesCacheController> friendsPictures, othersPictures;
    std::string tokenForBusiness;
    std::map<std::string, std::string> permissionsStatus;
    bool hasToActivateApp = true;  // once for each time that the game comes to the front
};
