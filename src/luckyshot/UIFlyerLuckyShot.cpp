#include "luckyshot/UIFlyerLuckyShot.h"

#include "engine/math/Random.h"

REGISTER(UIFlyerLuckyShot, UIFlyer) {
    Field("textField", &UIFlyerLuckyShot::textField);
}

void UIFlyerLuckyShot::Setup(ShotResultType result) {
    const bool isAmazing = Random::Shared().Chance(0.5f);
    key = result == ShotResultType::Lose                   ? "ui_flyer_lucky_shot_bad"
          : result == ShotResultType::PremiumGameAvailable ? "ui_flyer_lucky_shot_premium_available"
          : isAmazing                                      ? "ui_flyer_lucky_shot_amazing"
                                                           : "ui_flyer_lucky_shot_nice";
}

void UIFlyerLuckyShot::SetMessage() {
    if (textField) textField->SetKey(key);
}
