#include "engine/picture/Views.h"

#include <filament/Camera.h>
#include <filament/Engine.h>
#include <filament/LightManager.h>
#include <filament/MaterialInstance.h>
#include <filament/RenderableManager.h>
#include <filament/Renderer.h>
#include <filament/Scene.h>
#include <filament/Texture.h>
#include <filament/View.h>
#include <filament/Viewport.h>
#include <utils/EntityManager.h>

#include <algorithm>
#include <bit>
#include <map>

#include "engine/picture/CardFigure.h"
#include "engine/picture/CardMath.h"
#include "engine/picture/Image.h"
#include "engine/picture/RenderTexture.h"

namespace {
constexpr int backdropLayer = Figure::onScreen + 1;  // one for each eye from there on
constexpr int mostEyes = 64 - backdropLayer;
}  // namespace

struct Views::Seen {
    filament::Scene* scene = nullptr;
    filament::View* view = nullptr;
    filament::Camera* camera = nullptr;
    utils::Entity cameraEntity;
    int number = 0;
    uint64_t bit = 0, layers = 0;
    std::unique_ptr<Figure> backdrop;
    std::shared_ptr<Material> fill;
    bool seesShadows = false;
    Eye eye;
    Background background;
    bool seesChange = true;  // since its last picture
};

struct Views::State {
    std::map<const void*, Seen> seen;
    std::vector<Figure*> placed;    // in this frame
    std::vector<Figure*> arranged;  // those of them whose order or clip depends on the eye
    utils::Entity sun;
    bool hasSun = false;
    Vector3 sunDirection;
};

Views::Views(Gpu& gpu) : gpu(gpu), state(std::make_unique<State>()) {
    state->sun = utils::EntityManager::get().create();
}
Views::~Views() = default;

// Who sees what

Views::Seen& Views::Of(const Eye& eye) {
    auto [found, isNew] = state->seen.try_emplace(eye.owner);
    Seen& seen = found->second;
    if (!isNew) return seen;

    uint64_t taken = 0;
    for (const auto& [owner, other] : state->seen) taken |= other.bit;
    seen.number = std::countr_one(taken);
    Expect(seen.number < mostEyes, "there are too many cameras");
    seen.bit = uint64_t{1} << seen.number;

    seen.scene = gpu.engine.createScene();
    seen.view = gpu.engine.createView();
    seen.cameraEntity = utils::EntityManager::get().create();
    seen.camera = gpu.engine.createCamera(seen.cameraEntity);
    seen.view->setScene(seen.scene);
    seen.view->setCamera(seen.camera);
    seen.view->setPostProcessingEnabled(false);
    seen.view->setBlendMode(filament::View::BlendMode::TRANSLUCENT);
    return seen;
}

void Views::Forget(const void* owner) {
    auto found = state->seen.find(owner);
    if (found == state->seen.end()) return;
    Seen& seen = found->second;
    seen.backdrop.reset();
    gpu.engine.destroy(seen.view);
    gpu.engine.destroy(seen.scene);
    gpu.engine.destroyCameraComponent(seen.cameraEntity);
    utils::EntityManager::get().destroy(seen.cameraEntity);
    state->seen.erase(found);
    Changed();
}

void Views::Changed(uint64_t layers) {
    for (auto& [owner, seen] : state->seen)
        if (seen.layers & layers) seen.seesChange = true;
}

bool Views::SeesChange(const void* owner) const {
    const auto found = state->seen.find(owner);
    return found == state->seen.end() || found->second.seesChange;
}

void Views::Place(Figure& figure) {
    Figure::State& card = *figure.state;
    for (auto& [owner, seen] : state->seen) {
        bool sees = seen.layers >> figure.layer & 1, had = seen.scene->hasEntity(card.entity);  // its bit may be that of an earlier eye
        if (sees != had) seen.seesChange = true;
        if (sees && !had) seen.scene->addEntity(card.entity);
        if (had && !sees) seen.scene->remove(card.entity);
        card.scenes = sees ? card.scenes | seen.bit : card.scenes & ~seen.bit;
    }
    if (figure.mustBuild) return;  // it has nothing to show yet
    state->placed.push_back(&figure);
    bool isClipped = std::any_of(figure.parts.begin(), figure.parts.end(), [](const Figure::Part& part) { return part.clip.has_value(); });
    if (figure.isFlat || figure.order != 0 || isClipped) state->arranged.push_back(&figure);
}

void Views::Remove(Figure& figure) {
    Figure::State& card = *figure.state;
    for (auto& [owner, seen] : state->seen)
        if (card.scenes & seen.bit) {
            seen.scene->remove(card.entity);
            seen.seesChange = true;
        }
    card.scenes = 0;
    std::erase(state->placed, &figure);
    std::erase(state->arranged, &figure);
}

void Views::BeginFrame() {
    state->placed.clear();
    state->arranged.clear();
}

// Light

