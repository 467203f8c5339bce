#pragma once

#include "GameOfTest.h"
#include "customization/Wardrobe.h"
#include "notices/NotificationsManager.h"
#include "protocol/Friends.h"
#include "social/friends/FriendsManager.h"
#include "social/gifts/GolfGifts.h"

/// A player who has signed in, with friends. The test is the server.
class SocialWorld : public Wardrobe {
public:
    SocialWorld() {
        player->LoginData.realm = golf::create_session::facebook;
        state.user_id = "me";
        player->CoreDetails = std::make_shared<CoreUserDetails>("me", "Me", 0);
        SceneObject& social = SceneObject::Create("Social");
        friends = &social.Add<FriendsManager>();
        gifts = &social.Add<GolfGifts>();
        SceneObject::Create("Game").Add<GameOfTest>();
        RunFrame();
    }

    static golf::friend_info Friend(const std::string& id, const std::string& name, bool isOnline = false) {
        golf::friend_info info;
        info.user_id = id;
        info.display_name = name;
        info.level = 3;
        info.country_code = "DE";
        info.challengeable = true;
        info.is_online = isOnline;
        return info;
    }

    Ref<FriendsManager> friends;
    Ref<GolfGifts> gifts;
};
