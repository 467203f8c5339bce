#pragma once

#include <future>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/objects/Component.h"

class Camera;
class RenderTexture;
struct Image;

/// Writes what the camera beside it sees into numbered files: a film that begins with it, and single pictures, also with the key K.
class ScreenRecorder final : public Component {
public:
    enum class Format { RAW, JPG, PNG, PPM };

    int captureWidth = 1920, captureHeight = 1080;
    bool withInterface = false;              // the whole screen as the player sees it, in its own size
    Ref<SceneObject> hideGameObject;         // while a picture is taken
    bool optimizeForManyScreenshots = true;  // keeps what it draws into
    Format format = Format::PPM;
    int frameRate = 25;
    std::string folder;  // "screenshots" in the player's folder when empty
    std::string clipName = "Clip";
    int clipLength = 0;  // number of the film's last frame

    void CaptureScreenshot() { captureScreenshot = true; }
    /// Another film, that begins now.
    void Record(int frames) { clipLength = counter + frames - 1; }

    void OnLateFrame() override;
    void OnDestroy() override;

private:
    void Take();
    Image Draw(Camera& camera);
    std::string UniqueFilename(const Image& picture);
    std::string BytesOf(const Image& picture) const;

    NotCloned<std::shared_ptr<RenderTexture>> renderTexture;
    NotCloned<std::vector<std::future<void>>> writing;
    int counter = 0;      // number of the next file
    std::string counted;  // the files that it counts
    bool captureScreenshot = false, captureVideo = false;
};
VALUE_NAMES(ScreenRecorder::Format, RAW, JPG, PNG, PPM)
