#include "menu/UICurrencyIconConfig.h"

#include "config/player/CostData.h"
#include "engine/data/Numbers.h"

REGISTER(UICurrencyIconConfig) {
    FIELDS(Price, Icon);
}

void UICurrencyIconConfig::SetupAndActivate(const std::string& amount, bool isSoft, const std::string& currency) {
    isSoftPurchase = isSoft;
    Price->Object().SetActive(true);
    Price->SetText(amount);
    Icon->Object().SetActive(isSoft);
    if (isSoft) Icon->SetSpriteNamed(CostData::TypeOf(currency) == CostData::HardCurrency ? "sp_HardCurrency_1" : "sp_SoftCurrency_1");
}

void UICurrencyIconConfig::SetupAndActivate(int amount, const std::string& currency) {
    SetupAndActivate(Numbers::Grouped(amount), true, currency);
}

void UICurrencyIconConfig::ActiveObject(bool isActive) {
    if (!isActive) Price->SetText("");
    if (isSoftPurchase) Icon->Object().SetActive(isActive);
}
