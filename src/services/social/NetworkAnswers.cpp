#include "services/social/NetworkAnswers.h"

#include <optional>

#include "engine/canvas/Sprite.h"
#include "engine/data/Json.h"
#include "engine/data/Text.h"
#include "engine/device/SocialNetwork.h"
#include "engine/web/UrlText.h"

namespace {

/// Somebody whom the network doesn't show has no name.
bool IsWhole(const Json& user) {
    return !user.IsObject() || (user["id"].IsText() && user["name"].IsText());
}

std::optional<FacebookGiftObject> GiftIn(const Json& request) {
    const Json &from = request["from"], &to = request["to"];
    if (!request.Has("from") || !request.Has("to") || !IsWhole(from) || !IsWhole(to)) return std::nullopt;
    return FacebookGiftObject{.requestId = request["id"].AsText(),
                              .isGiftRequest = request["data"].AsText() == APPREQUEST_DATA_GIFT_REQUEST,
                              .fromUser = {from["id"].AsText(), from["name"].AsText()},
                              .toUser = {to["id"].AsText(), to["name"].AsText()}};
}

}  // namespace

std::string UserDetails::ToString() const {
    return Format("{}, Picture: {}, {}, {}, {}, AgeRange: {}", Name, Picture ? "True" : "False", Gender, Birthday, Email,
                  AgeRange.empty() ? "False" : "True");
}

std::string FacebookUser::ToString() const {
    return Format("Facebook User:\n\t - id: {}\n\t - name: {}\n\t - pictureUrl: {}\n\t - sprite: {}", Id, Name, PictureUrl,
                  Picture ? "Available" : "Not available");
}

UserDetails NetworkAnswers::ApiMe(const Json& answer) {
    UserDetails me;
    const auto read = [&](const char* member, std::string& text) {
        if (!answer[member].AsText().empty()) text = answer[member].AsText();
    };
    read("name", me.Name);
    read("gender", me.Gender);
    read("birthday", me.Birthday);
    read("email", me.Email);
    for (const Json::Member& limit : answer["age_range"].Members()) me.AgeRange[limit.name] = limit.value.AsInt();
    return me;
}

std::map<std::string, FacebookUser> NetworkAnswers::ApiFriends(const Json& answer, int pictureResolution) {
    std::map<std::string, FacebookUser> friends;
    for (const Json& one : answer["data"].Items()) {
        if (!one["id"].IsText() || !one["name"].IsText()) continue;
        const std::string& id = one["id"].AsText();
        friends[id] = {id, one["name"].AsText(), GetGraphApiPictureUrl(id, pictureResolution), {}};
    }
    return friends;
}

std::map<std::string, std::string> NetworkAnswers::ApiPermissions(const Json& answer) {
    std::map<std::string, std::string> permissions;
    for (const Json& one : answer["data"].Items())
        if (one["permission"].IsText() && one["status"].IsText()) permissions[one["permission"].AsText()] = one["status"].AsText();
    return permissions;
}

FacebookAppRequestResponse NetworkAnswers::AppRequestsResponse(const Json& answer) {
    FacebookAppRequestResponse pending;
    for (const Json& request : answer["data"].Items()) {
        const std::string &kind = request["data"].AsText(), &id = request["id"].AsText();
        if (id.empty()) continue;
        if (kind == APPREQUEST_DATA_INVITE) pending.AddInviteId(id);
        if (kind != APPREQUEST_DATA_GIFT && kind != APPREQUEST_DATA_GIFT_REQUEST) continue;
        if (const auto gift = GiftIn(request)) pending.AddGiftObject(*gift);
    }
    return pending;
}

std::string NetworkAnswers::GetGraphApiPictureUrl(const std::string& facebookId, int resolution) {
    return Format("{}/{}/picture?width={}&height={}", Services::Get<SocialNetwork>().GraphAddress(), UrlEscaped(facebookId), resolution,
                  resolution);
}
