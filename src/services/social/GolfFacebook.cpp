#include "services/social/GolfFacebook.h"

#include <algorithm>

#include "config/texts/LocalizationManager.h"
#include "core/gameevents/AchievementEvent.h"
#include "core/gameevents/GolfGameEvents.h"
#include "engine/data/Json.h"
#include "engine/device/OutsideApps.h"
#include "engine/device/SocialNetwork.h"
#include "net/heartbeat/OutsideScreen.h"
#include "services/consents/GolfConsents.h"

REGISTER(GolfFacebook) {}

namespace {

SocialNetwork& Network() {
    return Services::Get<SocialNetwork>();
}

std::string Local(const char* key) {
    return LocalizationManager::GetLocaleString(key);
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
}

/// The network counts sessions of the game. It hears of none before the player was asked.
void GolfFacebook::ActivateApp() {
    if (hasToActivateApp && GolfConsents::Instance()->MayReport() && std::exchange(hasToActivateApp, false)) Network().ActivateApp();
}

void GolfFacebook::OnPause(bool paused) {
    if (paused) hasToActivateApp = true;
    if (!paused) ActivateApp();
}

// What the player lets the game see

void GolfFacebook::RefreshPermissionsStatus() {
    Read("/me/permissions", *this, [this](const Json& answer) {
        permissionsStatus.clear();
        for (const Json& one : answer["data"].Items())
            if (one["permission"].IsText() && one["status"].IsText()) permissionsStatus[one["permission"].AsText()] = one["status"].AsText();
    });
    Read("/me?fields=id,name,email", *this, [this](const Json& me) {
        const auto known = [&](const char* what) { return me[what].AsText().empty() ? "unknown" : me[what].AsText(); };
        details.Name = known("name");
        details.Email = known("email");
    });
    Read("me?fields=token_for_business", *this, [this](const Json& me) { details.TokenForBusiness = me["token_for_business"].AsText(); });
}

bool GolfFacebook::CheckPermission(const std::string& name) const {
    const auto found = permissionsStatus.find(name);
    return found != permissionsStatus.end() && found->second != "declined" && found->second != "expired";
}

void GolfFacebook::RequestPermission(const std::string& name) {
    const std::string allow = Local("facebook_friends_permission_popup_ok");
    NativeDialog::Show({.title = Local("facebook_friends_permission_popup_title"),
                        .message = Local("facebook_friends_permission_popup_text"),
                        .buttons = {Local("facebook_friends_permission_popup_cancel"), allow},
                        .pausesGame = false},
                       [self = Ref<GolfFacebook>(this), allow, name](const std::string& answer) {
                           if (!self || answer != allow) return;
                           Network().LogIn({name}, [self, covered = std::make_shared<OutsideScreen>()](const SocialNetwork::LoginAnswer&) {
                               if (self) self->RefreshPermissionsStatus();
                           });
                       });
}

// Invitations

void GolfFacebook::InviteFriends() {
    SocialNetwork::AppRequest invitation{
        .title = Local("facebook_invite_title"), .message = Local("facebook_invite_msg"), .data = "invite", .filters = {"app_non_users"}};
    Network().ShowAppRequest(std::move(invitation), [self = Ref<GolfFacebook>(this), covered = std::make_shared<OutsideScreen>()](
                                                        const SocialNetwork::AppRequestAnswer& answer) {
        const auto invited = static_cast<int>(std::ranges::count_if(answer.recipients, [](const std::string& id) { return !id.empty(); }));
        const bool isSent = !answer.cancelled && answer.error.empty() && !answer.requestId.empty() && invited > 0;
        if (!self || !isSent) return;
        AchievementEvent.Raise("invite", {{"friendsCount", invited}});
        ZOGameEvents::GameEventsSystem::TriggerGameEvent<invite_friend_evt>({{"friendsCount", invited}});
        self->FriendsInvited.Raise(invited);
    });
}

void GolfFacebook::AskForPendingApprequests() {
    constexpr const char* requests = "/me/apprequests?fields=action_type,object,application,created_time,data,from,id,message,to";
    Read(requests, *this, [this](const Json& answer) {
        std::vector<std::string> invitations;
        for (const Json& one : answer["data"].Items())
            if (one["data"].AsText() == "invite" && !one["id"].AsText().empty()) invitations.push_back(one["id"].AsText());
        InvitesAnswered.Raise(invitations);
    });
}
