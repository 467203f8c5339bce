#include "debug/capture/ScreenshotsMaker.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Image.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "engine/time/FrameRate.h"

REGISTER(ScreenshotsMaker) {
    FIELDS(folderBaseName, fileName, frameRate, framesToCapture);
}

void ScreenshotsMaker::OnWake() {
    FrameRate::SetCapture(frameRate);
}
void ScreenshotsMaker::OnDestroy() {
    FrameRate::SetCapture(0);
}

static Image Before(Camera& camera, const Color& background) {
    const CameraClear clear = std::exchange(camera.clear, CameraClear::Color);
    const Color color = std::exchange(camera.background, background);
    Image picture = Picture::Capture(camera);
    camera.clear = clear;
    camera.background = color;
    return picture;
}

void ScreenshotsMaker::OnLateFrame() {
    Camera* camera = Get<Camera>();
    if (!camera || videoFrame >= framesToCapture) {
        Log::Info("Complete! {} videoframes rendered. File names are 0 indexed)", videoFrame);
        SceneObject::Remove(*this);
        return;
    }
    const Image picture = WithoutBackground(Before(*camera, Color::black), Before(*camera, Color::white));
    Files::Write(Format("{}/{}.{:04}.png", folderBaseName, fileName, videoFrame), picture.ToPng());
    Log::Info("Rendered frame {}", videoFrame++);
}

Image ScreenshotsMaker::WithoutBackground(const Image& onBlack, const Image& onWhite) {
    Image picture(onBlack.width, onBlack.height);
    for (size_t i = 0; i < picture.pixels.size(); i++) {
        const Color32 dark = onBlack.pixels[i];
        const int opacity = 255 - (onWhite.pixels[i].r - dark.r);
        if (opacity <= 0) continue;
        const auto whole = [opacity](uint8_t part) { return static_cast<uint8_t>(std::min(part * 255 / opacity, 255)); };
        picture.pixels[i] = {whole(dark.r), whole(dark.g), whole(dark.b), static_cast<uint8_t>(std::min(opacity, 255))};
    }
    return picture;
}
