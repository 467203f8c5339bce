#pragma once

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

/// A balloon over the footer's button "Friends" that promises guests a prize for signing in: for a few seconds, once every few sessions,
/// when the player comes home from a match.
class UIFacebookBadgeIncentivizer final : public Component {
public:
    Ref<SceneObject> content;
    Ref<Text> TfFacebookDescr;
    Ref<ImageView> facebookCurrencyIcon;

    void DismissBadge() { endsAt = 0; }
    void ShowFacebookPopup();

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override { wasFooterHidden = true; }

private:
    static bool CanShowBadgeForTheSession();
    void TryToActivateBadgeIncentivizer();
    Routine Stay(float delay);

    bool wasFooterHidden = false, hasStarted = false;
    double endsAt = 0;  // on the real clock
};
