#include "customization/screens/UIBallPowerItem.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GameplayFeaturesHandlers.h"
#include "config/texts/LocalizationManager.h"
#include "content/PackPictures.h"
#include "customization/screens/Views.h"
#include "gameplay/ball/BallPowerManager.h"

REGISTER(UIBallPowerItem) {
    Field("TfQuantity", &UIBallPowerItem::TfQuantity);
    Field("TfName", &UIBallPowerItem::TfName);
    Field("TfDuplicate", &UIBallPowerItem::TfDuplicate);
    Field("EquippedIcon", &UIBallPowerItem::EquippedIcon);
    Field("DisableObj", &UIBallPowerItem::DisableObj);
    Field("EquippedGO", &UIBallPowerItem::EquippedGO);
    Field("CountObject", &UIBallPowerItem::CountObject);
    Field("DuplicateObj", &UIBallPowerItem::DuplicateObj);
    Field("bg", &UIBallPowerItem::bg);
    Field("shadow", &UIBallPowerItem::shadow);
    Method("OnItemRelease", &UIBallPowerItem::OnItemRelease);
}
REGISTER(UIFreeTicketItem) {
    Field("ticketImage", &UIFreeTicketItem::ticketImage);
}
REGISTER(UICustomizationBallPowerSection, UIScrollableArea) {
    Field("myTemplate", &UICustomizationBallPowerSection::myTemplate);
    Field("titleTransform", &UICustomizationBallPowerSection::titleTransform);
    Field("footerTransform", &UICustomizationBallPowerSection::footerTransform);
    Field("childContainer", &UICustomizationBallPowerSection::childContainer);
    Field("tfSectionName", &UICustomizationBallPowerSection::tfSectionName);
    Field("spacing", &UICustomizationBallPowerSection::spacing);
    Field("maxCols", &UICustomizationBallPowerSection::maxCols);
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
    Views::Write(TfName, LocalizationManager::GetLocaleString(power->config->DisplayName));
    Views::Show(EquippedIcon, power->IsEquipped);
    Views::Show(DisableObj, !has);
    Views::Show(EquippedGO, has);
    Views::Show(CountObject, has && !face);
    Views::Show(bg, !face);
    Views::Show(shadow, !face);
    Views::Show(DuplicateObj, false);
    Views::Write(TfDuplicate, LocalizationManager::GetLocaleString("duplicate"));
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
    for (const BallPowerConfig& power : ConfigurationHandlers::Current().BallPowersConfigs->AllBallPowerList()) powers.push_back(power.ID);
    if (const std::string* title = std::any_cast<std::string>(&data))
        Views::Write(tfSectionName, LocalizationManager::GetLocaleString(*title));
    const int rows = (static_cast<int>(powers.size()) + maxCols - 1) / maxCols;
    const float row = RectPlace::Of(myTemplate->Object()).Height() + spacing.y;
    RectPlace::Of(Object()).SetHeight(static_cast<float>(rows) * row + (titleTransform ? titleTransform->Height() : 0) +
                                      (footerTransform ? footerTransform->Height() : 0));
}

bool UICustomizationBallPowerSection::OnInstantiate(int phase) {
    if (phase >= static_cast<int>(powers.size())) return true;
    UIBallPowerItem& item = SceneObject::Clone(*myTemplate, &childContainer->Object());
    item.Object().SetActive(true);
    item.Setup(powers[static_cast<size_t>(phase)]);
    RectPlace& place = RectPlace::Of(item.Object());
    const Vector2 size = place.Size();
    const auto column = static_cast<float>(phase % maxCols - maxCols / 2), row = static_cast<float>(phase / maxCols);
    place.SetAnchor(Anchor::Top);
    place.SetAnchoredPosition({column * (size.x + spacing.x), -row * (size.y + spacing.y)});
    return phase + 1 >= static_cast<int>(powers.size());
}
