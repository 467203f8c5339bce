#pragma once

#include "debug/UIDebugPage.h"
#include "debug/capture/ScreenRecorder.h"

class MeshRenderer;

/// Takes pictures and films of the game, and says what is to be seen in them.
class UIDebugUAPage final : public UIDebugPage {
    void Write() override;
    ScreenRecorder* Recorder();
    void WriteCamera();
    void WriteBalances();
    /// What the switches take out of the pictures.
    std::vector<Ref<SceneObject>> Unwanted() const;
    void ExportLargestMesh();

    ScreenRecorder::Format format = ScreenRecorder::Format::PNG;
    int seconds = 5;  // of films
    float FOV = 0;    // of pictures, in degrees; 0: that of the game
    bool IsUIVisible = false, IsInputUIVisible = true, IsNameVisible = true;
    Vector3 cameraOffset, cameraTurn;  // of pictures; the turn in degrees
    std::string last;                  // what was done last
};
