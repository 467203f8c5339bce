#pragma once

#include <vector>

#include "engine/canvas/ImageView.h"
#include "seasons/pass/SpeedUpNote.h"
#include "ui/screens/UIObject.h"

/// A season greets the player.
class UISeasonWelcomePopup final : public UIPopup {
public:
    Ref<Text> tfTitle;
    std::vector<Ref<Text>> lines;  // those without a text aren't there
    Ref<ImageView> prizesIcon;
    Ref<SpeedUpNote> speedUp;

    void InvokeShowStart() override;

private:
    void OnSeasonStatusChanged();
};
