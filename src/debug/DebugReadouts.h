#pragma once

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

// Numbers in a corner of the screen, above everything and never in the way of a finger.

/// Frames a second, twice a second.
class UIFpsCounter final : public UISharedObject {
public:
    Ref<Text> tfFps;

    void OnWake() override { BaseOffset = Offset = OffsetType::Debug; }
    void OnFrame() override;

private:
    int frames = 0;
    float seconds = 0;
};

/// Whether the link to the game server stands, and how quickly it answers.
class UIDebugNetworkConnection final : public UISharedObject {
public:
    Ref<Text> tfState, tfPing;

    void OnWake() override { BaseOffset = Offset = OffsetType::Debug; }
    void OnFrame() override;
};
