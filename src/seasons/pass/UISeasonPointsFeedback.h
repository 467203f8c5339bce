#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// The season points of a match fly in over the reward page, and it goes by itself.
class UISeasonPointsFeedback final : public UIPopup {
public:
    Ref<ClipPlayer> anim;
    Ref<Text> tfAmount;
    Ref<SceneObject> claimGroup;  // prizes wait

    /// From a place in the world.
    void ShowAnimation(const Vector3& position, int amount);
    /// Seconds.
    float GetAnimTime() const { return anim->Length(); }

    void PlayShowSound() override;
    void PlayHideSound() override {}
    void OnBackButton() override {}
    void InvokeShowStart() override;
    void OnFrame() override;

private:
    float animTime = -1;  // seconds left; -1 when it doesn't run
};
