#pragma once

#include "customization/ICardFace.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "ui/scrolling/UIScrollableArea.h"
#include "ui/widgets/UIAccordion.h"

/// A power of the ball, and how many of it the player has. A tap puts it on or takes it off.
class UIBallPowerItem final : public Component {
public:
    Ref<Text> TfQuantity, TfName, TfDuplicate;
    Ref<SceneObject> EquippedIcon, DisableObj, EquippedGO, CountObject, DuplicateObj, bg, shadow;

    void Setup(int id, ICardFace* card = nullptr);
    void ShowDuplicate();
    void OnItemRelease();

private:
    int powerId = 0;
    Ref<ICardFace> card;
};

/// The picture of a tier's free ticket; it comes when its pack is there.
class UIFreeTicketItem final : public Component {
public:
    Ref<ImageView> ticketImage;

    void Setup(int id);
    void OnDisable() override;

private:
    void OnPackLoaded(const std::string& pack);

    int ticketId = -1;
};

/// All powers of the ball in rows. Its data is an EquipmentsSectionConfig*.
class UICustomizationBallPowerSection final : public UIScrollableArea {
public:
    Ref<UIBallPowerItem> myTemplate;
    Ref<RectPlace> titleTransform, footerTransform, childContainer;
    Ref<Text> tfSectionName, tfSectionDescription;
    Ref<UIAccordion> accordion;  // closed at first
    Vector2 spacing{30, 30};
    int maxCols = 3;

    void OnCreate(const std::any& data, UISectionScroller& scroller) override;
    bool OnInstantiate(int phase) override;
    bool OnShow(int phase, bool fromAbove) override;
    void OnHide() override;
    void OnDestroying() override;

private:
    std::vector<int> powers;
    std::vector<Ref<UIBallPowerItem>> items;
};
