#pragma once

#include "ui/screens/UIObject.h"

/// A small menu; its buttons close it.
class UIExtraPopup final : public UIPopup {};

/// For what isn't there yet.
class UIComingSoonPopup final : public UIPopup {
public:
    void InvokeShowStart() override;
    void InvokeHideEnd() override;
};
