#include "social/incentives/UIFacebookInviteRewardPopup.h"

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "menu/CollectCurrency.h"
#include "social/rooms/FriendsChallenges.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UIFacebookInviteRewardPopup, UIPopup) {
    FIELDS(TfDescr, TfAmount, TfChallenge, IconProduct, CollectBtn, ChallengeBtn, collectFx);
    METHODS(Signal_OnCollectRelease, Signal_OnChallengeRelease);
}

static const ReferralPrize& Prize() {
    return PlayerData::Instance()->FacebookReferralPrize;
}

void UIFacebookInviteRewardPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    reward = std::make_shared<Earning>(ProductIdsMapper::SoftCurrency, Prize().TotalReward);
    newFriends.clear();
    for (const ReferralPrize::RewardInfo& info : Prize().RewardInfos) newFriends.push_back(info.UserDetails.Id);
    TfDescr->SetText(Description());
    TfAmount->SetText(KDT::Core::StringUtils::FormatGroupSeparator(Prize().TotalReward) + " " + Translation::Text("menu_coins"));
    TfChallenge->SetKey(Prize().RewardInfos.size() > 1 ? "friends_invite_reward_multiple_challenge"
                                                       : "friends_invite_reward_single_challenge");
    CollectBtn->SetActive(true);
    ChallengeBtn->SetActive(false);
    collectFx->SetActive(false);
}

std::string UIFacebookInviteRewardPopup::Description() const {
    const std::vector<ReferralPrize::RewardInfo>& friends = Prize().RewardInfos;
    if (friends.empty()) return {};
    const std::string& first = friends[0].UserDetails.DisplayName;
    if (friends.size() == 1) return Translation::Text("friends_invite_reward_single_firned", {{"$n", first}});
    if (friends.size() == 2)
        return Translation::Text("friends_invite_reward_two_friends", {{"$n1", first}, {"$n2", friends[1].UserDetails.DisplayName}});
    return Translation::Text("friends_invite_reward_multiple_friends", {{"$n", first}, {"$q", std::to_string(friends.size() - 1)}});
}

void UIFacebookInviteRewardPopup::InvokeHideStart() {
    reward->Credit();
    UIPopup::InvokeHideStart();
}

void UIFacebookInviteRewardPopup::Signal_OnCollectRelease() {
    if (IsAnimating() || !CollectBtn->IsActiveSelf()) return;
    CollectBtn->SetActive(false);
    collectFx->SetActive(true);
    CollectCurrency(*reward, IconProduct->Position());
    Start(OfferChallenge());
}

Routine UIFacebookInviteRewardPopup::OfferChallenge() {
    constexpr float untilCoinsFly = 0.8f;
    co_await Seconds(untilCoinsFly);
    ChallengeBtn->SetActive(true);
}

void UIFacebookInviteRewardPopup::Signal_OnChallengeRelease() {
    if (IsAnimating()) return;
    GameSounds::Play("click");
    FriendsChallenges::Instance()->ChallengeFriendsOnline(newFriends);
}

void UIFacebookInviteRewardPopup::OnBackButton() {
    CollectBtn->IsActiveSelf() ? Signal_OnCollectRelease() : UIPopup::OnBackButton();
}
