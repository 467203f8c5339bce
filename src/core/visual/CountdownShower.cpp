#include "core/visual/CountdownShower.h"

#include <algorithm>

#include "core/platform/PluginsUtils.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "core/time/TimeManager.h"
#include "engine/canvas/Text.h"

REGISTER(CountdownShower) {
    FIELDS(useActiveText, activeTextId, targetToReplace, useFinishedText, finishedTextId, useNotSetText, notSetTextId);
}

void CountdownShower::OnWake() {
    textUi = Get<Text>();
}

void CountdownShower::OnEnable() {
    if (!Translation::IsReady()) return;
    activeText = Translation::Text(activeTextId);
    notSetText = Translation::Text(notSetTextId);
    finishedText = Translation::Text(finishedTextId);
    if (remainingTimeAtSetup == NotSet) ShowNotSet();
    forceUpdate = true;
}

void CountdownShower::SetRemainigTime(float seconds) {
    eventCalled = false;
    remainingTimeAtSetup = seconds;
    timeAtSetup = PluginsUtils::GetNativeRealtimeSinceStartup();
    shouldUpdate = forceUpdate = true;
    Update();
}

void CountdownShower::Reset() {
    eventCalled = shouldUpdate = false;
    remainingTimeAtSetup = NotSet;
    lastUpdateTime = 0;
    ShowNotSet();
}

void CountdownShower::Refresh() {
    Object().SetActive(false);
    Object().SetActive(true);
}

void CountdownShower::Update() {
    constexpr double SecondsBetweenTexts = 0.5;
    bool isForced = forceUpdate && remainingTimeAtSetup != NotSet;
    if (!textUi || (!shouldUpdate && !isForced)) return;
    if (TimeManager::time() - lastUpdateTime <= SecondsBetweenTexts && !isForced) {
        forceUpdate = false;
        return;
    }
    forceUpdate = false;

    double remaining = remainingTimeAtSetup - (PluginsUtils::GetNativeRealtimeSinceStartup() - timeAtSetup);
    if (remaining < 0 && useFinishedText) {
        shouldUpdate = false;
        Show(finishedText);
    } else {
        lastUpdateTime = TimeManager::time();
        Show(TimeText(remaining));
    }
    if (remaining > 0 || eventCalled) return;
    eventCalled = true;
    OnTimeEnd.Raise();
}

std::string CountdownShower::TimeText(double remaining) const {
    std::string time = UIUtils::SecondsToTimeStringFull(remaining, 2, false);
    if (!useActiveText || targetToReplace.empty()) return useActiveText ? activeText : time;
    std::string text = activeText;
    for (size_t at = text.find(targetToReplace); at != std::string::npos; at = text.find(targetToReplace, at + time.size()))
        text.replace(at, targetToReplace.size(), time);
    return text;
}

void CountdownShower::Show(const std::string& text) {
    if (textUi && textUi->GetText() != text) textUi->SetRichText(text);
}

void CountdownShower::ShowNotSet() {
    Show(useNotSetText ? notSetText : "");
}
