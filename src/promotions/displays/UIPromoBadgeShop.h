#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "promotions/displays/PromoShopBadgeController.h"

/// The texts of one price.
struct PriceStruct {
    Ref<Text> tfPrice, tfPrevPrice, tfDiscount;
};

/// An offer in the shop that is no layout of a campaign: whoever shows it says what it sells and until when.
class UIPromoBadgeShop final : public PromoShopBadgeController {
public:
    std::vector<PriceStruct> Prices;
    std::vector<Ref<SceneObject>> languageContents;  // see LanguageContents
    Ref<Button> btBadge, btGetNow;
    Ref<Text> tfTimerLabel, tfTimer;

    void SetupLanguageContents();
    /// Of a row of the sheet "purchasesList".
    void SetupPrices(const std::string& productId);
    /// Seconds; 0 and INT32_MAX stand for an offer without a countdown.
    void SetupTimer(double remainingTime);
    void SetupButtonAction(std::function<void()> action) { buttonAction = std::move(action); }
    void SetButtonUnlockedState(bool on) override;
    void Signal_OnButtonClick();

    void OnFrame() override;

private:
    bool timerIsVisible = false;
    double endsAt = 0;     // on the device's clock, which also counts while the game sleeps
    double shownTime = 0;  // whole seconds
    std::function<void()> buttonAction;
};
