#pragma once

#include "core/scene/Manager.h"

/// Decides at each session start whether the player is told what this version brings: once for a version, and not in the tutorial.
class WhatsNewManager final : public Manager<WhatsNewManager> {
public:
    void OnSessionState();
    bool CanWhatsNewBeShown() const { return IsWhatsNewEligible && IsWhatsNewPopupEnable(); }
    void OnWhatsNewPopupShown();
    /// A guest who tried to sign in with a social network; a try that failed isn't a new player's first session.
    void ReceivedUpgradeGuest(bool success) { NotSwitchedToFacebook = success; }
    static bool IsWhatsNewPopupEnable();

    void OnWake() override;
    void OnStart() override;

private:
    void ShowIfThereIsAny();

    bool IsWhatsNewEligible = false, NotSwitchedToFacebook = true;
};
