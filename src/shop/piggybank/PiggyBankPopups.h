#pragma once

#include "engine/canvas/Text.h"
#include "shop/piggybank/UIPiggyBankItem.h"
#include "ui/screens/UIObject.h"

/// Reminds of a full piggy bank, or shows how it fills.
class UIPiggyBankPopup final : public UIPopup {
public:
    Ref<Text> tfTitle;
    Ref<UIPiggyBankItem> piggyBankItem;

    void InvokeShowStart() override;
};

/// The player has reached the level at which he gets his first one.
class UIPiggyBankEarnedPopup final : public UIPopup {
public:
    void InvokeHideEnd() override;
    void Signal_OnInfoButtonClick();
};

/// What each kind of box puts into it.
class UIPiggyBankInfoBagPopup final : public UIPopup {
public:
    Ref<SceneObject> trParent;
    std::string row = "piggyPointsRow";  // a layout

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
};
