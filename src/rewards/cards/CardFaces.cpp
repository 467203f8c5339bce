#include "rewards/cards/CardFaces.h"

#include "config/ConfigurationHandlers.h"
#include "config/TerrainType.h"
#include "config/handlers/GameplayFeaturesHandlers.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "core/text/Translation.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "engine/canvas/Effects.h"
#include "engine/data/Numbers.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/BallPowerManager.h"
#include "menu/CollectCurrency.h"
#include "rewards/cards/UICard.h"
#include "rewards/cards/UICardsSpawnPage.h"

REGISTER(UICardCurrency) {
    FIELDS(iconAnim, softCurrencyIcon, hardCurrencyIcon, tfAmount, glow, glowColorSoft, glowColorHard, finishedAnimTextColor);
}
REGISTER(UICardClubItem) {
    FIELDS(widget);
}
REGISTER(UICardCustomizationItem) {
    FIELDS(widget, tfKind);
}
REGISTER(UICardBallPower) {
    FIELDS(widget, icon);
}
REGISTER(UICardFreeTicketItem) {
    FIELDS(widget, tfQuantity, tfName);
}
REGISTER(UICardGoldenShot) {
    FIELDS(tfLevel);
}
REGISTER(UICardPiggyBankItem) {
    FIELDS(tfLevel);
}

// Coins and gems

void UICardCurrency::Setup(const std::shared_ptr<BoxItem>& item, UICard& card) {
    UICardContent::Setup(item, card);
    const bool isHard = item->type == BoxItem::hardCurr;
    softCurrencyIcon->SetActive(!isHard);
    hardCurrencyIcon->SetActive(isHard);
    glow->SetColor(isHard ? glowColorHard : glowColorSoft);
    tfAmount->SetText(Numbers::Grouped(item->quantity));
}

void UICardCurrency::OnEndRotation() {
    Start(Collect());
}

Routine UICardCurrency::Collect() {
    co_await Seconds(0.25f);
    iconAnim->Restart();
    const Vector2 pixels = RectPlace::Of(iconAnim->Object()).ToScreen({});
    CollectCurrency(Item().earning, Vector3(pixels / Canvas::ScaleFactor() * Canvas::worldUnitsPerUnit));

    // The number runs out while the coins leave, and stays as a memory.
    const float seconds = Item().quantity <= 5 ? 0.15f * static_cast<float>(Item().quantity) : 0.9f;
    for (float passed = 0; passed < seconds; passed += FrameTime::Delta()) {
        const float left = 1 - passed / seconds;
        tfAmount->SetText(Numbers::Grouped(static_cast<int>(std::ceil(static_cast<float>(Item().quantity) * left * left))));
        co_await NextFrame();
    }
    tfAmount->SetText(Numbers::Grouped(Item().quantity));
    tfAmount->SetColor(finishedAnimTextColor);
    if (Outline* outline = tfAmount->Get<Outline>()) outline->SetEnabled(false);
}

// Clubs

void UICardClubItem::Setup(const std::shared_ptr<BoxItem>& item, UICard& card) {
    UICardContent::Setup(item, card);
    const Club* club = ClubsManager::Instance()->GetClubByQuantityId(item->id);
    widget->SetupForCard(*this);
    widget->Setup(*club, true, true);
}

void UICardClubItem::Refresh() {
    widget->RefreshStatus();
}

CustomizationItemRarity UICardClubItem::Rarity() const {
    return ClubsManager::Instance()->GetClubByQuantityId(Item().id)->Config->Rarity;
}

void UICardClubItem::OnEndRotation() {
    Start(CountCards());
}

Routine UICardClubItem::CountCards() {
    co_await Seconds(0.5f);
    widget->AnimateExpFromPrevToCurrent();
}

void UICardClubItem::OnEquipRelease() {
    Card().RefreshPage();
}

Club* UICardClubItem::GetClubOnEnter(TerrainType terrain) const {
    return Card().Page().GetClubOnEnter(terrain);
}

// Ball skins, trails, hole effects

