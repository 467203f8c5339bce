#pragma once

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "social/friends/UIFriendButtons.h"
#include "ui/scrolling/ListAdapter.h"

/// A friend in a list: who it is, whether he is here, and what can be done with him. A tap opens the profile.
class UIFriendItem final : public Component {
public:
    Ref<Text> tfUserName, tfExpStarsValue, tfRankName, tfTotalWinning, tfOnlineStatus;
    Ref<ImageView> flagIcon;
    Ref<SceneObject> onlineStatusObj;
    Ref<UIFriendButtons> buttons;  // a list may do without them

    void Setup(const UIFriendData& entry);
    const std::shared_ptr<FriendData>& Friend() const { return someone; }

    void Signal_OnClickRelease();

    void OnEnable() override;

private:
    void ShowPresence();
    /// "12s ago" goes on.
    Routine KeepPresence();

    std::shared_ptr<FriendData> someone;
};

class FriendsListAdapter final : public ListOfRows<UIFriendItem, UIFriendData> {
public:
    /// Anew, if he is in sight.
    void UpdateFriendStatus(const FriendData& someone);
};
