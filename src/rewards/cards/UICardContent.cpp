#include "rewards/cards/UICardContent.h"

#include "engine/canvas/Canvas.h"
#include "engine/objects/SceneObject.h"
#include "presentation/UICamera3DManager.h"
#include "rewards/cards/UICard.h"
#include "ui/GameSounds.h"

using enum CustomizationItemRarity;

const char* UICardContent::LayoutFor(BoxItem::BoxItemType type) {
    switch (type) {
        case BoxItem::softCurr:
        case BoxItem::hardCurr: return "UICardCurrency";
        case BoxItem::customization: return "UICardCustomizationItem";
        case BoxItem::ballPower: return "UICardBallPower";
        case BoxItem::clubQuantity: return "UICardClubItem";
        case BoxItem::freeTicket: return "UICardFreeTicketItem";
        case BoxItem::goldenShot: return "UICardGoldenShot";
        case BoxItem::piggyBank: return "UICardPiggyBankItem";
        default: return nullptr;
    }
}

void UICardContent::Setup(const std::shared_ptr<BoxItem>& prize, UICard& owner) {
    item = prize;
    card = &owner;
}

void UICardContent::OnStartRotation() {
    UICamera3DManager* camera = UICamera3DManager::Instance();
    switch (Rarity()) {
        case common: return GameSounds::Play("menu_card_common");
        case premium:
            if (camera) camera->StartCamShake(UICamera3DManager::CamShakeType::soft);
            return GameSounds::Play("menu_card_premium");
        default:
            if (camera) camera->StartCamShake(UICamera3DManager::CamShakeType::hard);
            return GameSounds::Play("menu_card_vip");
    }
}

bool UICardContent::IsDifferentRarityLevel(CustomizationItemRarity usual) const {
    if (usual == premium) return Rarity() == vip;
    return usual == common && Rarity() != common;
}

std::optional<RevealEffectsTypes> UICardContent::Glow(CustomizationItemRarity) const {
    if (Rarity() == premium) return RevealEffectsTypes::Premium;
    if (Rarity() == vip) return RevealEffectsTypes::Vip;
    return std::nullopt;
}

void UICardContent::SetInputEnabled(bool on) {
    Object().GetOrAdd<CanvasGroup>().interactable = on;
}