namespace {
const char* KindOf(int itemId) {
    const CustomizationItemData* item = CharacterCustomizationManager::Instance()->GetCustomizationItem(itemId);
    switch (item ? item->Group : EquipmentUIGroups::skins) {
        case EquipmentUIGroups::ballTrail: return "customizations_category_trail";
        case EquipmentUIGroups::holeEffect: return "card_hole_effect";
        default: return "customizations_category_ball";
    }
}
}  // namespace

void UICardCustomizationItem::Setup(const std::shared_ptr<BoxItem>& item, UICard& card) {
    UICardContent::Setup(item, card);
    widget->SetupForCard();
    widget->Setup(item->id, this);
    if (item->IsDuplicate) widget->ShowDuplicate();
    constexpr const char* sides[] = {"reward_card_blue", "reward_card_yellow", "reward_card_purple", "reward_card_purple"};
    Get<ImageView>()->SetSpriteNamed(sides[static_cast<size_t>(Rarity())]);
    tfKind->SetKey(KindOf(item->id));
}

void UICardCustomizationItem::Refresh() {
    widget->SetupStatus();
}

CustomizationItemRarity UICardCustomizationItem::Rarity() const {
    const CustomizationItemData* item = CharacterCustomizationManager::Instance()->GetCustomizationItem(Item().id);
    return item ? item->Config->Rarity : CustomizationItemRarity::common;
}

void UICardCustomizationItem::OnEquipRelease() {
    OnRelease();
}

void UICardCustomizationItem::OnRelease() {
    PlayerCustomizationDataManager* worn = PlayerCustomizationDataManager::Instance();
    const CustomizationItemData* item = CharacterCustomizationManager::Instance()->GetCustomizationItem(Item().id);
    if (!worn || !item || Item().IsDuplicate) return;
    CustomizationDataHolder::EquipFromCardItem = true;  // a lucky shot keeps it, too
    if (worn->IsEquipped(CustomizationSlotId::BallItems, item->ID())) {
        worn->Unequip(CustomizationSlotId::BallItems, item->ID());
        if (const int before = item->Type ? Card().Page().ItemOnEnter(item->Type->ID) : 0; before != 0 && before != item->ID())
            worn->Equip(CustomizationSlotId::BallItems, before);
    } else {
        worn->Equip(CustomizationSlotId::BallItems, item->ID());
    }
    worn->SynchServer();
    CustomizationDataHolder::EquipFromCardItem = false;
    Card().RefreshPage();
}

// Others

void UICardBallPower::Setup(const std::shared_ptr<BoxItem>& item, UICard& card) {
    UICardContent::Setup(item, card);
    widget->Setup(item->id, this);
    if (item->IsDuplicate) widget->ShowDuplicate();
    const BallPowerData* power = BallPowerManager::Instance()->GetBallPower(item->id);
    if (power) icon->SetSpriteNamed("icon_" + power->config->DisplayName);
}

void UICardBallPower::Refresh() {
    widget->Setup(Item().id, this);
}

void UICardBallPower::OnRelease() {
    Card().RefreshPage();
}

void UICardFreeTicketItem::Setup(const std::shared_ptr<BoxItem>& item, UICard& card) {
    UICardContent::Setup(item, card);
    widget->Setup(item->id);
    tfQuantity->SetText("x" + std::to_string(item->quantity));
    for (const TierConfig& tier : ConfigurationHandlers::Current().TiersConfigs->TiersConfigByID)
        if (tier.FreeTicketId == item->id) tfName->SetText(tier.GetTierName());
}

std::optional<RevealEffectsTypes> UICardFreeTicketItem::Glow(CustomizationItemRarity usual) const {
    return usual == CustomizationItemRarity::vip ? RevealEffectsTypes::Vip : RevealEffectsTypes::Premium;
}

void UICardGoldenShot::Setup(const std::shared_ptr<BoxItem>& item, UICard& card) {
    UICardContent::Setup(item, card);
    tfLevel->SetText("x" + std::to_string(item->quantity));
}

void UICardPiggyBankItem::Setup(const std::shared_ptr<BoxItem>& item, UICard& card) {
    UICardContent::Setup(item, card);
    tfLevel->SetText(Translation::Text("piggy_bank_level", {{"$", std::to_string(item->quantity)}}));
}
