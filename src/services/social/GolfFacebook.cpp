#include "services/social/GolfFacebook.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/SocialConfigurationHandler.h"
#include "core/gameevents/AchievementEvent.h"
#include "core/gameevents/GolfGameEvents.h"
#include "core/text/Translation.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Json.h"
#include "engine/device/OutsideApps.h"
#include "engine/web/UrlText.h"
#include "net/heartbeat/OutsideScreen.h"
#include "net/login/IdSources.h"
#include "services/consents/GolfConsents.h"

REGISTER(GolfFacebook) {
    FIELDS(feedPageLink, feedLinkName, feedPictureLink);
}

namespace {

SocialNetwork& Network() {
    return Services::Get<SocialNetwork>();
}

/// What the network says about something; null when it doesn't.
void Read(const std::string& path, GolfFacebook& reader, std::function<void(const Json&)> take) {
    Network().Graph(path, "GET", [self = Ref<GolfFacebook>(&reader), take = std::move(take)](const SocialNetwork::GraphAnswer& answer) {
        if (self) take(answer.error.empty() ? Json::Parse(answer.text).value_or(Json()) : Json());
    });
}

}  // namespace

void GolfFacebook::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IFacebook>(this);
    GolfConsents::GetOrCreate(true)->Changed.Once(this, &GolfFacebook::ActivateApp);
    GolfZoLoginFlow::IdSources::Facebook::SignedIn.Once(this, &GolfFacebook::GetLoggedInUserData);
    GolfZoLoginFlow::IdSources::Facebook::SignedOut.Once(this, &GolfFacebook::ForgetPerson);
    InitFacebook();
}

/// Who signed in at an earlier start is known there again.
void GolfFacebook::InitFacebook(const InitializationOptions& options) {
    friends.pictures = std::make_shared<SpritesCacheController>(options.friendsSpritesCacheSize);
    invitableFriends.pictures = std::make_shared<SpritesCacheController>(options.invitableFriendsSpritesCacheSize);
    others.pictures = std::make_shared<SpritesCacheController>(options.otherUsersSpritesCacheSize);
    Network().Initialize([self = Ref<GolfFacebook>(this)] {
        if (self && Network().IsLoggedIn()) self->GetLoggedInUserData();
    });
}

/// The network counts sessions of the game. It hears of none before the player was asked.
void GolfFacebook::ActivateApp() {
    if (hasToActivateApp && GolfConsents::Instance()->MayReport() && std::exchange(hasToActivateApp, false)) Network().ActivateApp();
}

void GolfFacebook::OnPause(bool paused) {
    if (paused) hasToActivateApp = true;
    if (!paused) ActivateApp();
}

// Who has signed in

void GolfFacebook::GetLoggedInUserData() {
    if (!loginOptions.skipUserData)
        Read("/me?fields=id,name,email", *this, [this](const Json& me) {
            const Ref<Sprite> picture = details.Picture;
            details = NetworkAnswers::ApiMe(me);
            details.Picture = picture;
        });
    if (!loginOptions.skipUserPicture) GetPicture(Network().UserId(), [this](Sprite* picture) { details.Picture = picture; });
    if (!loginOptions.skipFriends) AskForFriends({});
    if (!loginOptions.skipInvitableFriends)
        AskForInvitableFriends([this](const FacebookUsers& people) {
            if (loginOptions.skipInvitableFriendsPictures) return;
            for (const auto& [id, one] : people) GetPicture(id, [](Sprite*) {});
        });
    RefreshPermissionsStatus();
    if (!loginOptions.skipTokenForBusiness)
        Read("me?fields=token_for_business", *this, [this](const Json& me) { tokenForBusiness = me["token_for_business"].AsText(); });
}

void GolfFacebook::ForgetPerson() {
    details = {};
    tokenForBusiness.clear();
    permissionsStatus.clear();
    for (Circle* people : {&friends, &invitableFriends}) {
        for (const auto& [id, one] : std::exchange(people->byId, {})) people->pictures->Cache.Remove(one.PictureUrl);
        people->pictures->Cache.ClearCache();
    }
}

// What the player lets the game see

void GolfFacebook::RefreshPermissionsStatus() {
    Read("/me/permissions", *this, [this](const Json& answer) { permissionsStatus = NetworkAnswers::ApiPermissions(answer); });
}

bool GolfFacebook::CheckPermission(const std::string& name) const {
    const auto found = permissionsStatus.find(name);
    return found != permissionsStatus.end() && found->second != "declined" && found->second != "expired";
}

void GolfFacebook::RequestPermission(const std::string& name) {
    const std::string allow = Translation::Text("facebook_friends_permission_popup_ok");
    NativeDialog::Show({.title = Translation::Text("facebook_friends_permission_popup_title"),
                        .message = Translation::Text("facebook_friends_permission_popup_text"),
                        .buttons = {Translation::Text("facebook_friends_permission_popup_cancel"), allow},
                        .pausesGame = false},
                       [self = Ref<GolfFacebook>(this), allow, name](const std::string& answer) {
                           if (!self || answer != allow) return;
                           Network().LogIn({name}, [self, covered = std::make_shared<OutsideScreen>()](const SocialNetwork::LoginAnswer&) {
                               if (self) self->RefreshPermissionsStatus();
                           });
                       });
}

// What he sends to others

