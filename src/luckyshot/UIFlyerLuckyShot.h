#pragma once

#include "matchview/page/Flyers.h"

enum class ShotResultType { Lose, Win, PremiumGameAvailable };

/// What came of a lucky shot.
class UIFlyerLuckyShot final : public MatchFlyer {
public:
    Ref<Text> textField;
    Color winColour, winOutline, loseColour, loseOutline;
    void Setup(ShotResultType result);
    void SetMessage() override;

private:
    std::string key = "ui_flyer_lucky_shot_bad";
    bool isWin = false;
};
