#pragma once

#include "debug/DebugConsole.h"
#include "debug/UIDebugPage.h"

class OperatorInitializer;

/// Fetches packs that are only there for this, shows what they bring, and lets them go again.
class UIDebugPackTrialPage final : public UIDebugPage {
public:
    void OnWake() override;
    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    void Write() override;

    Ref<DebugConsole> console;
    Ref<OperatorInitializer> trial;
};
