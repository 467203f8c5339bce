#include "customization/screens/UIClubStatBar.h"

#include <algorithm>

#include "core/text/Translation.h"
#include "customization/screens/Progress.h"
#include "customization/screens/UIClubRarityData.h"
#include "customization/screens/Views.h"
#include "engine/math/Easing.h"
#include "ui/GameSounds.h"

REGISTER(UIClubStatBar) {
    FIELDS(slots, background, upgradeSlots, upgradeAnimation, tfStatName);
}

void UIClubStatBar::Setup(const UIClubRarityData& look, const std::string& statName, int level) {
    Views::Paint(background, look.StatsPinEmptyColor);
    Views::Paint(slots, look.StatsPinFillColor);
    for (const Ref<ImageView>& point : upgradeSlots) Views::Paint(point, look.StatsPinFillColor);
    if (slots) slots->SetFill(std::clamp(static_cast<float>(level) / MostPoints, 0.0f, 1.0f));
    Views::Write(tfStatName, Translation::Text(statName));
}

void UIClubStatBar::ToggleAnimation(bool on, int level, int nextLevel) {
    for (int i = 0; i < static_cast<int>(upgradeSlots.size()); i++) {
        const Ref<ImageView>& point = upgradeSlots[static_cast<size_t>(i)];
        Views::Show(point, on && level <= i && i < nextLevel);
        if (point) point->Object().SetLocalScale({1, 1, 1});
    }
    if (upgradeAnimation && on)
        upgradeAnimation->Restart();
    else if (upgradeAnimation)
        upgradeAnimation->Stop();
}

Routine UIClubStatBar::Gain(int level, int nextLevel, int before) {
    constexpr float growSeconds = 0.28f, restSeconds = 0.1f, largest = 1.7f;
    constexpr const char* rising[] = {"club_gains_1", "club_gains_2", "club_gains_3"};
    ToggleAnimation(false, 0, 0);
    for (int i = level; i < std::min(nextLevel, static_cast<int>(upgradeSlots.size())); i++) {
        GameSounds::Play(rising[std::clamp(before++, 0, 2)]);
        const Ref<ImageView> point = upgradeSlots[static_cast<size_t>(i)];
        const Color colour = slots->GetColor();
        Views::Show(point, true);
        for (Progress growth(growSeconds); growth.Next(); co_await NextFrame()) {
            point->SetColor(Color::Lerp(Color::white, colour, growth.part * growth.part));
            point->Object().SetLocalScale(Vector3{1, 1, 1} * Easing::EaseOutCubic(growth.part, largest, 1 - largest, 1));
        }
        slots->SetFill(static_cast<float>(i + 1) / MostPoints);
        Views::Show(point, false);
        co_await Seconds(restSeconds);
    }
}
