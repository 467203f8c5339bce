#pragma once

#include "ui/screens/UIObject.h"

/// What collections are for, with the frame that the last tier brings.
class UICollectionsInfoPopup final : public UIPopup {
public:
    void InvokeShowStart() override;
};
