#include "debug/capture/ScreenRecorder.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/device/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Image.h"
#include "engine/picture/Picture.h"
#include "engine/picture/RenderTexture.h"
#include "engine/storage/Files.h"
#include "engine/time/FrameRate.h"

REGISTER(ScreenRecorder) {
    FIELDS(captureWidth, captureHeight, hideGameObject, optimizeForManyScreenshots, format, frameRate, folder, clipName, clipLength);
}

void ScreenRecorder::OnLateFrame() {
    const bool isFilming = counter <= clipLength;
    if (std::exchange(captureVideo, isFilming) != isFilming) {
        FrameRate::SetCapture(isFilming ? frameRate : 0);
        if (!isFilming) Log::Info("Render finished");
    }
    if (std::exchange(captureScreenshot, false) || captureVideo || Input::WentDown(Key::K)) Take();
}

void ScreenRecorder::OnDestroy() {
    if (captureVideo) FrameRate::SetCapture(0);
}

Image ScreenRecorder::Draw(Camera& camera) {
    if (withInterface) return Picture::Capture();
    if (!*renderTexture) renderTexture = RenderTexture::Create(captureWidth, captureHeight);
    const std::shared_ptr<RenderTexture> screen = std::exchange(camera.target, *renderTexture);
    camera.Render();
    camera.target = screen;
    Image picture = (*renderTexture)->Read();
    if (!optimizeForManyScreenshots) renderTexture->reset();
    return picture;
}

void ScreenRecorder::Take() {
    Camera* camera = Get<Camera>();
    if (!camera) return;
    const bool hides = hideGameObject && hideGameObject->IsActiveSelf();
    if (hides) hideGameObject->SetActive(false);
    const Image picture = Draw(*camera);
    if (hides) hideGameObject->SetActive(true);

    std::erase_if(*writing,
                  [](const std::future<void>& one) { return one.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    writing->push_back(std::async(std::launch::async, [bytes = BytesOf(picture), file = UniqueFilename(picture)] {
        if (Files::Write(file, bytes)) Log::Info("Wrote screenshot {} of size {}", file, bytes.size());
    }));
}

/// Goes on after the files that are there.
std::string ScreenRecorder::UniqueFilename(const Image& picture) {
    const std::string ending = format == Format::RAW ? ".raw" : format == Format::JPG ? ".jpg" : format == Format::PNG ? ".png" : ".ppm";
    const std::string start = ::Format("{}_{}x{}", clipName, picture.width, picture.height);
    if (folder.empty()) folder = Files::PlayerFolder() + "/screenshots";
    if (std::exchange(counted, start + ending) != start + ending) {
        const int before = counter;
        counter = static_cast<int>(std::ranges::count_if(
            Files::List(folder), [&](const std::string& file) { return file.starts_with(start) && file.ends_with(ending); }));
        clipLength += counter - before;
    }
    return ::Format("{}/{}.{:04}{}", folder, start, counter++, ending);
}

std::string ScreenRecorder::BytesOf(const Image& picture) const {
    if (format == Format::PNG) return picture.ToPng();
    if (format == Format::JPG) return picture.ToJpeg();
    std::string bytes = format == Format::PPM ? ::Format("P6\n{} {}\n255\n", picture.width, picture.height) : "";
    bytes.reserve(bytes.size() + picture.pixels.size() * 3);
    for (const Color32& pixel : picture.pixels)
        for (const uint8_t part : {pixel.r, pixel.g, pixel.b}) bytes += static_cast<char>(part);
    return bytes;
}
