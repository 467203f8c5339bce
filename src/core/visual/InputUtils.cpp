#include "core/visual/InputUtils.h"

#include "engine/device/Screen.h"
#include "engine/objects/TypeInfo.h"

REGISTER(AnimationData) {
    FIELDS(Curve, Speed, IsInterruptable);
}

REGISTER(BoxItemData) {
    FIELDS(BgColorLock, BgColorOpening, BgColorReady, tfShadowColorWaitingTimer, tfColorWaitingTimerWithSpeedUp,
           tfShadowColorWaitingTimerWithSpeedUp);
}

namespace {
float baseScreenInches = 4;
}

float InputUtils::Dpi() {
    return Screen::Dpi();
}
float InputUtils::Oodpi() {
    return 1 / Dpi();
}
float InputUtils::Ratio() {
    return Screen::Size().y / Screen::Size().x;
}
float InputUtils::ScreenInches() {
    return Screen::Size().Length() * Oodpi();
}
float InputUtils::BaseScreenInches() {
    return baseScreenInches;
}
void InputUtils::SetBaseScreenInches(float inches) {
    baseScreenInches = inches;
}

float AnimationData::Animate(const AnimationData& data, float& cursor, float seconds) {
    cursor = Scalar::Clamp01(cursor + data.Speed * seconds);
    return data.Curve.At(cursor);
}
