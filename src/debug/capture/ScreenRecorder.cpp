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
    Field("captureWidth", &ScreenRecorder::captureWidth);
    Field("captureHeight", &ScreenRecorder::captureHeight);
    Field("hideGameObject", &ScreenRecorder::hideGameObject);
    Field("optimizeForManyScreenshots", &ScreenRecorder::optimizeForManyScreenshots);
    Field("format", &ScreenRecorder::format);
    Field("frameRate", &ScreenRecorder::frameRate);
    Field("folder", &ScreenRecorder::folder);
    Field("clipName", &ScreenRecorder::clipName);
    Field("clipLength", &ScreenRecorder::clipLength);
}

void ScreenRecorder::Record(int frames) {
    UniqueFilename();
    clipLength = --counter + frames - 1;
    captureVideo = true;
    FrameRate::SetCapture(frameRate);
}

void ScreenRecorder::OnLateFrame() {
    if (captureVideo && counter > clipLength) {
        Log::Info("Render finished");
        captureVideo = false;
        FrameRate::SetCapture(0);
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

Image ScreenRecorder::DrawFromItsPlace(Camera& camera) {
    SceneObject& eye = camera.Object();
    const Vector3 position = eye.LocalPosition();
    const Quaternion rotation = eye.LocalRotation();
    const float angle = std::exchange(camera.fieldOfView, fieldOfView > 0 ? fieldOfView : camera.fieldOfView);
    eye.SetLocalPosition(position + rotation * cameraOffset);
    eye.SetLocalRotation(rotation * Quaternion::Euler(cameraTurn));
    Image picture = Draw(camera);
    eye.SetLocalPosition(position);
    eye.SetLocalRotation(rotation);
    camera.fieldOfView = angle;
    return picture;
}

void ScreenRecorder::Take() {
    Camera* camera = Get<Camera>();
    if (!camera) return;
    std::vector<Ref<SceneObject>> away = hidden;
    away.push_back(hideGameObject);
    std::erase_if(away, [](const Ref<SceneObject>& one) { return !one || !one->IsActiveSelf(); });
    for (const Ref<SceneObject>& one : away) one->SetActive(false);
    const Image picture = DrawFromItsPlace(*camera);
    for (const Ref<SceneObject>& one : away) one->SetActive(true);

    std::erase_if(*writing,
                  [](const std::future<void>& one) { return one.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    writing->push_back(std::async(std::launch::async, [bytes = BytesOf(picture), file = UniqueFilename()] {
        if (Files::Write(file, bytes)) Log::Info("Wrote screenshot {} of size {}", file, bytes.size());
    }));
}

std::string ScreenRecorder::UniqueFilename() {
    const std::string ending = format == Format::RAW ? ".raw" : format == Format::JPG ? ".jpg" : format == Format::PNG ? ".png" : ".ppm";
    const std::string start = ::Format("{}_{}x{}", clipName, captureWidth, captureHeight);
    if (counter < 0) {
        if (folder.empty()) folder = Files::PlayerFolder() + "/screenshots";
        counter = static_cast<int>(std::ranges::count_if(
            Files::List(folder), [&](const std::string& file) { return file.starts_with(start) && file.ends_with(ending); }));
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
