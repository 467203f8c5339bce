#pragma once

#include "engine/canvas/Text.h"
#include "engine/data/Enumeration.h"
#include "ui/screens/UIObject.h"

/// Up while the player signs in. Gives up by itself when nothing closes it in time.
class UIWaitConnectPopup final : public UIPopup {
public:
    enum class ConnectionSituation { None = -1, Facebook, Guest, FakeLogin, Google, Apple };

    Ref<Text> TfConnectingLabel;
    Ref<SceneObject> loadingIcon;
    float timeLimit = 15;  // seconds; they don't pass while another service has the screen

    /// Not in a match that can be resumed: the player goes on there.
    static void ShowConnectingMessage(ConnectionSituation situation);
    static std::string GetLocalizationTag(ConnectionSituation situation);
    /// Last words of the popup that is up.
    static void ShowCustomMessageToBeClosedAfterDelay(const std::string& key, float delay);

    void SetText(const std::string& key);
    void CloseAfterDelaySeconds(float delay);

    void InvokeShowStart() override;
    void InvokeHideStart() override;
    void OnFrame() override;
    void OnBackButton() override {}
    void PlayShowSound() override {}
    void PlayHideSound() override {}

private:
    Routine Close(float delay);
    void OnInvitationGone(UIObject* invitation);

    float time = 0;
};

using ConnectionSituation = UIWaitConnectPopup::ConnectionSituation;
VALUE_NAMES(ConnectionSituation, None, Facebook, Guest, FakeLogin, Google, Apple)
