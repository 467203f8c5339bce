#pragma once

#include "engine/canvas/Text.h"
#include "ui/widgets/UIEnhancedButton.h"

/// Opens the maker's board of news; its badge counts what the player hasn't read.
class UINewsfeedButton final : public Component {
public:
    Ref<UIEnhancedButton> NewsButton;
    Ref<SceneObject> NewsBadge;
    Ref<Text> NewsNumber;

    void SetNewsNumber(int unread);
    void SetEnable(bool on) { NewsButton->SetInteractable(on); }

    void Signal_OnBtNewsRelease();
};
