#pragma once

#include <vector>

#include "core/visual/CountdownShower.h"
#include "menu/MenuElement.h"
#include "seasons/pass/UISeasonBar.h"
#include "seasons/pass/UISeasonNextReward.h"

class Button;

/// The season on the home page, in its own look: prizes that wait, else how far the player is, else when it begins or that it's over.
class UISeasonMainButton final : public Component, public MenuElement {
public:
    Ref<SceneObject> root;
    Ref<Text> tfTitle, tfClaim, tfComingSoon, tfEnded;
    Ref<SceneObject> claimGroup, otherGroup, activeGroup, comingSoonGroup, endedGroup, timerBadge;
    Ref<ImageView> barBackground;
    Ref<UISeasonBar> bar;
    Ref<CountdownShower> countdown;
    Ref<UISeasonNextReward> nextReward;
    Ref<Button> button;
    std::vector<Ref<Outline>> outlines;  // of the texts that say when

    void Setup(MenuMoment) override { Show(); }
    void Signal_OnRelease();

    void OnWake() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void Show();
    void ShowPhase(const SeasonBundleData& theme);

    double themeMissedAt = -1;  // game time; -1 when it's here, or not wanted
};
