#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"
#include "ui/states/AppStateManager.h"

/// Where the player is, in words, for developers.
class UIAppStateShower final : public UISharedObject {
public:
    Ref<Text> tfMajor, tfMinor, tfExtra;
    Ref<SceneObject> extraBox;

    void Signal_OnClose();

    void OnWake() override;
    void InvokeShowStart() override;

private:
    void OnMajorChanged(StateManager::State, StateManager::State) { Refresh(); }
    void OnMinorChanged(StateManager::Step, StateManager::Step) { Refresh(); }
    void OnExtraAdded(AppStateManager::ExtraStateData) { Refresh(); }
    void OnExtraRemoved(StateManager::ExtraState) { Refresh(); }
    void Refresh();
};
