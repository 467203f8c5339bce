#pragma once

#include "config/player/FriendData.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "social/gifts/GolfGifts.h"

/// What the player can do with a friend, on every row that shows one: play together, and send a gift.
class UIFriendButtons final : public Component {
public:
    Ref<Button> btGift, btChallenge;
    Ref<Text> tfChallenge;
    Ref<SceneObject> btChallengeNotChallengeable;
    Ref<SceneObject> giftSentFx;  // plays by itself when it is shown
    std::string placement;        // where it stands: "social_page"

    // For reports: where the button stands, and the room that the friend is asked into (empty for a new one) or that the player wants to
    // join
    static inline Event<const std::string&, const std::string&> Challenged, JoinAttempted;

    void Setup(const std::shared_ptr<FriendData>& someone);

    void Signal_OnSendGiftRelease();
    void Signal_OnChallengeRelease();
    void Signal_OnNotChallengeableRelease();

private:
    void SetGiftButton();
    void OnGiftFlowEnd(const GolfGifts::Outcome& outcome);

    std::shared_ptr<FriendData> someone;
};
