#pragma once

#include "social/friends/MoreFaces.h"
#include "social/friends/UIFriendItem.h"
#include "ui/screens/UIObject.h"

/// The player's friends, to be invited into the room that he is in.
class UIInviteFriendsPopup final : public UIPopup {
public:
    Ref<FriendsListAdapter> friendScroller;
    Ref<SceneObject> loadingIcon;

    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    void Fill();
    Routine FillWhenListIsThere();
    void ShowAgain();
    void UpdateFriendStatus(const FriendData& someone) { friendScroller->UpdateFriendStatus(someone); }

    std::shared_ptr<MoreFaces> faces;
    RoutineHandle filling;
};
