#include "social/friends/UIFriendButtons.h"

#include "social/rooms/FriendsChallenges.h"
#include "social/rooms/UIRoomPage.h"
#include "ui/GameSounds.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/screens/UIManager.h"

REGISTER(UIFriendButtons) {
    FIELDS(btGift, btChallenge, tfChallenge, btChallengeNotChallengeable, giftSentFx, placement);
    METHODS(Signal_OnSendGiftRelease, Signal_OnChallengeRelease, Signal_OnNotChallengeableRelease);
}

void UIFriendButtons::Setup(const std::shared_ptr<FriendData>& shown) {
    someone = shown;
    const FriendStatusDetails& status = someone->StatusDetails;
    btChallenge->Object().SetActive(status.IsChallengable);
    btChallengeNotChallengeable->SetActive(!status.IsChallengable);
    const FriendsChallenges& rooms = *FriendsChallenges::Instance();
    const bool canChallenge = status.IsInSameDataCenter && rooms.CanInteractWithFriend(someone->CoreDetails.Id);
    btChallenge->SetInteractable(canChallenge);
    tfChallenge->SetKey(!canChallenge                                ? "friends_button_sent"
                        : rooms.CanTryToJoinIntoFriendRoom(*someone) ? "friends_challenge_join"
                                                                     : "friends_challenge");
    if (giftSentFx) giftSentFx->SetActive(false);
    SetGiftButton();
}

void UIFriendButtons::SetGiftButton() {
    const GolfGifts* gifts = GolfGifts::Instance();
    btGift->SetInteractable(someone->StatusDetails.IsInSameDataCenter && gifts && gifts->CanSendGiftToUser(someone->CoreDetails.Id));
}

void UIFriendButtons::Signal_OnSendGiftRelease() {
    GolfGifts& gifts = *GolfGifts::Instance();
    gifts.OnGiftFlowEnd.WhileActive(this, &UIFriendButtons::OnGiftFlowEnd);
    gifts.SendGifts({someone->CoreDetails.Id});
}

void UIFriendButtons::OnGiftFlowEnd(const GolfGifts::Outcome& outcome) {
    GolfGifts::Instance()->OnGiftFlowEnd.RemoveAll(this);
    if (giftSentFx) giftSentFx->SetActive(outcome.success);
    SetGiftButton();
}

void UIFriendButtons::Signal_OnChallengeRelease() {
    FriendsChallenges& rooms = *FriendsChallenges::Instance();
    if (rooms.CanTryToJoinIntoFriendRoom(*someone)) {
        GameSounds::Play("click");
        JoinAttempted.Raise(placement, someone->StatusDetails.roomDetails->RoomId);
        return rooms.TryToJoinIntoFriendRoom(*someone);
    }
    GameSounds::Play("menu_selected_opponent");
    Challenged.Raise(placement, rooms.RoomId());
    rooms.Challenge({someone->CoreDetails.Id});
    UIManager::Instance->Show<UIRoomPage>();
}

void UIFriendButtons::Signal_OnNotChallengeableRelease() {
    UIFeedbackMessage::Say("friend_not_challengeable_descr");
}
