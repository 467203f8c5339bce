#include "customization/screens/UIClubStatBar.h"

#include <algorithm>

#include "config/texts/LocalizationManager.h"
#include "customization/screens/UIClubRarityData.h"
#include "customization/screens/Views.h"

REGISTER(UIClubStatBar) {
    FIELDS(slots, background, upgradeSlots, upgradeAnimation, tfStatName);
}

void UIClubStatBar::Setup(const UIClubRarityData& look, const std::string& statName, int level) {
    Views::Paint(background, look.StatsPinEmptyColor);
    Views::Paint(slots, look.StatsPinFillColor);
    for (const Ref<ImageView>& point : upgradeSlots) Views::Paint(point, look.StatsPinFillColor);
    if (slots) slots->SetFill(std::clamp(static_cast<float>(level) / MostPoints, 0.0f, 1.0f));
    Views::Write(tfStatName, LocalizationManager::GetLocaleString(statName));
}

void UIClubStatBar::ToggleAnimation(bool on, int level, int nextLevel) {
    for (int i = 0; i < static_cast<int>(upgradeSlots.size()); i++)
        Views::Show(upgradeSlots[static_cast<size_t>(i)], on && level <= i && i < nextLevel);
    if (upgradeAnimation && on)
        upgradeAnimation->Restart();
    else if (upgradeAnimation)
        upgradeAnimation->Stop();
}
