#pragma once

#include <vector>

#include "customization/CharacterCustomizationManager.h"
#include "customization/ICardFace.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"

/// A ball skin, trail or hole effect, wherever one is seen. Each layout leaves out other parts.
class UICustomizationItem final : public Component {
public:
    Ref<ImageView> bg, IcoImage, LeftImage, TopImage;
    Ref<Text> tfName, TfDuplicate, findMoreInChestTf, tfNew, lockedTf, tfEquipped;
    Ref<ClipPlayer> lockAnim;
    Ref<SceneObject> LockedObj, EquippedObj, DuplicateObj, PremiumGO, VipGo, LegendGo, IsNewGO, loadingImage;
    Ref<RectPlace> tfNewBg, tfEquippedBg;
    bool IsSectionPlaceholder = false;  // never shows that it is equipped
    int IndexInScroller = 0;            // from 1

    Event<UICustomizationItem&> OnClick;

    /// -1 for none: it shows that something is being loaded.
    void Setup(int itemId, ICardFace* card = nullptr, bool canShowLocked = true);
    void SetupForCard();
    void ShowDuplicate();
    /// Equipped, new, locked.
    void SetupStatus();

    int ItemId() const { return itemId; }
    /// The player doesn't own it, and it lies on no card.
    bool IsLocked() const { return isLocked; }

    void Signal_OnRelease();
    /// To the boxes that it can be found in. Common things aren't looked for in the shop.
    void Signal_OnReleaseForCollection();
    void OnFrame() override;

private:
    const CustomizationItemData* Item() const;
    void SetItemGraphics();

    int itemId = -1;
    Ref<ICardFace> card;
    bool isOnCard = false, canShowLocked = true, isLocked = false, isDuplicate = false;
    double iconTriedAt = -1;  // on the game's clock; -1 when it is there
};
