#pragma once

#include "engine/canvas/Button.h"
#include "social/friends/MoreFaces.h"
#include "social/friends/SearchField.h"
#include "social/friends/UIFriendItem.h"

/// The friends on the social page: who is here comes first, the rest can be looked for, and others invited.
class UIFriendsSection final : public Component {
public:
    Ref<SearchField> search;
    Ref<FriendsListAdapter> friendScroller;
    Ref<SceneObject> LoadingFillScroller, noFriendsRoot;
    Ref<Text> tfNoFriends, tfInviteReward;
    Ref<Button> btWhatsapp;

    static inline Event<> MessengerOpened;  // with an invitation

    void Signal_OnFacebookRelease();
    void Signal_OnWhatsappInviteRelease();

    void OnEnable() override;
    void OnDisable() override;

private:
    void Fill();
    Routine FillWhenListIsThere();
    void UpdateFriendStatus(const FriendData& someone) { friendScroller->UpdateFriendStatus(someone); }

    std::shared_ptr<MoreFaces> faces;
    RoutineHandle filling;
};
