#pragma once

#include <future>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/math/Vector.h"
#include "engine/objects/Component.h"

class Camera;
class RenderTexture;
struct Image;

/// Writes what the camera beside it sees into numbered files: a film of so many frames, and single pictures, also with the key K.
class ScreenRecorder final : public Component {
public:
    enum class Format { RAW, JPG, PNG, PPM };

    int captureWidth = 1920, captureHeight = 1080;
    bool withInterface = false;              // the whole screen as the player sees it, in its own size
    float fieldOfView = 0;                   // of the pictures, in degrees; 0: that of the game
    Vector3 cameraOffset, cameraTurn;        // of the pictures, as seen from the game's camera; the turn in degrees
    Ref<SceneObject> hideGameObject;         // while a picture is taken
    std::vector<Ref<SceneObject>> hidden;    // the same, for as many as one likes
    bool optimizeForManyScreenshots = true;  // keeps what it draws into
    Format format = Format::PPM;
    int frameRate = 25;
    std::string folder;  // "screenshots" in the player's folder when empty
    std::string clipName = "Clip";
    int clipLength = 0;  // number of the film's last frame

    void CaptureScreenshot() { captureScreenshot = true; }
    /// A film that begins now.
    void Record(int frames);
    bool IsRecording() const { return captureVideo; }

    void OnLateFrame() override;
    void OnDestroy() override;

private:
    void Take();
    /// With the offsets and the field of view of the pictures.
    Image DrawFromItsPlace(Camera& camera);
    Image Draw(Camera& camera);
    std::string UniqueFilename();
    std::string BytesOf(const Image& picture) const;

    NotCloned<std::shared_ptr<RenderTexture>> renderTexture;
    NotCloned<std::vector<std::future<void>>> writing;
    int counter = -1;  // number of the next file; -1 before the folder was looked at
    bool captureScreenshot = false, captureVideo = false;
};
VALUE_NAMES(ScreenRecorder::Format, RAW, JPG, PNG, PPM)
