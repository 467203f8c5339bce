#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Tells why there is no connection, with one button to go on.
class UINetworkPopup final : public UIPopup {
public:
    Ref<Text> tfTitle, message, tfRetry;

    static inline std::string mex;      // what the next showing says, in the player's language
    static inline bool banned = false;  // the last showing was about a ban

    /// The popup that is up tells about a ban instead.
    void SetupForBanned(const std::string& idText);
    void Signal_OnBtRetryRelease();

    void InvokeShowStart() override;
    void InvokeHideStart() override;
    void OnBackButton() override {}
};
