#include "engine/picture/Picture.h"

#include <filament/Renderer.h>

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Figure.h"
#include "engine/picture/RenderTexture.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/Stage.h"
#include "engine/picture/Views.h"
#include "engine/picture/WarmUp.h"
#include "engine/storage/Files.h"
#include "engine/time/Clocks.h"

// The renderer

namespace {

int screenWidth = 720, screenHeight = 1280;
void* window = nullptr;
PictureDetail chosenDetail = PictureDetail::Shadows;
bool adapts = false, rests = false;

bool IsSmooth() {
    return chosenDetail == PictureDetail::Smooth;
}

}  // namespace

bool Picture::DrawOffscreen(int width, int height) {
    return DrawOnWindow(nullptr, width, height);
}

bool Picture::DrawOnWindow(void* nativeWindow, int width, int height) {
    screenWidth = width;
    screenHeight = height;
    window = nativeWindow;
    adapts = window != nullptr;
    rests = false;
    chosenDetail = window ? PictureDetail::Smooth : PictureDetail::Shadows;
    return Gpu::Open(window, width, height);
}

void Picture::Rest() {
    rests = true;
}
void Picture::DrawNothing() {
    Gpu::Close();
}
bool Picture::IsDrawing() {
    return Gpu::Current() && !rests;
}

void Picture::SetSize(int width, int height) {
    if (width == screenWidth && height == screenHeight) return;
    screenWidth = width;
    screenHeight = height;
    if (Gpu* gpu = Gpu::Current()) gpu->SetScreen(window, width, height);
}
void Picture::SetDetail(PictureDetail most) {
    chosenDetail = most;
    adapts = false;
}
int Picture::Width() {
    return screenWidth;
}
int Picture::Height() {
    return screenHeight;
}

/// Steps down when frames take too long for two seconds on end; single long ones, such as while a scene loads, don't count. A machine that
/// was only busy gets the better picture back: it is tried again after a while, which gets longer with each time that it failed.
void Picture::AdaptDetail() {
    constexpr double longest = 1.0 / 32, hiccup = 0.2;
    double now = RealTime::Now(), took = now - lastDrawing;
    const bool wasStill = lastPicture != lastDrawing;  // which takes no time
    lastDrawing = now;
    if (!adapts || took > hiccup || wasStill) return;
    slowness = std::max(0.0, took > longest ? slowness + took : slowness - took * 2);
    quickness = std::max(0.0, took > longest ? quickness - took * 10 : quickness + took);
    const bool isTooSlow = slowness >= 2 && chosenDetail != PictureDetail::Plain;
    if (!isTooSlow && (quickness < patience || chosenDetail == PictureDetail::Smooth)) return;
    chosenDetail = static_cast<PictureDetail>(static_cast<int>(chosenDetail) + (isTooSlow ? -1 : 1));
    if (isTooSlow) patience *= 2;
    slowness = quickness = 0;
    Log::Info("Frames take {:.0f} ms: the picture gets {}", took * 1000, isTooSlow ? "simpler" : "better");
}

// What cameras look at

namespace {

WarmUp warmUp;

/// Textures begin with their upper row, which is the renderer's lower one: for them everything is drawn upside down.
Eye EyeOf(const Camera& camera, bool ontoTexture) {
    Eye eye;
    eye.owner = &camera;
    eye.place = Matrix4::Place(camera.Object().Position(), camera.Object().Rotation());
    eye.projection = camera.Projection();
    eye.nearest = camera.nearClip;
    eye.farthest = camera.farClip;
    eye.pixels = camera.PixelRect();
    eye.layers = camera.cullingMask;
    eye.shadows = camera.shadows && chosenDetail >= PictureDetail::Shadows;
    eye.replacement = camera.replacement;
    if (!ontoTexture) return eye;
    for (int column = 0; column < 4; column++) eye.projection(1, column) *= -1;
    eye.pixels.y = static_cast<float>(camera.target ? camera.target->Height() : Picture::Height()) - eye.pixels.YMax();
    return eye;
}

Eye ScreenEye() {
    Eye eye;
    eye.owner = &screenWidth;
    eye.pixels = {0, 0, static_cast<float>(screenWidth), static_cast<float>(screenHeight)};
    eye.projection = Matrix4::Orthographic(0, eye.pixels.width, 0, eye.pixels.height, -1000, 1000);
    eye.layers = uint64_t{1} << Figure::onScreen;
    return eye;
}

Views::Background BackgroundOf(const Camera& camera, const Lighting& lighting) {
    static const std::shared_ptr<Material> sky = Material::Find("sky");
    switch (camera.clear) {
        case CameraClear::Sky: return {Views::Background::Painted, {}, lighting.skybox ? lighting.skybox : sky};
        case CameraClear::Color: return {Views::Background::Fill, camera.background, nullptr};
        case CameraClear::Nothing: break;
    }
    return {};
}

Vector4 ToVector(const Color& color, float w = 1) {
    return {color.r, color.g, color.b, w};
}

}  // namespace

