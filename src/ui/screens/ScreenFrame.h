#pragma once

#include "engine/animation/Clip.h"
#include "engine/objects/Component.h"

/// What the template of a kind of screens offers to the screens that are made from it:
///
///     <popup type="UIQuitPopup" title="quit_title" close="Signal_OnClose"> ...
class ScreenFrame final : public Component {
public:
    Ref<AnimationClip> show, hide;  // for screens without clips of their own
    NamedCall close;                // what the close button calls; there is none without it
    bool closesOutside = false;     // a tap beside the window does the same: for what is only read

    /// Shows the template's heading ("Header", with the text "tfTitle") with the translation of a key; an empty one is left to the screen's
    /// code.
    void SetTitle(const std::string& key);
    /// The colour of the heading: green, blue, yellow, red or purple.
    void SetTone(const std::string& tone);

    void OnWake() override;
};
