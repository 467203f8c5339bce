#include "customization/clubs/Club.h"

#include <algorithm>

#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/looks/CharacterCustomizationModelSO.h"

namespace {

/// Beyond either end the list goes on with its last entry there; an empty one has zeros.
int At(const std::vector<int>& list, int index) {
    return list.empty() ? 0 : list[static_cast<size_t>(std::clamp(index, 0, static_cast<int>(list.size()) - 1))];
}

}  // namespace

int Club::getLevelFromQuantity() const {
    const std::vector<int>& values = Config->LevelValues;
    return static_cast<int>(std::find_if(values.begin(), values.end(), [&](int value) { return value > Quantity; }) - values.begin());
}

int Club::getQuantity(bool usePrev) const {
    return (usePrev ? PrevQuantity : Quantity) - (Level >= 2 ? At(Config->LevelValues, Level - 1) : 0);
}

int Club::getQuantityForTheNextLevel(int extra) const {
    if (Level < 1 && extra < 1) return 1;
    const int reached = Level < MaxLevel() ? At(Config->LevelValues, Level + extra) : 0;
    return reached - At(Config->LevelValues, std::max(Level, 0) + extra - 1);
}

int Club::GetAccuracyLevel(int extra) const {
    return At(Config->AccuracyLevels, Level - 1 + extra);
}
int Club::GetPowerLevel(int extra) const {
    return At(Config->PowerLevels, Level - 1 + extra);
}
int Club::GetGuidelineLevel(int extra) const {
    return At(Config->GuidelineLevels, Level - 1 + extra);
}

int Club::UpgradeCost() const {
    return At(Config->UpgradeCosts, Level - 1);
}

bool Club::CostsHardCurrency() const {
    if (!Config->ProductData || Config->ProductData->CurrencyList.empty()) return false;
    const std::vector<std::string>& currencies = Config->ProductData->CurrencyList;
    return currencies[static_cast<size_t>(std::clamp(Level - 1, 0, static_cast<int>(currencies.size()) - 1))] == "cash";
}

Sprite* Club::GetClubIconForUi() const {
    const CharacterCustomizationManager* catalogue = CharacterCustomizationManager::Instance();
    CharacterCustomizationModelSO* model = catalogue ? catalogue->GetCustomizationModel(Config->Tag) : nullptr;
    return model ? model->Icon() : nullptr;
}

float Club::GetUISortingValue() const {
    const auto rarity = static_cast<float>(Config->Rarity);
    if (!IsOwned()) return -rarity;
    const ClubsManager* clubs = ClubsManager::Instance();
    const int stats = GetPowerLevel() + GetAccuracyLevel() + GetGuidelineLevel();
    return (clubs && clubs->IsEquipped(ID()) ? 10.0f : 0.0f) + static_cast<float>(stats) + (CanLevelUp() ? 1.0f : 0.0f) + rarity * 0.1f;
}
