#pragma once

#include <functional>
#include <vector>

#include "config/BoxCategory.h"
#include "config/player/BoxItem.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "menu/UserPicture.h"
#include "ui/screens/UIObject.h"

/// A line of the popup below: one thing that the player got.
class UIPrizeItem final : public Component {
public:
    Ref<ImageView> icon, frame;  // the frame tells how rare it is
    Ref<Text> tfDescr;
    Ref<Text> tfRarity;  // of things to wear, in words; may be missing
    Ref<SceneObject> loader;
    Ref<SceneObject> collectFx;
    Ref<UserPicture> face;  // of the player, in the frame that he gets; may be missing

    void Setup(std::shared_ptr<BoxItem> prize);
    /// Coins and gems fly into the header, and the player has them. Seconds until the next line may follow.
    float Collect(bool withEffect);
    bool IsCurrency() const { return (*prize)->type == BoxItem::softCurr || (*prize)->type == BoxItem::hardCurr; }

    void OnFrame() override;

private:
    void ShowPicture();

    NotCloned<std::shared_ptr<BoxItem>> prize;
    double refreshIconTimer = -1;  // on the game's clock; -1 when it's there
};

/// All that the player has just got, collected line by line: what a Delivery has taken, or IPurchases has sold. Coins and gems are his at
/// the latest when it closes. Boxes among it open afterwards, unless the caller goes on in his own way.
///
///     auto& popup = *UIManager::Instance->Show<UIMultiplePrizePopup>();
///     popup.Setup(std::move(goods), {}, false);
class UIMultiplePrizePopup final : public UIPopup {
public:
    Ref<Text> TfTitle, tfCollect, tfYourItems;
    Ref<CanvasGroup> collectBtn;
    Ref<RectPlace> list;  // the visible part
    Ref<SceneObject> buttonClose, PrizeRoot;
    std::string row = "prizeRow";  // a layout

    // After it was shown
    void SetItemCollectAnimEnabled(bool on) { itemCollectAnimEnabled = on; }
    void SetAdditiveDelayBeforeClosePopup(float seconds) { additiveDelayBeforeClosePopup = seconds; }
    void Setup(Prizes prizes, std::function<void()> continueCallback, bool showCloseButton);
    void SetupTexts(const std::string& titleTag, const std::string& descrTag, const std::string& collectTag);

    void Signal_OnCollectRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override { Signal_OnCollectRelease(); }
    void PlayShowSound() override;

private:
    Routine Collect();
    /// One for each of them that the server opens when it's asked. What is in a timed box comes with the prize, or waits in a slot.
    std::vector<BoxCategory> Boxes() const;

    NotCloned<std::function<void()>> action;
    std::vector<Ref<UIPrizeItem>> prizeItems;
    NotCloned<Prizes> prizes;
    bool itemCollectAnimEnabled = false;
    float additiveDelayBeforeClosePopup = 0;
};
