#include "social/friends/UIFriendsSection.h"

#include "config/ConfigurationHandlers.h"
#include "config/GeneralValues.h"
#include "config/handlers/SocialConfigurationHandler.h"
#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "engine/device/OutsideApps.h"
#include "menu/doors/Facebook.h"
#include "social/friends/FriendsManager.h"
#include "ui/GameSounds.h"
#include "ui/popups/UIBalloon.h"
#include "ui/screens/UIManager.h"

REGISTER(UIFriendsSection) {
    FIELDS(search, friendScroller, LoadingFillScroller, noFriendsRoot, tfNoFriends, tfInviteReward, btWhatsapp);
    METHODS(Signal_OnFacebookRelease, Signal_OnWhatsappInviteRelease);
}

static constexpr const char* messenger = "com.whatsapp";

void UIFriendsSection::OnEnable() {
    FriendsManager& friends = *FriendsManager::Instance();
    friends.RefreshRecentlyOnlineTimeRecords();
    friends.ListReceived.WhileActive(this, &UIFriendsSection::Fill);
    friends.FriendChanged.WhileActive(this, &UIFriendsSection::UpdateFriendStatus);
    search->Changed.Once(this, &UIFriendsSection::Fill);
    search->Reset();
    const std::string reward = KDT::Core::StringUtils::FormatGroupSeparator(GeneralValues::GetFacebookReferralRewardCoins());
    btWhatsapp->Get<ButtonLook>()->SetLook(OutsideApps::IsInstalled(messenger) ? "green" : "grey");
    tfInviteReward->SetRichText(Translation::Text("friends_invite_reward_facebook", {{"$", reward + "<sprite name=\"icon_coin\">"}}));
    Fill();
}

void UIFriendsSection::OnDisable() {
    faces.reset();
}

void UIFriendsSection::Fill() {
    filling.Stop();
    filling = Start(FillWhenListIsThere());
}

Routine UIFriendsSection::FillWhenListIsThere() {
    const FriendsManager& friends = *FriendsManager::Instance();
    LoadingFillScroller->SetActive(true);
    while (friends.IsWaitingForResponse()) co_await NextFrame();
    faces.reset();
    faces = std::make_shared<MoreFaces>();

    std::vector<UIFriendData> entries;
    for (const std::shared_ptr<FriendData>& one : friends.SortFriendsList())
        if (one->CoreDetails.DisplayNameContains(search->Wanted())) entries.push_back({one});
    noFriendsRoot->SetActive(entries.empty());
    tfNoFriends->SetKey(search->Wanted().empty() ? "social_page_no_fiends" : "gifting_no_friends_found");
    friendScroller->Data.ResetItems(std::move(entries));
    LoadingFillScroller->SetActive(false);
}

// Inviting others

void UIFriendsSection::Signal_OnFacebookRelease() {
    GameSounds::Play("click");
    if (IFacebook* network = RoomAbove<IFacebook>()) network->InviteFriends();
}

void UIFriendsSection::Signal_OnWhatsappInviteRelease() {
    if (!OutsideApps::IsInstalled(messenger)) {
        const Vector3 place = btWhatsapp->Object().Position();
        UIManager::Instance->Get<UIBalloon>()->Setup("friends_invite_whatsapp_install", {place.x, place.y});
        UIManager::Instance->Show<UIBalloon>();
        return;
    }
    const std::string link =
        ConfigurationHandlers::Current().SocialConfigHandler->GetStringValue("whatsappUrl", "https://play.example.com/golf");
    if (OutsideApps::SendText(messenger, Translation::Text("whatsapp_text") + " " + link)) MessengerOpened.Raise();
}
