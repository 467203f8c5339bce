#pragma once

#include <string>

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Asks the player to update the game: with a gift for doing so now, or because this version can't play any more.
class UIUpgradeGamePopup final : public UIPopup {
public:
    Ref<Text> tfTitle, tfDescr, tfPrize, tfBottomDescr, tfButtonDescr;
    Ref<ImageView> iconProduct;
    Ref<SceneObject> closeBtn;
    std::string storePage;  // the game's own id follows

    /// After it was shown. One that can't be skipped stays until the game is closed.
    void SetupPopup(bool isSkippable);

    void Signal_OnContinueRelease();
    void Signal_OnCloseRelease() { UIPopup::OnBackButton(); }

    void OnBackButton() override;

private:
    void ShowPrize();

    bool skippable = true;
};
