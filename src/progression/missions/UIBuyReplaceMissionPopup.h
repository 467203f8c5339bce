#pragma once

#include <memory>

#include "progression/missions/Mission.h"
#include "ui/screens/UIObject.h"

/// Sells another mission in the place of one, when the free one of the day is used up.
class UIBuyReplaceMissionPopup final : public UIPopup {
public:
    void Setup(std::shared_ptr<const ZOMissions::Mission> replaced);
    void Signal_OnBuyRelease();
    void Signal_OnBackRelease();

private:
    NotCloned<std::shared_ptr<const ZOMissions::Mission>> mission;
};
