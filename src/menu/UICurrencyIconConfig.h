#pragma once

#include <string>

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

/// A price with its coin or gem, `<price name="price"/>` in a layout:
///
///     price->SetupAndActivate(250, "cash");
class UICurrencyIconConfig final : public Component {
public:
    Ref<Text> Price;
    Ref<ImageView> Icon;

    /// An amount as it stands, such as "1,99 €" from the store; a purchase for coins or gems has the currency's picture beside it.
    void SetupAndActivate(const std::string& amount, bool isSoftPurchase, const std::string& currency);
    /// Coins or gems: "cash" is gems, every other word coins.
    void SetupAndActivate(int amount, const std::string& currency);
    void ActiveObject(bool isActive);

private:
    bool isSoftPurchase = false;
};
