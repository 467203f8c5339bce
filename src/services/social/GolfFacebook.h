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
    int friendsSpritesCacheSize = 0, invitableFriendsSpritesCacheSize = 0, otherUsersSpritesCacheSize = 0;
};

/// What isn't asked of the network when somebody has signed in there.
struct LoginOptions {
    bool skipUserData = false, skipUserPicture = true, skipFriends = true;
    bool skipInvitableFriends = true, skipInvitableFriendsPictures = true;
    bool skipTokenForBusiness = false;
};

/// The game's dealings with the social network, apart from signing in: what the player lets it see, whom he invites, what he shows.
class GolfFacebook final : public Manager<GolfFacebook>, public IFacebook {
public:
    std::string feedPageLink, feedLinkName, feedPictureLink;  // what posts lead to

    void InitFacebook(const InitializationOptions& options = {});
    void SetLoginOptions(const LoginOptions& options) { loginOptions = options; }

    /// Of who has signed in there. Comes a moment after that.
    const ::UserDetails& UserDetails() const { return details; }
    const std::string& TokenForBusiness() const { return tokenForBusiness; }

    /// Reads anew what he lets the game see.
    void RefreshPermissionsStatus();
    bool CheckPermission(const std::string& name) const override;
    void RequestPermission(const std::string& name) override;
    std::string PictureUrl(const std::string& id, int size) const override { return NetworkAnswers::GetGraphApiPictureUrl(id, size); }
    void InviteFriends() override;
    void AskForPendingApprequests() override;
    void AskForPendingApprequests(std::function<void(const FacebookAppRequestResponse&)> answered);
    void DeleteApprequest(const std::string& requestId);

    using FacebookUsers = std::map<std::string, FacebookUser>;  // by id
    /// The player's friends there who let the game see them; none without the permission.
    void AskForFriends(std::function<void(const FacebookUsers&)> answered);
    /// Those who don't play yet.
    void AskForInvitableFriends(std::function<void(const FacebookUsers&)> answered);
    // As they were told last
    const FacebookUsers& FriendsById() const { return friends.byId; }
    const FacebookUsers& InvitableFriendsById() const { return invitableFriends.byId; }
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
    struct Circle {
        FacebookUsers byId;
        std::shared_ptr<SpritesCacheController> pictures;
    };

    void ActivateApp();
    void GetLoggedInUserData();
    void ForgetPerson();
    void AskFor(Circle& people, const std::string& path, std::function<void(const FacebookUsers&)> answered);
    void GetPicture(const std::string& id, std::function<void(Sprite*)> answered);
    void ShowRequest(SocialNetwork::AppRequest request, Sent sent);
    void SendGift(SocialNetwork::AppRequest gift, std::vector<std::string> friends, Sent sent);

    LoginOptions loginOptions;
    ::UserDetails details;
    Circle friends, invitableFriends, others;  // nobody else is kept but by his picture
    std::string tokenForBusiness;
    std::map<std::string, std::string> permissionsStatus;
    bool hasToActivateApp = true;  // once for each time that the game comes to the front
};
