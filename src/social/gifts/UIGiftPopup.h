#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "social/friends/MoreFaces.h"
#include "social/friends/SearchField.h"
#include "social/gifts/GolfGifts.h"
#include "ui/screens/UIObject.h"
#include "ui/scrolling/ListAdapter.h"

/// A friend to tick.
class UISendGiftItem final : public Component {
public:
    Ref<Text> tfUserName;
    Ref<Toggle> check;
    Ref<SceneObject> friendUnavailableBtn;

    void Setup(const std::shared_ptr<FriendData>& someone);

    void Signal_OnSwitch(bool on);
    void Signal_OnFriendUnavailableRelease();

private:
    std::string userId;
};

/// Two of them side by side; the second place may be empty.
using FriendCouple = std::array<std::shared_ptr<FriendData>, 2>;
class UISendGiftCoupleItem final : public Component {
public:
    Ref<UISendGiftItem> FriendInviteItem1, FriendInviteItem2;
    void Setup(const FriendCouple& friends);
};
class FriendCouplesAdapter final : public ListOfRows<UISendGiftCoupleItem, FriendCouple> {};

/// Whom the player sends coins to, or asks for some: everybody who can get something today is ticked.
class UIGiftPopup final : public UIPopup {
public:
    Ref<Text> tfTitle;
    Ref<Button> btSend, btRequest;
    Ref<SceneObject> btInvite, noResultsGo, selectAllRoot, LoadingFillScroller;
    Ref<Text> tfNoResults;
    Ref<Toggle> selectAllCheck;
    Ref<SearchField> search;
    Ref<FriendCouplesAdapter> scroller;

    /// Before it is shown: sends, or asks.
    void Setup(bool isSend);
    /// Somebody can get a gift today.
    static bool AreThereFriendsToSendCoins();

    bool IsSelected(const std::string& userId) const;
    void OnFriendCheckChanged(const std::string& userId, bool on);

    void Signal_OnSelectAllSwitch(bool on);
    void Signal_OnSendRequestRelease();
    void Signal_OnInviteFriendsRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override;

private:
    void Fill();
    Routine FillWhenListIsThere();
    /// Who can get something now, or be asked; those without an account are shown, too.
    UserFriends::Friends Eligible() const;
    void ShowButtons();
    void OnGiftFlowEnd(const GolfGifts::Outcome& outcome);

    bool isSend = true;
    std::map<std::string, bool> selection;  // by friend; what the player unticks stays so
    std::vector<std::string> listed;        // whom the list shows, and who can be ticked
    std::shared_ptr<MoreFaces> faces;
    RoutineHandle filling;
};
