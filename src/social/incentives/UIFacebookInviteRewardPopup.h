#pragma once

#include <memory>

#include "config/player/Earning.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Coins for friends who came into the game thanks to the player.
class UIFacebookInviteRewardPopup final : public UIPopup {
public:
    Ref<Text> TfDescr, TfAmount, TfChallenge;
    Ref<SceneObject> IconProduct, CollectBtn, ChallengeBtn;
    Ref<SceneObject> collectFx;  // plays by itself when it is shown

    void Signal_OnCollectRelease();
    void Signal_OnChallengeRelease();

    void InvokeShowStart() override;
    void InvokeHideStart() override;
    /// Collects first.
    void OnBackButton() override;

private:
    std::string Description() const;
    Routine OfferChallenge();
    std::vector<std::string> newFriends;  // ids
    std::shared_ptr<Earning> reward;
};
