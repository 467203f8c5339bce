#pragma once

#include <string>

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Text.h"
#include "engine/data/Enumeration.h"
#include "ui/widgets/UIEnhancedButton.h"

/// One button of the footer: raised while its page is the one that shows.
class UIFooterButton final : public Component {
public:
    enum class States { Normal, Selected };

    std::string LocalizationTextCode;
    std::string page;             // class of the page that it leads to
    Ref<SceneObject> opensLater;  // shown while that page is no part of the game
    Ref<UIEnhancedButton> bt;
    Ref<ClipPlayer> Anim;  // "UIFooter@ButtonSelect", "UIFooter@ButtonDeSelect", "UIFooter@ButtonBounce"
    Ref<Text> TfButtonText;
    Ref<SceneObject> GoBg;
    float textStartScale = 1, textEndScale = 1;
    Color TextUnselectedColor = Color::white, TextSelectedColor = Color::white;

    void SetupText();
    void Select();
    void DeSelect();
    bool IsSelected() const { return selected; }
    /// Only the looks.
    void SetState(States state) { state == States::Selected ? SelectedState() : NormalState(); }
    void NormalState();
    void SelectedState();
    /// Invites the player to come here.
    void Wobble();

    void OnWake() override;

private:
    void ShowState(States state);

    States currentState = States::Normal;
    bool selected = false;
};
