#pragma once

#include <memory>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Text.h"
#include "social/gifts/GolfGifts.h"
#include "social/gifts/UIGiftItem.h"

/// The inbox on the social page: what friends sent, who asks for something, and everything at once.
class UIInboxSection final : public Component {
public:
    Ref<GiftsListAdapter> inboxScroller;
    Ref<SceneObject> LoadingFillScroller, inboxNoGiftingRoot, inboxSomeGiftingRoot;
    Ref<SceneObject> acceptAllRoot;  // with the sum of all gifts; for more than one
    Ref<Text> tfGiftsCurrencyAmount;
    Ref<SceneObject> currencyIcoTransform;  // where all coins fly from
    Ref<ClipPlayer> someGiftAnimation;

    void Signal_OnInboxAcceptAllRelease();
    void Signal_OnSendGiftsToFriendsRelease();
    void Signal_OnRequestGiftsToFriendsRelease();

    void OnEnable() override;
    void OnDisable() override;

private:
    void Fill();
    Routine FillWhenListIsThere();
    static std::vector<UIGiftData> Inbox();
    void OnAcceptGift(UIGiftItem& item);
    void OnGiftFlowEnd(const GolfGifts::Outcome& outcome);

    // What the player sees of a flow that went well. The inbox is filled anew after it.
    Routine ShowAccepted(Ref<UIGiftItem> item);
    Routine ShowAllAccepted();
    Routine SubtractCoinsAnimation(int from, int to);
    void ShowSendCoinsIncentivizer();

    Ref<UIGiftItem> accepted;         // whose answer is awaited
    std::shared_ptr<Earning> earned;  // until its coins fly
    int total = 0;                    // coins of all gifts in the inbox
    bool hasAccepted = false;         // since the last fill
    RoutineHandle filling, showing;
};
