#include "luckyshot/UIFlyerLuckyShot.h"

#include "engine/canvas/Effects.h"
#include "engine/math/Random.h"

REGISTER(UIFlyerLuckyShot, UIFlyer) {
    FIELDS(textField, winColour, winOutline, loseColour, loseOutline);
}

void UIFlyerLuckyShot::Setup(ShotResultType result) {
    isWin = result != ShotResultType::Lose;
    const bool isAmazing = Random::Shared().Chance(0.5f);
    key = result == ShotResultType::Lose                   ? "ui_flyer_lucky_shot_bad"
          : result == ShotResultType::PremiumGameAvailable ? "ui_flyer_lucky_shot_premium_available"
          : isAmazing                                      ? "ui_flyer_lucky_shot_amazing"
                                                           : "ui_flyer_lucky_shot_nice";
}

void UIFlyerLuckyShot::SetMessage() {
    if (!textField) return;
    textField->SetKey(key);
    textField->SetColor(isWin ? winColour : loseColour);
    if (Outline* outline = textField->Get<Outline>()) outline->SetColor(isWin ? winOutline : loseOutline);
}
