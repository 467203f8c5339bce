#include "social/friends/UIFriendItem.h"

#include "config/player/PlayerData.h"
#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "menu/Menu.h"
#include "menu/UserPicture.h"
#include "menu/doors/Facebook.h"
#include "social/friends/FriendsManager.h"

REGISTER(UIFriendItem) {
    FIELDS(tfUserName, tfExpStarsValue, tfRankName, tfTotalWinning, tfOnlineStatus, flagIcon, onlineStatusObj, buttons);
    METHODS(Signal_OnClickRelease);
}
REGISTER(FriendsListAdapter, RecyclingList) {}

static std::string Winnings(uint64_t coins) {
    constexpr uint64_t longest = 9'999'998;
    using namespace KDT::Core::StringUtils;
    return coins > longest ? FormatShort(coins) : FormatGroupSeparator(coins);
}

/// Who doesn't play this game has his picture in the social network alone.
static std::string PictureInNetwork(const FriendData& someone) {
    const std::string& id = someone.StatusDetails.FacebookId;
    const IFacebook* network = RoomAbove<IFacebook>();
    return network && someone.CoreDetails.Id.empty() && !id.empty()
               ? network->PictureUrl(id, UserAvatar::GetTextureSize(UserAvatar::SizeTier::Small))
               : "";
}

void UIFriendItem::Setup(const UIFriendData& entry) {
    someone = entry.friendData;
    const CoreUserDetails& who = someone->CoreDetails;
    tfUserName->SetText(who.DisplayFirstName.empty() ? "username not found" : who.DisplayFirstName);
    tfExpStarsValue->SetText(std::to_string(someone->Level));
    if (tfRankName) tfRankName->SetText(PlayerData::BuildUserRank(someone->Level));
    tfTotalWinning->SetText(Winnings(someone->TotalWinnings));
    Sprite* flag = Sprite::Find(someone->CountryCode);
    flagIcon->SetSprite(flag ? flag : Sprite::Find("DEFAULT"));
    ShowFace(Object(), who, PictureInNetwork(*someone));
    ShowPresence();
    if (buttons) buttons->Setup(someone);
}

void UIFriendItem::OnEnable() {
    Start(KeepPresence());
}

Routine UIFriendItem::KeepPresence() {
    for (;; co_await RealSeconds(1))
        if (someone) ShowPresence();
}

void UIFriendItem::ShowPresence() {
    const bool isOnline = someone->StatusDetails.IsOnline;
    onlineStatusObj->SetActive(isOnline);
    tfOnlineStatus->SetText(isOnline ? Translation::Text("friend_online")
                                     : FriendsManager::Instance()->OnlineTimeRecords().BuildRecentlyOnlineText(someone->CoreDetails.Id));
}

void UIFriendItem::Signal_OnClickRelease() {
    Menu::OpenProfile(someone->CoreDetails.Id);
}

void FriendsListAdapter::UpdateFriendStatus(const FriendData& someone) {
    for (const Ref<UIFriendItem>& row : VisibleRows())
        if (row->Friend()->CoreDetails.Id == someone.CoreDetails.Id) row->Setup({row->Friend()});
}
