#pragma once

#include "ui/screens/UIObject.h"

/// How the season works.
class UISeasonInfoPopup final : public UIPopup {
public:
    void InvokeShowStart() override;

private:
    void OnSeasonStatusChanged();
};
