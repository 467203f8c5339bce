#include "ui/states/UIAppStateShower.h"

#include "ui/screens/UIManager.h"

REGISTER(UIAppStateShower, UISharedObject) {
    FIELDS(tfMajor, tfMinor, tfExtra, extraBox);
    METHODS(Signal_OnClose);
}

void UIAppStateShower::OnWake() {
    UISharedObject::OnWake();
    BaseOffset = Offset = OffsetType::Debug;
    AppStateManager* states = AppStateManager::Instance();
    if (!states) return;
    states->MajorStateChanged.Add(this, &UIAppStateShower::OnMajorChanged);
    states->MinorStateChanged.Add(this, &UIAppStateShower::OnMinorChanged);
    states->ExtraStateAdded.Add(this, &UIAppStateShower::OnExtraAdded);
    states->ExtraStateRemoved.Add(this, &UIAppStateShower::OnExtraRemoved);
}

void UIAppStateShower::InvokeShowStart() {
    UISharedObject::InvokeShowStart();
    Refresh();
}

void UIAppStateShower::Refresh() {
    const AppStateManager* states = AppStateManager::Instance();
    if (!states) return;
    if (tfMajor) tfMajor->SetText(Name(states->CurrentMajor()));
    if (tfMinor) tfMinor->SetText(states->CurrentMinor().value_or(""));
    std::string extras;
    for (const auto& data : states->GetAllExtraStates()) extras += (extras.empty() ? "" : "\n") + Name(data.extraState);
    if (tfExtra) tfExtra->SetText(extras);
    if (extraBox) extraBox->SetActive(!extras.empty());
}

void UIAppStateShower::Signal_OnClose() {
    UIManager::Instance->Hide(*this);
}