void Views::SetShadowLight(const Vector3& direction) {
    if (direction == state->sunDirection) return;
    state->sunDirection = direction;
    Changed();
    filament::LightManager& lights = gpu.engine.getLightManager();
    lights.destroy(state->sun);
    state->hasSun = direction != Vector3::zero;
    if (!state->hasSun) return;
    filament::LightManager::ShadowOptions shadows;
    shadows.mapSize = 2048;
    shadows.stable = true;  // without it shadows swim and tear when the camera moves
    filament::LightManager::Builder(filament::LightManager::Type::DIRECTIONAL)
        .direction({direction.x, direction.y, direction.z})
        .castShadows(true)
        .shadowOptions(shadows)
        .build(gpu.engine, state->sun);
}

// Eyes

namespace {

const FlatVertex wholeView[] = {{{-1, -1, 0.99999f}, {0, 1}, {}}, {{3, -1, 0.99999f}, {2, 1}, {}}, {{-1, 3, 0.99999f}, {0, -1}, {}}};
const uint32_t oneTriangle[] = {0, 1, 2};

}  // namespace

void Views::Prepare(const Eye& eye, const Background& background) {
    Seen& seen = Of(eye);
    seen.layers = eye.layers | uint64_t{1} << (backdropLayer + seen.number);
    const bool isNew = eye != seen.eye || background != seen.background;
    seen.eye = eye;
    seen.background = background;
    seen.seesChange |= isNew;

    // The renderer looks along -z in a right-handed space: a camera that is mirrored in z leaves all numbers of the world as they are.
    Matrix4 mirror;
    mirror(2, 2) = -1;
    seen.camera->setModelMatrix(ToCard(eye.place * mirror));
    seen.camera->setCustomProjection(filament::math::mat4(ToCard(eye.projection * mirror)), std::max(eye.nearest, 0.01f),
                                     std::max(eye.farthest, 0.02f));
    bool isMirrored = eye.projection(0, 0) * eye.projection(1, 1) < 0;
    seen.view->setFrontFaceWindingInverted(!isMirrored);
    seen.view->setViewport({static_cast<int32_t>(std::lround(eye.pixels.x)), static_cast<int32_t>(std::lround(eye.pixels.y)),
                            static_cast<uint32_t>(std::max(1l, std::lround(eye.pixels.width))),
                            static_cast<uint32_t>(std::max(1l, std::lround(eye.pixels.height)))});

    if (eye.replacement) gpu.Of(*eye.replacement);  // while it can still take new values

    bool shadows = eye.shadows && state->hasSun;
    if (shadows != seen.seesShadows) {
        if (shadows)
            seen.scene->addEntity(state->sun);
        else
            seen.scene->remove(state->sun);
        seen.seesShadows = shadows;
    }
    seen.view->setShadowingEnabled(shadows);

    if (background.kind == Background::Keep) {
        seen.backdrop.reset();
        return;
    }
    if (!seen.backdrop) {
        seen.backdrop = std::make_unique<Figure>();
        seen.backdrop->UseTriangles(wholeView, oneTriangle);
        seen.backdrop->SetLayer(backdropLayer + seen.number);
        seen.fill = Material::Create("fill");
    }
    if (isNew) {
        seen.fill->SetMainColor(background.color);
        seen.backdrop->SetParts({{0, 3, background.kind == Background::Painted ? background.paint : seen.fill, nullptr, {}}});
    }
    seen.backdrop->Show();
}

void Views::Arrange(const Eye& eye) {
    filament::RenderableManager& things = gpu.engine.getRenderableManager();
    Vector3 forward = eye.place.Direction(Vector3::forward).Normalized(), from = eye.place.Position();
    struct Item {
        Figure* figure;
        float away;
    };
    std::vector<Item> items;
    for (Figure* figure : state->arranged)
        if (eye.layers >> figure->layer & 1) items.push_back({figure, Vector3::Dot(figure->place.Point(figure->middle) - from, forward)});
    std::stable_sort(items.begin(), items.end(), [](const Item& a, const Item& b) {
        return a.figure->order != b.figure->order ? a.figure->order < b.figure->order : a.figure->order != 0 && a.away > b.away + 1e-4f;
    });

    // What blends is drawn from far to near, by the middle of its bounds. An order of one's own is a distance beyond or before all others.
    float step = 1.0f / static_cast<float>(items.size() + 1);
    for (size_t i = 0; i < items.size(); i++) {
        Figure& figure = *items[i].figure;
        float left = 1 - static_cast<float>(i) * step;
        float away = figure.order > 0 ? eye.nearest * 0.9f * left : figure.order < 0 ? eye.farthest * (2 + left) : items[i].away;
        Vector3 middle = figure.place.Inverse().Point(from + forward * away);
        auto thing = things.getInstance(figure.state->entity);
        if (figure.isFlat || figure.order != 0)
            things.setAxisAlignedBoundingBox(thing, {{middle.x, middle.y, middle.z}, {1e-3f, 1e-3f, 1e-3f}});

        Clip(figure, eye);
    }
}

