#pragma once

#include <array>

#include "config/build/BuildConfigurationHandling.h"
#include "debug/DebugConsole.h"
#include "debug/UIDebugPage.h"
#include "engine/data/Dates.h"

/// Where the game finds its servers and files. Choices are kept at once; the running game follows when the page closes.
class UIDebugConfigurationPage final : public UIDebugPage {
public:
    void OnWake() override;
    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    void Write() override;

    // Values of the build configuration
    void FillInDropDownWithBuildConfigurationData(const Label& label, BuildConfigurationData& data, bool& pending);
    void OpenCustomInput(BuildConfigurationData& data);
    void WriteCustomInput(const std::string& name, BuildConfigurationData& data, bool& pending);
    void ChooseServer(const std::string& key);
    void UpdateCustomServerRow();
    void Signal_SaveServerCustomData();
    void Take(const std::string& name, const BuildConfigurationData& data, bool& pending);
    void Restore(BuildConfigurationPredefinedSet set);
    static void UpdateBTLState();

    // The clock value: tools may read it, the game's own clocks don't
    void WriteTimestamp();
    void Signal_OnTimestampClick();
    void Signal_OnSaveTimestampClick();
    void Signal_OnUseDeviceDateTimeClick();
    void EndTimestampInput();
    DateTime GetDateTimeFromTimestampPanel();
    void SetTimestampPanelWithDateTime(const DateTime& date);

    void Signal_ClearBundleCache();
    void ClearSettings();
    void ApplyPendingChanges();
    void TellValues();

    Ref<DebugConsole> console;
    bool firstTime = true;
    bool pendingServerChange = false, pendingConfigChange = false, pendingAssetBundleChange = false, pendingTimestampChange = false;

    const BuildConfigurationData* customValue = nullptr;  // whose own text is being typed
    std::string customText;
    std::array<std::string, 3> customServer;  // address and ports
    bool isTimestampPanelOpen = false;
    std::string timestampOldValue;               // when the panel was opened
    std::array<std::string, 6> timestampFields;  // from the year to the second
};
