#pragma once

#include <string>

#include "engine/objects/Component.h"

class Camera;
struct Image;

/// Writes so many frames of the camera beside it as pictures without a background, and then goes.
class ScreenshotsMaker final : public Component {
public:
    std::string folderBaseName = "Screenshots", fileName;  // the folder stands where the game was started
    int frameRate = 24, framesToCapture = 24;

    void OnWake() override;
    void OnLateFrame() override;
    void OnDestroy() override;

    /// What shines through is what differs between the same picture before black and before white.
    static Image WithoutBackground(const Image& onBlack, const Image& onWhite);

private:
    int videoFrame = 0;
};