void Picture::RefreshLight() {
    Gpu& gpu = *Gpu::Current();
    LightValues values;
    values.sky = ToVector(lighting.AmbientFrom(Vector3::up));
    values.side = ToVector(lighting.AmbientFrom(Vector3::right));
    values.ground = ToVector(lighting.AmbientFrom(-Vector3::up));
    values.fogColor = ToVector(lighting.fogColor);
    if (lighting.fog) values.fogRange = {lighting.fogStart, 1 / std::max(lighting.fogEnd - lighting.fogStart, 0.01f), lighting.mostFog, 0};

    Vector3 shadowDirection;
    if (const Light* sun = Light::Sun()) {
        Vector3 direction = sun->Object().Forward();
        values.sun = ToVector(sun->color);
        values.sun = {values.sun.x * sun->intensity, values.sun.y * sun->intensity, values.sun.z * sun->intensity, 1};
        values.toSun = {-direction.x, -direction.y, -direction.z, sun->castsShadows ? sun->shadowStrength : 0};
        if (sun->castsShadows) shadowDirection = direction;
    }
    gpu.SetLight(values);
    gpu.views->SetShadowLight(shadowDirection);
}

void Picture::Refresh(const std::vector<Camera*>& cameras) {
    Gpu& gpu = *Gpu::Current();
    RefreshLight();
    gpu.views->BeginFrame();
    for (Camera* camera : cameras) gpu.views->Prepare(EyeOf(*camera, camera->target || IsSmooth()), BackgroundOf(*camera, lighting));
    const bool isSeen = std::ranges::any_of(cameras, [](const Camera* camera) { return !camera->target; });
    gpu.views->Prepare(ScreenEye(),
                       isSeen && IsSmooth() ? Views::Background{Views::Background::Painted, {}, SmoothedCameras()} : Views::Background{});
    RefreshRenderers(cameras);
    if (!cameras.empty() && !cameras.back()->target) warmUp.Step(EyeOf(*cameras.back(), IsSmooth()));
    for (FlatBatch* batch : Stage::Current().batches)
        if (const Figure* figure = batch->Show()) Count(*figure);
}

void Picture::Count(const Figure& figure) {
    cost.objects++;
    cost.drawCalls += static_cast<int>(figure.PartCount());
    cost.triangles += static_cast<int>(figure.IndexCount() / 3);
}

/// Shows what the cameras drew before.
std::shared_ptr<Material> Picture::SmoothedCameras() {
    static const std::shared_ptr<Material> smooth = Material::Create("smooth");
    if (!unsmoothed || unsmoothed->Width() != screenWidth || unsmoothed->Height() != screenHeight) {
        unsmoothed = RenderTexture::Create(screenWidth, screenHeight);
        smooth->SetTexture("_MainTex", unsmoothed);
        smooth->SetVector("_Pixel", {1 / static_cast<float>(screenWidth), 1 / static_cast<float>(screenHeight), 0, 0});
    }
    return smooth;
}

void Picture::RefreshRenderers(const std::vector<Camera*>& cameras) {
    cost = {};
    for (Renderer* renderer : Stage::Current().renderers) {
        int layer = renderer->Object().layer;
        auto eye = std::find_if(cameras.begin(), cameras.end(), [layer](const Camera* camera) { return camera->Sees(layer); });
        std::unique_ptr<Figure>& figure = renderer->figure;
        if (eye == cameras.end()) {
            if (figure) figure->Hide();
            continue;
        }
        if (!figure || figure->IsStale()) {
            figure = std::make_unique<Figure>();
            renderer->ShowAnew();
        }
        renderer->Show(*figure, **eye);
        figure->SetLayer(layer);
        figure->SetOrder(renderer->sortingOrder);
        figure->SetShadows(renderer->castShadows, renderer->receiveShadows);
        figure->Show();
        Count(*figure);
    }
}

// Drawing

void Picture::OnDrawing() {
    AdaptDetail();
    DrawFrame(false);
}

namespace {

std::vector<Camera*> CamerasInOrder() {
    std::vector<Camera*> cameras = Stage::Current().cameras;
    std::stable_sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) { return a->depth < b->depth; });
    return cameras;
}

/// Nobody sees what cameras show behind a menu that fills the screen. But scenes are made ready behind one: a camera that has just been
/// switched on is drawn all the same, and so are all of them until every shader is known.
std::vector<Camera*> WithoutHidden(std::vector<Camera*> cameras, bool isCovered) {
    static std::vector<Camera*> before;
    const std::vector<Camera*> known = std::exchange(before, cameras);
    if (isCovered && warmUp.IsDone())
        std::erase_if(cameras, [&](const Camera* camera) { return !camera->target && std::ranges::count(known, camera) > 0; });
    return cameras;
}

}  // namespace

