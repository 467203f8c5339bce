#pragma once

#include "config/build/BuildConfigurationHandling.h"
#include "debug/UIDebugPage.h"
#include "debug/servers/DebugConsole.h"

/// Where the game finds its servers and files. Choices are kept at once; the running game follows when the page closes.
class UIDebugConfigurationPage final : public UIDebugPage {
public:
    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    void Write() override;
    /// A value of the build configuration, with a text of one's own besides its choices.
    void Value(const std::string& name, BuildConfigurationData& data, bool& pending);
    void Take(const std::string& name, const BuildConfigurationData& data, bool& pending);
    void TakeServer(const std::string& address);
    void TakeTime(const std::string& text);
    void Restore(BuildConfigurationPredefinedSet set);
    static void UpdateBTLState();
    void ClearBundleCache();
    void ClearSettings();
    void TellValues();
    void ApplyPendingChanges();

    DebugConsole console;
    bool wasOpen = false;
    bool pendingServerChange = false, pendingConfigChange = false, pendingAssetBundleChange = false;
};
