#pragma once

#include <string>

#include "engine/data/Enumeration.h"
#include "engine/objects/Component.h"

/// A badge that takes the place of a plain button.
class UIPromoBadgeController_Shop : public Component {
public:
    Ref<SceneObject> btDefault;  // hidden as soon as the badge is there

    void OnWake() override;
};

/// One that comes and goes by the clips of the player beside it. What is cut off because a parent was hidden goes on afterwards.
class UIPromoBadgeController final : public UIPromoBadgeController_Shop {
public:
    enum class BadgeType { MINI, MAXI };

    std::string enterAnimName, exitAnimName;
    float enterAnimSpeed = 1, exitAnimSpeed = 1;

    void OnShow();
    void Hide();
    void StartExitAnim();
    float GetExitAnimationDuration() const;  // seconds
    /// Once hidden so, only this shows it again.
    void SetVisible(bool isVisible);

    void OnWake() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    void SetupPromoBadge();

    bool isBadgeVisibilityLocked = false;
    std::string currentAnimBeforeDisable;  // empty while it stands still
    float currentAnimTimeBeforeDisable = 0;
};
VALUE_NAMES(UIPromoBadgeController::BadgeType, MINI, MAXI)
