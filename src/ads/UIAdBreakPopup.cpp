#include "ads/UIAdBreakPopup.h"

#include "config/GeneralValues.h"

REGISTER(UIAdBreakPopup, UIPopup) {
    Field("bg", &UIAdBreakPopup::bg);
}

void UIAdBreakPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    if (bg) bg->SetAlpha(GeneralValues::GetAdBreakFrameAlpha());
}
