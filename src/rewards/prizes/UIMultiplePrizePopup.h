#pragma once

#include <functional>
#include <vector>

#include "config/Enumerations.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "protocol/Player.h"
#include "ui/screens/UIObject.h"

/// A line of the popup below: one thing that the player got.
class UIPrizeItem final : public Component {
public:
    Ref<ImageView> icon, frame;  // the frame tells how rare it is
    Ref<Text> tfDescr;
    Ref<SceneObject> loader;
    Ref<SceneObject> collectFx;

    void Setup(const golf::user_info_update& update);
    /// Coins and gems fly into the header. Seconds until the next line may follow.
    float Collect(bool withEffect);
    bool IsCurrency() const { return update.type == golf::user_info_update::cash || update.type == golf::user_info_update::coins; }

    void OnFrame() override;

private:
    int ProductId() const;
    void ShowPicture();

    golf::user_info_update update;
    double pictureTriedAt = -1;  // on the game's clock; -1 when it's there
};

/// All that the player has just got, collected line by line. The caller has applied it to the player's things; boxes among it open
/// afterwards.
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
    void Setup(const std::vector<golf::user_info_update>& products, std::function<void()> continueCallback, bool showCloseButton);
    void SetupTexts(const std::string& titleTag, const std::string& descrTag, const std::string& collectTag);

    void Signal_OnCollectRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override { Signal_OnCollectRelease(); }
    void PlayShowSound() override;

private:
    Routine Collect();

    NotCloned<std::function<void()>> action;
    std::vector<Ref<UIPrizeItem>> prizeItems;
    std::vector<BoxCategory> boxesCategoryToOpen;
    bool itemCollectAnimEnabled = false;
    float additiveDelayBeforeClosePopup = 0;
};