/// Requests come from somebody: without a sign-in nothing is shown.
void GolfFacebook::ShowRequest(SocialNetwork::AppRequest request, Sent sent) {
    if (!Network().IsLoggedIn()) return sent({});
    Network().ShowAppRequest(std::move(request), [self = Ref<GolfFacebook>(this), sent = std::move(sent),
                                                  covered = std::make_shared<OutsideScreen>()](SocialNetwork::AppRequestAnswer answer) {
        if (!self) return;
        const bool isSent = !answer.cancelled && answer.error.empty() && !answer.requestId.empty();
        std::erase(answer.recipients, "");
        sent(isSent ? answer.recipients : std::vector<std::string>());
    });
}

void GolfFacebook::InviteFriends() {
    ShowRequest({.title = Translation::Text("facebook_invite_title"),
                 .message = Translation::Text("facebook_invite_msg"),
                 .data = APPREQUEST_DATA_INVITE,
                 .filters = {"app_non_users"}},
                [this](const std::vector<std::string>& recipients) {
                    const int invited = static_cast<int>(recipients.size());
                    if (invited == 0) return;
                    AchievementEvent.Raise("invite", {{"friendsCount", invited}});
                    ZOGameEvents::GameEventsSystem::TriggerGameEvent<invite_friend_evt>({{"friendsCount", invited}});
                    FriendsInvited.Raise(invited);
                });
}

void GolfFacebook::SendGiftFriends(const std::string& title, const std::string& text, std::vector<std::string> friends, Sent sent) {
    SendGift({.title = title, .message = text, .data = APPREQUEST_DATA_GIFT, .action = SocialNetwork::RequestAction::Send},
             std::move(friends), std::move(sent));
}

void GolfFacebook::SendRequestGiftFriends(const std::string& title, const std::string& text, std::vector<std::string> friends, Sent sent) {
    SendGift({.title = title, .message = text, .data = APPREQUEST_DATA_GIFT_REQUEST, .action = SocialNetwork::RequestAction::AskFor},
             std::move(friends), std::move(sent));
}

void GolfFacebook::SendGift(SocialNetwork::AppRequest gift, std::vector<std::string> friends, Sent sent) {
    if (friends.empty()) return sent({});  // the network would let the player choose anybody
    gift.objectId = ConfigurationHandlers::Current().SocialConfigHandler->CurrentGiftingConfigData.ObjectId;
    gift.recipients = std::move(friends);
    ShowRequest(std::move(gift), std::move(sent));
}

void GolfFacebook::Feed(const std::string& contentDescription, std::function<void(bool)> answered) {
    const bool leadsSomewhere = !feedPageLink.empty() && !feedLinkName.empty() && !feedPictureLink.empty();
    if (!leadsSomewhere || !Network().IsLoggedIn()) return answered(false);
    Network().Feed({feedPageLink, feedLinkName, contentDescription, feedPictureLink},
                   [answered = std::move(answered), covered = std::make_shared<OutsideScreen>()](bool isSent) { answered(isSent); });
}

// What others sent him

void GolfFacebook::AskForPendingApprequests() {
    AskForPendingApprequests([this](const FacebookAppRequestResponse& pending) { InvitesAnswered.Raise(pending.invites); });
}

void GolfFacebook::AskForPendingApprequests(std::function<void(const FacebookAppRequestResponse&)> answered) {
    constexpr const char* requests = "/me/apprequests?fields=action_type,object,application,created_time,data,from,id,message,to";
    if (!Network().IsLoggedIn()) return answered({});
    Read(requests, *this, [answered = std::move(answered)](const Json& answer) { answered(NetworkAnswers::AppRequestsResponse(answer)); });
}

void GolfFacebook::DeleteApprequest(const std::string& requestId) {
    if (Network().IsLoggedIn()) Network().Graph("/" + UrlEscaped(requestId), "DELETE", {});
}

// His friends

static constexpr int friendPictureSize = 128;  // pixels

void GolfFacebook::AskForFriends(std::function<void(const FacebookUsers&)> answered) {
    AskFor(friends, "/me/friends", std::move(answered));
}

void GolfFacebook::AskForInvitableFriends(std::function<void(const FacebookUsers&)> answered) {
    AskFor(invitableFriends, "/me/invitable_friends", std::move(answered));
}

void GolfFacebook::AskFor(Circle& people, const std::string& path, std::function<void(const FacebookUsers&)> answered) {
    Read(path, *this, [&people, answered = std::move(answered)](const Json& answer) {
        people.byId = NetworkAnswers::ApiFriends(answer, friendPictureSize);
        if (answered) answered(people.byId);
    });
}

void GolfFacebook::GetUsersListPictures(const std::vector<std::string>& ids, std::function<void(const Pictures&)> answered) {
    struct Album {
        size_t missing;
        Pictures pictures;
    };
    if (ids.empty()) return answered({});
    const auto album = std::make_shared<Album>(ids.size());
    for (const std::string& id : ids)
        GetPicture(id, [=](Sprite* picture) {
            if (picture) album->pictures[id] = picture;
            if (--album->missing == 0) answered(album->pictures);
        });
}

void GolfFacebook::GetPicture(const std::string& id, std::function<void(Sprite*)> answered) {
    Circle& people = friends.byId.contains(id) ? friends : invitableFriends.byId.contains(id) ? invitableFriends : others;
    const auto take = [self = Ref<GolfFacebook>(this), &people, id, answered](Sprite* picture, const std::string&) {
        if (!self) return;
        if (const auto one = people.byId.find(id); one != people.byId.end()) one->second.Picture = picture;
        answered(picture);
    };
    people.pictures->Get(NetworkAnswers::GetGraphApiPictureUrl(id, friendPictureSize), take,
                         [take](const std::string& url) { take(nullptr, url); });
}
