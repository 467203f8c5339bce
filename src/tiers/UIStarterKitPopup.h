#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/ImageView.h"
#include "menu/UICurrencyIconConfig.h"
#include "ui/screens/UIObject.h"

/// What is in a tier's starter kit: clubs, and free tickets for the tier. Closes by itself when the offer ends.
class UIStarterKitPopup final : public UIPopup {
public:
    Ref<ImageView> tierImage, clubsImage, ticketImage;
    Ref<SceneObject> headerDefaultRoot, headerGoldRoot, shinyEffect;
    Ref<Text> tfPopupTitle, tfPopupDescr, tfTicketsQuantity, tfTotalTicketsValue;
    Ref<Button> btBuy;
    Ref<UICurrencyIconConfig> price;

    void SetupPopup(int tierId);
    void Signal_OnPopupCloseRelease();
    void Signal_OnBuy();

    static bool HasClock(int starterKitId);

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnFrame() override;

private:
    std::string Product() const;
    void ShowPrice();
    void ShowLook();
    void OnPictureLoaded(const std::string&) { ShowLook(); }

    int tierId = 0, starterKitId = 0;
};
