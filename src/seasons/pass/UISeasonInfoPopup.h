#pragma once

#include "ui/screens/UIObject.h"

/// How the season works.
class UISeasonInfoPopup final : public UIPopup {
public:
    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    void OnSeasonStatusChanged();
};
