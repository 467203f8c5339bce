#pragma once

#include <string>
#include <vector>

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// A small menu; its buttons close it.
class UIExtraPopup final : public UIPopup {};

/// What UIComingSoonPopup says about a part of the game that opens later. Stands in its layout.
class UIAnnouncement final : public Component {
public:
    std::vector<std::string> screens;  // classes; none: whatever no other announcement is for
    Ref<Sprite> icon;
    std::string text;  // key
};

/// For what isn't there yet: says what will be there, and what the player can do until then.
class UIComingSoonPopup final : public UIPopup {
public:
    Ref<ImageView> icon;
    Ref<Text> tfDescription;

    /// Before it is shown.
    void Announce(std::string_view screenClass);

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
};
