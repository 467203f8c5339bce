#include "ads/UIAdBreakPopup.h"

#include "config/GeneralValues.h"

REGISTER(UIAdBreakPopup, UIPopup) {
    FIELDS(bg);
}

void UIAdBreakPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    if (bg) bg->SetAlpha(GeneralValues::GetAdBreakFrameAlpha());
}
