#include "customization/screens/UIBallPowerItem.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GameplayFeaturesHandlers.h"
#include "config/handlers/ShopConfigurationHandler.h"
#include "content/PackPictures.h"
#include "core/text/Translation.h"
#include "customization/screens/Views.h"
#include "gameplay/ball/BallPowerManager.h"

REGISTER(UIBallPowerItem) {
    FIELDS(TfQuantity, TfName, TfDuplicate, EquippedIcon, DisableObj, EquippedGO, CountObject, DuplicateObj, bg, shadow);
    METHODS(OnItemRelease);
}
REGISTER(UIFreeTicketItem) {
    FIELDS(ticketImage);
}
REGISTER(UICustomizationBallPowerSection, UIScrollableArea) {
    FIELDS(myTemplate, titleTransform, footerTransform, childContainer, tfSectionName, tfSectionDescription, accordion, spacing, maxCols);
}

// A power

void UIBallPowerItem::Setup(int id, ICardFace* face) {
    powerId = id;
    card = face;
    const BallPowerManager* powers = BallPowerManager::Instance();
    const BallPowerData* power = powers ? powers->GetBallPower(id) : nullptr;
    if (!power) return;
    const bool has = power->Quantity > 0;
    Views::Write(TfQuantity, "x" + std::to_string(power->Quantity));
    Views::Write(TfName, Translation::Text(power->config->DisplayName));
    Views::Show(EquippedIcon, power->IsEquipped);
    Views::Show(DisableObj, !has);
    Views::Show(EquippedGO, has);
    Views::Show(CountObject, has && !face);
    Views::Show(bg, !face);
    Views::Show(shadow, !face);
    Views::Show(DuplicateObj, false);
    Views::Write(TfDuplicate, Translation::Text("duplicate"));
}

void UIBallPowerItem::ShowDuplicate() {
    Views::Show(DuplicateObj, true);
}

void UIBallPowerItem::OnItemRelease() {
    BallPowerManager* powers = BallPowerManager::Instance();
    const BallPowerData* power = powers ? powers->GetBallPower(powerId) : nullptr;
    if (!power) return;
    const bool takesOff = power->IsEquipped || power->Quantity < 1;
    if (takesOff) powers->Unequip(powerId);
    Views::Show(EquippedIcon, !takesOff && powers->Equip(powerId));
    if (card) card->OnRelease();
}

// A ticket

void UIFreeTicketItem::Setup(int id) {
    ticketId = id;
    PackPictures::Loaded.RemoveAll(this);
    Sprite* picture = PackPictures::FreeTicket(id);
    Views::SetSprite(ticketImage, picture);
    Views::Show(ticketImage, picture != nullptr);
    if (!picture) PackPictures::Loaded.Add(this, &UIFreeTicketItem::OnPackLoaded);
}

void UIFreeTicketItem::OnPackLoaded(const std::string&) {
    Setup(ticketId);
}
void UIFreeTicketItem::OnDisable() {
    PackPictures::Loaded.RemoveAll(this);
}

// All powers

void UICustomizationBallPowerSection::OnCreate(const std::any& data, UISectionScroller&) {
    const auto* section = std::any_cast<const EquipmentsSectionConfig*>(&data);
    if (!section || !*section) return;
    for (const BallPowerConfig& power : ConfigurationHandlers::Current().BallPowersConfigs->AllBallPowerList()) powers.push_back(power.ID);
    Views::Write(tfSectionName, Translation::Text((*section)->SectionName));
    const std::string& description = (*section)->SectionDescription;
    if (!description.empty() && description != "none") Views::Write(tfSectionDescription, Translation::Text(description));
    if (accordion) {
        accordion->Setup();
        accordion->Object().SetActive(false);
    }
    const int rows = (static_cast<int>(powers.size()) + maxCols - 1) / maxCols;
    const float row = RectPlace::Of(myTemplate->Object()).Height() + spacing.y;
    RectPlace::Of(Object()).SetHeight(static_cast<float>(rows) * row + (titleTransform ? titleTransform->Height() : 0) +
                                      (footerTransform ? footerTransform->Height() : 0));
}

/// It is seen when the section comes into sight.
bool UICustomizationBallPowerSection::OnInstantiate(int phase) {
    if (phase >= static_cast<int>(powers.size())) return true;
    UIBallPowerItem& item = SceneObject::Clone(*myTemplate, &childContainer->Object());
    item.Setup(powers[static_cast<size_t>(phase)]);
    item.Object().SetActive(false);
    RectPlace& place = RectPlace::Of(item.Object());
    const Vector2 size = place.Size();
    const auto column = static_cast<float>(phase % maxCols - maxCols / 2), row = static_cast<float>(phase / maxCols);
    place.SetAnchor(Anchor::Top);
    place.SetAnchoredPosition({column * (size.x + spacing.x), -row * (size.y + spacing.y)});
    items.emplace_back(&item);
    return items.size() >= powers.size();
}

bool UICustomizationBallPowerSection::OnShow(int phase, bool) {
    if (phase < static_cast<int>(items.size())) Views::Show(items[static_cast<size_t>(phase)], true);
    return phase + 1 >= static_cast<int>(items.size());
}

void UICustomizationBallPowerSection::OnHide() {
    for (const Ref<UIBallPowerItem>& item : items) Views::Show(item, false);
}

void UICustomizationBallPowerSection::OnDestroying() {
    for (const Ref<UIBallPowerItem>& item : std::exchange(items, {}))
        if (item) item->Object().Destroy();
}
