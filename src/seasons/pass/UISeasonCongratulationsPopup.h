#pragma once

#include "content/downloads/PackRecords.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// The player has mastered the season: its badge is his.
class UISeasonCongratulationsPopup final : public UIPopup {
public:
    Ref<Text> tfCompleted, tfDescription;
    Ref<SceneObject> loading;
    Ref<ImageView> icon;

    void Signal_OnContinueRelease();

    void InvokeShowStart() override;
    void OnBackButton() override { Signal_OnContinueRelease(); }

private:
    void ShowBadge(Sprite* badge);
    void OnBadgeLoaded(int badgeId, const BadgeData& badge);

    int ID = -1;  // of the badge
};