namespace {

/// The pixels that surround a rectangle as the eye sees it.
Rect Surround(const Rect& area, const Matrix4& toView, const Rect& pixels) {
    Vector2 low{1, 1}, high{-1, -1};
    for (Vector2 corner : {Vector2(area.x, area.y), {area.XMax(), area.y}, {area.x, area.YMax()}, {area.XMax(), area.YMax()}}) {
        const Vector2 seen = toView.Project(corner);
        low = Vector2::Min(low, seen);
        high = Vector2::Max(high, seen);
    }
    auto pixel = [](float share, float start, float size) {
        return std::round(start + (std::clamp(share, -1.0f, 1.0f) * 0.5f + 0.5f) * size);
    };
    float left = pixel(low.x, pixels.x, pixels.width), right = pixel(high.x, pixels.x, pixels.width);
    float bottom = pixel(low.y, pixels.y, pixels.height), top = pixel(high.y, pixels.y, pixels.height);
    return {left, bottom, std::max(0.0f, right - left), std::max(0.0f, top - bottom)};
}

}  // namespace

void Views::Clip(Figure& figure, const Eye& eye) {
    for (size_t i = 0; i < figure.parts.size(); i++) {
        if (!figure.parts[i].clip) continue;
        Rect seen = Surround(*figure.parts[i].clip, eye.projection * eye.place.Inverse() * figure.place, eye.pixels);
        figure.state->instances[i]->setScissor(static_cast<uint32_t>(seen.x), static_cast<uint32_t>(seen.y),
                                               static_cast<uint32_t>(seen.width), static_cast<uint32_t>(seen.height));
    }
}

void Views::Replace(const Seen& seen, const Material& look) {
    filament::RenderableManager& things = gpu.engine.getRenderableManager();
    for (Figure* figure : state->placed)
        for (size_t i = 0; i < figure->parts.size(); i++)
            if (figure->state->scenes & seen.bit && figure->parts[i].material->IsSolid())
                things.setMaterialInstanceAt(things.getInstance(figure->state->entity), i, gpu.Of(look));
}

void Views::RestoreLooks(const Seen& seen) {
    filament::RenderableManager& things = gpu.engine.getRenderableManager();
    for (Figure* figure : state->placed)
        for (size_t i = 0; i < figure->parts.size(); i++)
            if (figure->state->scenes & seen.bit)
                things.setMaterialInstanceAt(things.getInstance(figure->state->entity), i, figure->state->instances[i]);
}

void Views::Render(const Eye& eye, RenderTexture* target) {
    Seen& seen = Of(eye);
    Arrange(eye);
    if (eye.replacement) Replace(seen, *eye.replacement);
    seen.view->setRenderTarget(target ? gpu.TargetOf(*target) : nullptr);
    if (target)
        gpu.renderer.renderStandaloneView(seen.view);
    else
        gpu.renderer.render(seen.view);
    if (eye.replacement) RestoreLooks(seen);
    seen.seesChange = false;
}

void Views::Draw(const Eye& eye) {
    Render(eye, nullptr);
}

void Views::Draw(const Eye& eye, RenderTexture& target) {
    Changed();  // for those who show the texture
    DrawAhead(eye, target);
}

void Views::DrawAhead(const Eye& eye, RenderTexture& target) {
    gpu.TargetOf(target);
    bool& isDrawn = gpu.TwinOf(target).isDrawn;
    gpu.renderer.setClearOptions({{0, 0, 0, 0}, !isDrawn, !isDrawn});
    isDrawn = true;
    Render(eye, &target);
    if (target.Options().mips) gpu.Of(target)->generateMipmaps(gpu.engine);
}

void Views::DrawAlone(Figure& figure, const Eye& eye, RenderTexture& target) {
    Prepare(eye, {});
    std::vector<Figure*> placed = state->placed, arranged = state->arranged;
    BeginFrame();
    figure.Show();
    Draw(eye, target);
    figure.Hide();
    state->placed = std::move(placed);
    state->arranged = std::move(arranged);
}

void Views::Clear(RenderTexture& target) {
    gpu.TwinOf(target).isDrawn = false;
    Eye nobody;
    nobody.owner = this;
    nobody.pixels = {0, 0, 1, 1};
    Prepare(nobody, {});
    Draw(nobody, target);
}

Image Views::Read(RenderTexture* target, int width, int height) {
    using filament::backend::PixelDataFormat, filament::backend::PixelDataType;
    Image image(width, height);
    filament::Texture::PixelBufferDescriptor into(image.pixels.data(), image.pixels.size() * 4, PixelDataFormat::RGBA,
                                                  PixelDataType::UBYTE);
    auto w = static_cast<uint32_t>(width), h = static_cast<uint32_t>(height);
    if (!target) {
        gpu.renderer.readPixels(0, 0, w, h, std::move(into));
        gpu.renderer.endFrame();
    } else {
        gpu.renderer.readPixels(gpu.TargetOf(*target), 0, 0, w, h, std::move(into));
    }
    gpu.engine.flushAndWait();
    if (target)  // the renderer takes the last row for the upper one
        for (int y = 0; y < height / 2; y++) std::swap_ranges(&image.At(0, y), &image.At(0, y) + width, &image.At(0, height - 1 - y));
    return image;
}
