#pragma once

#include "config/player/FriendData.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "ui/scrolling/ListAdapter.h"

/// A row of the inbox.
struct UIGiftData {
    enum class GiftType { FREE, GIFT_TO_ACCEPT, GIFT_TO_ACCEPT_AND_RETURN, GIFT_TO_SEND };
    GiftData giftData;
    GiftType giftType = GiftType::FREE;

    bool HasCoins() const { return giftType != GiftType::GIFT_TO_SEND; }
};

/// What a friend sent, or would like to have, with the one thing to do about it.
class UIGiftItem final : public Component {
public:
    Ref<Text> tfUserName, tfDescr, tfLabel;
    Ref<Button> btAccept;
    Ref<SceneObject> cashIco;
    Ref<SceneObject> friendsFace, clubsPicture;  // who sent it
    Ref<ClipPlayer> anim;                        // going away

    void Setup(const UIGiftData& shown);
    const UIGiftData& Shown() const { return gift; }
    void SetInteractable(bool on) { btAccept->SetInteractable(on); }

    /// The server has agreed. A gift that is returned takes two of these: sent, then accepted.
    void OnRequestSuccess();
    void StartExitAnim();
    /// Where its coins fly from.
    Vector3 CoinsPlace() const;

    void Signal_OnAcceptRelease();

    static inline Event<UIGiftItem&> Accepted;

private:
    UIGiftData gift;
    bool isReturned = false;
};

class GiftsListAdapter final : public ListOfRows<UIGiftItem, UIGiftData> {};