/// Nothing on the screen has changed since it was drawn, or what did can wait. Now and then it's drawn all the same: a window may have been
/// covered.
bool Picture::IsStill(const std::vector<Camera*>& cameras) {
    constexpr double longest = 0.25, leisure = 0.8 / 30;  // two frames of 60 a second, however uneven
    const Views& views = *Gpu::Current()->views;
    const double since = lastDrawing - lastPicture;
    const bool isNew = since >= longest || views.SeesChange(ScreenEye().owner) || std::ranges::any_of(cameras, [&](const Camera* camera) {
                           return views.SeesChange(camera) && (!camera->isLeisurely || since >= leisure);
                       });
    if (isNew) lastPicture = lastDrawing;
    return !isNew;
}

Image Picture::DrawFrame(bool reads) {
    for (Camera* camera : CamerasInOrder()) camera->BeforeRender.Raise();
    const std::vector<Camera*> all = CamerasInOrder();  // which may be others now

    Image image;
    if (Gpu* gpu = IsDrawing() ? Gpu::Current() : nullptr) {
        const bool isCovered = std::ranges::any_of(Stage::Current().batches, [](const FlatBatch* batch) {
            return batch->visible && batch->coversScreen && batch->layer == Figure::onScreen;
        });
        std::vector<Camera*> cameras = WithoutHidden(all, isCovered);
        Refresh(cameras);
        auto firstOnScreen =
            std::stable_partition(cameras.begin(), cameras.end(), [](const Camera* camera) { return camera->target != nullptr; });
        const bool isNew = std::any_of(cameras.begin(), firstOnScreen, [gpu](const Camera* camera) {
            return gpu->views->SeesChange(camera) || !gpu->TwinOf(*camera->target).isDrawn;
        });
        for (auto camera = cameras.begin(); isNew && camera != firstOnScreen; ++camera)
            gpu->views->Draw(EyeOf(**camera, true), *(*camera)->target);

        std::vector<Camera*> onScreen(firstOnScreen, cameras.end());
        if (reads || !IsStill(onScreen)) image = DrawScreen(onScreen, reads);
    }
    for (Camera* camera : all) camera->AfterRender.Raise();
    return image;
}

Image Picture::DrawScreen(const std::vector<Camera*>& cameras, bool reads) {
    Gpu& gpu = *Gpu::Current();
    if (IsSmooth() && !cameras.empty()) DrawForSmoothing(cameras);
    gpu.renderer.beginFrame(gpu.screen);
    gpu.renderer.setClearOptions({{0, 0, 0, 1}, true, true});
    if (!IsSmooth())
        for (Camera* camera : cameras) {
            gpu.views->Draw(EyeOf(*camera, false));
            gpu.renderer.setClearOptions({{}, false, false});
        }
    gpu.views->Draw(ScreenEye());
    Image image;
    if (reads)
        image = gpu.views->Read(nullptr, screenWidth, screenHeight);
    else
        gpu.renderer.endFrame();
    gpu.FinishFrame();
    return image;
}

void Picture::DrawForSmoothing(const std::vector<Camera*>& cameras) {
    Gpu& gpu = *Gpu::Current();
    gpu.TwinOf(*unsmoothed).isDrawn = false;
    for (Camera* camera : cameras) gpu.views->DrawAhead(EyeOf(*camera, true), *unsmoothed);
}

void Picture::DrawNow(Camera& camera) {
    camera.BeforeRender.Raise();
    if (Gpu* gpu = IsDrawing() ? Gpu::Current() : nullptr) {
        std::shared_ptr<RenderTexture> target = camera.target;
        if (!target) camera.target = RenderTexture::Create(screenWidth, screenHeight);
        Refresh({&camera});
        gpu->views->Draw(EyeOf(camera, true), *camera.target);
        camera.target = target;
        if (!camera.IsActiveAndEnabled()) Forget(camera);
    }
    camera.AfterRender.Raise();
}

void Picture::Forget(Camera& camera) {
    if (Gpu* gpu = Gpu::Current()) gpu->views->Forget(&camera);
}

// Pictures of it

Image Picture::Capture() {
    return Current().DrawFrame(true);
}

Image Picture::Capture(Camera& camera) {
    std::shared_ptr<RenderTexture> before = camera.target, picture = RenderTexture::Create(screenWidth, screenHeight);
    camera.target = picture;
    Current().DrawNow(camera);
    camera.target = before;
    return picture->Read();
}

bool Picture::Capture(const std::string& path) {
    Image image = Capture();
    return !image.pixels.empty() && Files::Write(path, image.ToPng());
}
