#pragma once

#include <string>
#include <vector>

#include "core/visual/UIParticlesManager.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "ui/widgets/UIEnhancedButton.h"

// Small components that fit an element to the screen or to its text.

/// Leaves room for a notch, on screens that have one.
class UIRatioAdapter final : public Component {
public:
    void OnWake() override;
};

/// Moves its element on long screens.
class UIElementRatioAdapter final : public Component {
public:
    Vector3 offset;  // in the world
    void OnWake() override;
};

/// Its size can be played with, and comes back.
class UIResizableObject final : public Component {
public:
    /// 0: its own size, 1: `resizeRate` times that.
    void Animate(float evaluation, float resizeRate);
    void ResetToOriginalScale();
    void OnWake() override { originalScale = Object().LocalScale(); }

private:
    Vector3 originalScale{1, 1, 1};
};

/// Makes a panel as large as its text, and a margin.
class UITextAutoFit final : public Component {
public:
    Ref<Text> tfLabel;
    Ref<RectPlace> targetTransform;
    float extraMargin = 25;
    float fixMaxSize = -1;  // the text's own share at most, across only; below 0: the label's size
    bool isHorizontal = true;

    void Setup(const std::string& text);
    void SetupAndTranslate(const std::string& key);
};

/// A line as long as the text above it.
class UIUnderline final : public Component {
public:
    Ref<Text> tfText;
    void OnWake() override;
    void OnFrame() override;

private:
    std::string str;
    bool isFitted = false;
};

/// One tab of a screen.
class UITabButtonSelector final : public Component {
public:
    Ref<UIEnhancedButton> button;
    Ref<Text> Textfield;
    Ref<SceneObject> SelectedImage, DisabledImage;
    Color textSelectedColor = Color::white, textUnselectedColor = Color::white;

    void Setup(const std::string& key);
    void SetSelected(bool isActive);
};

/// More pictures that belong to an element.
class UIGfxExtensions final : public Component {
public:
    std::vector<Ref<SceneObject>> gfxExtensions;
};

/// Puts the particle effects below its object into a group that is stopped and played together.
class UIParticleHandler final : public Component {
public:
    ParticleType ParticlesType = ParticleType::Shop;
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    std::vector<Ref<ParticleSystem>> allParticles;
};
