#include "customization/screens/UICustomizationItem.h"

#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "core/time/TimeManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "customization/screens/UIClubRarityData.h"
#include "customization/screens/Views.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UICustomizationItem) {
    FIELDS(bg, IcoImage, LeftImage, TopImage, tfName, TfDuplicate, findMoreInChestTf, tfNew, lockedTf, tfEquipped, LockedObj, lockAnim,
           EquippedObj, DuplicateObj, PremiumGO, VipGo, LegendGo, IsNewGO, loadingImage, tfNewBg, tfEquippedBg, IsSectionPlaceholder);
    METHODS(Signal_OnRelease, Signal_OnReleaseForCollection);
}

namespace {

constexpr double iconRetry = 1;  // seconds until it is looked for again

}  // namespace

/// The records of the catalogue are made anew now and then.
const CustomizationItemData* UICustomizationItem::Item() const {
    const CharacterCustomizationManager* catalogue = CharacterCustomizationManager::Instance();
    return catalogue && itemId >= 0 ? catalogue->GetCustomizationItem(itemId) : nullptr;
}

void UICustomizationItem::Setup(int id, ICardFace* face, bool mayShowLocked) {
    itemId = id;
    card = face;
    isOnCard = face != nullptr;
    canShowLocked = mayShowLocked;
    isDuplicate = false;
    Views::Show(DuplicateObj, false);
    Views::Write(TfDuplicate, Translation::Text("duplicate"));
    SetItemGraphics();
}

void UICustomizationItem::SetupForCard() {
    RectPlace& place = RectPlace::Of(Object());
    Object().SetLocalRotation({});
    Object().SetLocalScale({0.8f, 0.8f, 1.2f});
    place.SetPivot({0.5f, 0.5f});
    place.SetAnchoredPosition({0, 0});
}

void UICustomizationItem::ShowDuplicate() {
    isDuplicate = true;
    Views::Show(DuplicateObj, true);
    SetupStatus();
}

void UICustomizationItem::SetItemGraphics() {
    using Rarity = CustomizationItemRarity;
    const CustomizationItemData* item = Item();
    Sprite* icon = item ? item->Icon() : nullptr;
    iconTriedAt = item && !icon ? TimeManager::time() : -1;
    Views::Show(loadingImage, !icon);
    Views::Show(IcoImage, icon != nullptr);
    Views::SetSprite(IcoImage, icon);
    Views::Write(tfName, item ? Translation::Text(item->Config->Tag) : "");
    const Rarity rarity = item ? item->Config->Rarity : Rarity::common;
    Views::Show(PremiumGO, rarity == Rarity::premium);
    Views::Show(VipGo, rarity == Rarity::vip);
    Views::Show(LegendGo, rarity == Rarity::legendary);
    const UICustomizationData& look = UICustomizationData::Of(rarity);
    if (look.BgSprite) Views::SetSprite(bg, look.BgSprite.Get());
    Views::Paint(tfName, look.TitleTextColor);
    Views::Paint(LeftImage, look.LeftCornerColor);
    Views::Paint(TopImage, look.TopCornerColor);
    SetupStatus();
}

void UICustomizationItem::OnFrame() {
    if (iconTriedAt >= 0 && TimeManager::time() - iconTriedAt > iconRetry) SetItemGraphics();
}

void UICustomizationItem::SetupStatus() {
    const CustomizationItemData* item = Item();
    const PlayerCustomizationDataManager* equipment = PlayerCustomizationDataManager::Instance();
    const PlayerData* player = PlayerData::Instance();
    const bool isWorn = item && !isDuplicate && equipment && equipment->IsEquipped(CustomizationSlotId::BallItems, itemId);
    Views::Show(EquippedObj, isWorn && !IsSectionPlaceholder);
    Views::Show(IsNewGO, item && !isWorn && !isDuplicate && player && player->UserProducts->IsNewItem(itemId));
    Views::WriteOnPlate(tfEquipped, tfEquippedBg, Translation::Text("item_equipped"));
    Views::WriteOnPlate(tfNew, tfNewBg, Translation::Text("label_new"));

    isLocked = item && !isOnCard && !item->IsOwned();
    Views::Show(LockedObj, isLocked && canShowLocked);
    Views::Write(lockedTf, Translation::Text("menu_locked"));
    if (item) Views::Write(findMoreInChestTf, Translation::Text(Views::WhereToFind(item->Config->SpecialCollectionTag)));
}

void UICustomizationItem::Signal_OnRelease() {
    if (UIManager::Instance && UIManager::Instance->FindShown("UICollectionsPage")) return;  // there it only shows itself
    OnClick.Raise(*this);
    if (isLocked && canShowLocked) {
        if (lockAnim) lockAnim->Restart();
        return Views::TellHowToGet(IcoImage ? IcoImage->Object() : Object(), Item()->Config->SpecialCollectionTag);
    }
    GameSounds::Play("click");
    SetupStatus();
    if (card) card->OnRelease();
    if (Item()) PlayerData::Instance()->UserProducts->UpdateNewItems(itemId);
}

void UICustomizationItem::Signal_OnReleaseForCollection() {
    const CustomizationItemData* item = Item();
    if (item && item->Config->Rarity != CustomizationItemRarity::common) Views::LookInBoxes();
}
