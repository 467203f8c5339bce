#pragma once

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// What is in a tier's starter kit: clubs, and free tickets for the tier. Closes by itself when the offer ends.
class UIStarterKitPopup final : public UIPopup {
public:
    Ref<ImageView> tierImage, clubsImage, ticketImage;
    Ref<SceneObject> headerDefaultRoot, headerGoldRoot, shinyEffect;
    Ref<Text> tfPopupTitle, tfPopupDescr, tfTicketsQuantity, tfTotalTicketsValue;

    void SetupPopup(int tierId);
    void Signal_OnPopupCloseRelease();
    /// To the shop, where the kit has its price.
    void Signal_OnBuy();

    static bool HasClock(int starterKitId);

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnFrame() override;

private:
    void ShowPictures();
    void OnPictureLoaded(const std::string&) { ShowPictures(); }

    int tierId = 0, starterKitId = 0;
};
