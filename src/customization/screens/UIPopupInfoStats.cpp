#include "customization/screens/UIPopupInfoStats.h"

#include "core/text/Translation.h"
#include "customization/screens/Views.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIPopupInfoStats, UIPopup) {
    FIELDS(PowerTitle, PowerDesc, AccuracyTitle, AccuracyDesc, GuidelineTitle, GuidelineDesc, footer);
    METHODS(Signal_OnCloseRelease);
}

void UIPopupInfoStats::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    auto write = [](const Ref<Text>& text, const char* key, const char* end = "") { Views::Write(text, Translation::Text(key) + end); };
    write(PowerTitle, "stat_power", ":");
    write(PowerDesc, "stats_power_desc");
    write(AccuracyTitle, "stat_accuracy", ":");
    write(AccuracyDesc, "stats_accuracy_desc");
    write(GuidelineTitle, "stat_guideline", ":");
    write(GuidelineDesc, "stats_guideline_desc");
    write(footer, "stats_footer_desc");
    StateManager::AppStateManager::ChangeMinor("InfoStatsPopup");
}

void UIPopupInfoStats::Signal_OnCloseRelease() {
    StateManager::AppStateManager::StepBack(false);
    UIManager::Instance->Hide(*this);
}
