#include "social/rooms/UIPlayerInfoItem.h"

#include <tuple>

#include "config/player/PlayerData.h"
#include "gameplay/match/Match.h"
#include "net/GameStatus.h"
#include "social/friends/FriendsManager.h"

REGISTER(UIPlayerInfoItem) {
    FIELDS(seat, emptyRoot, waiting, hostMark, matchInProgress, own, tfOrderNumber, tfUserName, tfState, tfChallenge, inviteUserButton,
           result, chatRoot, canvasRoot);
}

/// Results by rank, then the host, the player, and the others.
bool UIPlayerInfoItem::Data::CompareDataSorting(const Data& a, const Data& b) {
    const auto order = [](const Data& data) {
        const bool hasResult = data.State == Status::Reward;
        return std::tuple(data.State, hasResult ? data.Result.rank->rank : 0, !data.IsHost, !data.IsThePlayer, data.UserName);
    };
    return order(a) < order(b);
}

void UIPlayerInfoItem::Setup(int idx, const Data& data, bool mayInvite) {
    playerData = data;
    const bool hasResult = data.State == Status::Reward, isFree = data.State == Status::Empty, isInvited = data.State == Status::Invited;
    result->Object().SetActive(hasResult);
    emptyRoot->SetActive(isFree);
    seat->SetActive(!hasResult && !isFree);
    hostMark->SetActive(data.IsHost && !isFree);
    chatRoot->ClearChat();
    const CoreUserDetails* details = FriendsManager::DetailsOf(data.UserId);
    const CoreUserDetails who = details ? *details : CoreUserDetails(data.UserId, data.UserName, 0);
    if (isFree) {
        inviteUserButton->SetInteractable(mayInvite);
        return tfChallenge->SetActive(mayInvite);
    }
    if (hasResult) {
        const bool isRush = GameStatus::Instance()->SelectedGameplayType == GameplayTypes::rush;
        result->Setup(data.Result, data.IsThePlayer, isRush, Match::Instance()->IsInMatchWithShootout());
        return ShowFace(result->Object(), who);
    }
    tfOrderNumber->SetText(std::to_string(idx));
    tfUserName->SetText(data.UserName);
    tfState->Object().SetActive(data.IsHost || isInvited);
    tfState->SetKey(isInvited ? "room_waiting" : "room_host");
    own->SetActive(data.IsThePlayer);
    waiting->SetActive(isInvited);
    matchInProgress->SetActive(false);
    ShowFace(*seat, who);
}

void UIPlayerInfoItem::ToggleMatchInProgress(bool on) {
    matchInProgress->SetActive(on && playerData.State == Status::Default);
}

void UIPlayerInfoItem::PlayRewardAnim() {
    if (playerData.State == Status::Reward) result->PlayAnim();
}
