#include "social/gifts/UIGiftItem.h"

#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "menu/UserPicture.h"
#include "ui/GameSounds.h"

using GiftType = UIGiftData::GiftType;

REGISTER(UIGiftItem) {
    FIELDS(tfUserName, tfDescr, tfLabel, btAccept, cashIco, friendsFace, clubsPicture, anim);
    METHODS(Signal_OnAcceptRelease);
}
REGISTER(GiftsListAdapter, RecyclingList) {}

static const char* LabelOf(GiftType type) {
    switch (type) {
        case GiftType::GIFT_TO_ACCEPT_AND_RETURN: return "gifting_accept_and_return";
        case GiftType::GIFT_TO_SEND: return "gifting_send";
        default: return "gifting_accept";
    }
}

static std::string DescriptionOf(const UIGiftData& gift) {
    if (gift.HasCoins())
        return Translation::Text("gifting_sent_you_gift_descr",
                                 {{"$", KDT::Core::StringUtils::FormatGroupSeparator(uint64_t{gift.giftData.Amount})}});
    return Translation::Text(gift.giftData.IsSuggestedGift ? "gifting_needs_gift_descr" : "gifting_requested_you_gift_descr");
}

void UIGiftItem::Setup(const UIGiftData& shown) {
    gift = shown;
    isReturned = false;
    const CoreUserDetails& who = gift.giftData.CoreDetails;
    tfUserName->SetText(gift.giftData.IsFreeGift ? Translation::Text("gifting_the_club") : who.DisplayFirstName);
    tfDescr->SetText(DescriptionOf(gift));
    tfLabel->SetKey(LabelOf(gift.giftType));
    cashIco->SetActive(gift.HasCoins());
    SetInteractable(true);
    anim->Reset();
    friendsFace->SetActive(!gift.giftData.IsFreeGift);
    clubsPicture->SetActive(gift.giftData.IsFreeGift);
    if (!gift.giftData.IsFreeGift) ShowFace(Object(), who);
}

void UIGiftItem::OnRequestSuccess() {
    const bool isSent = gift.giftType == GiftType::GIFT_TO_SEND || (gift.giftType == GiftType::GIFT_TO_ACCEPT_AND_RETURN && !isReturned);
    tfLabel->SetKey(isSent ? "friends_button_sent" : "gifting_accepted");
    isReturned = true;
}

void UIGiftItem::StartExitAnim() {
    constexpr float volume = 0.5f;
    anim->Restart();
    GameSounds::Play("menu_player_move", volume);
}

Vector3 UIGiftItem::CoinsPlace() const {
    return cashIco->Position();
}

void UIGiftItem::Signal_OnAcceptRelease() {
    GameSounds::Play("click");
    SetInteractable(false);
    Accepted.Raise(*this);
}
