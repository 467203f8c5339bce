#pragma once

#include "engine/canvas/Text.h"
#include "ui/effects/UIAnimateFloating.h"
#include "ui/screens/UIObject.h"

/// A speech balloon that bobs beside something and goes by itself, or at a tap.
///
///     UIManager::Instance->Get<UIBalloon>()->Setup("free_rewards_baloon", button->Object().Position());
///     UIManager::Instance->Show<UIBalloon>();
class UIBalloon final : public UIPopup {
public:
    Ref<Text> text;
    Ref<RectPlace> contentPanel, tail;
    Ref<UIAnimateFloating> floatingAnimation;

    /// The key of its text, and where it stands in the world. Takes effect at the next showing.
    void Setup(const std::string& textId, Vector2 position, float closeTime = 3, bool autocloses = true);
    /// As large as the container.
    void Setup(const std::string& textId, Vector2 position, const RectPlace* container, float closeTime = 3, bool autocloses = true);

    void OnTapRelease();

    void InvokeShowStart() override;
    void InvokeHideStart() override;
    void OnFrame() override;

private:
    std::string textId;
    Vector2 position;  // in the world
    bool autocloses = true;
    float closeTime = 3, elapsed = 0;
};
