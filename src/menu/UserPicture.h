#pragma once

#include <string>

#include "config/player/CoreUserDetails.h"
#include "config/player/UserAvatar.h"
#include "engine/objects/Component.h"

/// The face of any player, on an image: <UserPicture/>. Shows the usual one until the right one is there.
class UserPicture final : public Component {
public:
    UserAvatar::SizeTier size = UserAvatar::SizeTier::Small;
    Ref<SceneObject> loadingIcon;  // may be missing

    /// Nobody for an empty id, unless `url` has the picture. The same one again asks for nothing.
    void Show(const std::string& id, const std::string& url = "");

    void OnDisable() override { isShowing = false; }

private:
    void Ask();
    void OnPlayerAvatarReceived();
    /// Null: it can't be had at the moment.
    void Take(int request, Sprite* picture);
    Routine AskAgain();

    std::string userId, urlElsewhere;
    bool isShowing = false;
    int requests = 0, failures = 0;  // only the last request counts: a row of a list shows one player after the other
};

/// The face of a player somewhere in a row, popup or notice, in the frame that his collections brought. Who has no account here may have a
/// picture elsewhere.
void ShowFace(const SceneObject& below, const CoreUserDetails& who, const std::string& urlElsewhere = "");
