#pragma once

#include <vector>

#include "luckyshot/UIPrizeLuckyShot.h"
#include "ui/screens/UIObject.h"

/// While the player aims: what the rings win stays in sight, and the way back.
class UILuckyShotAimPage final : public UIPage {
public:
    std::vector<Ref<UIPrizeLuckyShot>> Prizes;  // the cup's first, then those of the rings

    void Signal_OnBackRelease();

    void InvokeShowStart() override;
    void OnBackButton() override { Signal_OnBackRelease(); }
};
