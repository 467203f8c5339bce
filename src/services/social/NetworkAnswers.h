#pragma once

#include <map>
#include <string>
#include <vector>

#include "config/player/FriendData.h"
#include "engine/objects/Ref.h"

class Json;
class Sprite;

/// The player, as the social network knows him.
struct UserDetails {
    std::string Name = "unknown", Gender = "unknown", Birthday = "unknown", Email = "unknown";
    Ref<Sprite> Picture;
    std::map<std::string, int> AgeRange;  // "min", "max"

    std::string ToString() const;
};

struct FacebookUser {
    std::string Id, Name, PictureUrl;
    Ref<Sprite> Picture;  // once somebody has asked for it

    std::string ToString() const;
};

/// What others sent the player through the network, and he hasn't answered yet.
struct FacebookAppRequestResponse {
    std::vector<std::string> invites;  // ids of the requests
    std::vector<FacebookGiftObject> gifts, giftRequests;

    void AddInviteId(const std::string& id) { invites.push_back(id); }
    void AddGiftObject(const FacebookGiftObject& gift) { (gift.isGiftRequest ? giftRequests : gifts).push_back(gift); }
};

/// What requests are sent with, and known by when they arrive.
inline constexpr const char *APPREQUEST_DATA_INVITE = "invite", *APPREQUEST_DATA_GIFT = "gift",
                            *APPREQUEST_DATA_GIFT_REQUEST = "gift_request";

/// Reads the network's answers. A damaged one says nothing; of a list, whatever is whole counts.
namespace NetworkAnswers {

UserDetails ApiMe(const Json& answer);
std::map<std::string, FacebookUser> ApiFriends(const Json& answer, int pictureResolution);  // by id
std::map<std::string, std::string> ApiPermissions(const Json& answer);                      // status by permission
FacebookAppRequestResponse AppRequestsResponse(const Json& answer);

/// Of a square picture of somebody; `resolution` in pixels.
std::string GetGraphApiPictureUrl(const std::string& facebookId, int resolution);

}  // namespace NetworkAnswers
