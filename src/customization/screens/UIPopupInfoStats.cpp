#include "customization/screens/UIPopupInfoStats.h"

#include "config/texts/LocalizationManager.h"
#include "customization/screens/Views.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIPopupInfoStats, UIPopup) {
    FIELDS(PowerTitle, PowerDesc, AccuracyTitle, AccuracyDesc, GuidelineTitle, GuidelineDesc, footer);
    METHODS(Signal_OnCloseRelease);
}

void UIPopupInfoStats::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    auto write = [](const Ref<Text>& text, const char* key, const char* end = "") {
        Views::Write(text, LocalizationManager::GetLocaleString(key) + end);
    };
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
    if (StateManager::AppStateManager* history = StateManager::AppStateManager::Instance()) history->Back(false);
    UIManager::Instance->Hide(*this);
}
