// What the picture promises: a course takes at most 1.3 times as long as the same meshes in a bare loop of the renderer.

#include "engine/picture/Picture.h"

#include <filament/Camera.h>
#include <filament/Engine.h>
#include <filament/LightManager.h>
#include <filament/RenderableManager.h>
#include <filament/Renderer.h>
#include <filament/Scene.h>
#include <filament/Texture.h>
#include <filament/TransformManager.h>
#include <filament/View.h>
#include <filament/Viewport.h>
#include <utils/EntityManager.h>

#include "Ratio.h"
#include "engine/picture/CardMath.h"
#include "engine/picture/Gpu.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/TestCourse.h"
#include "engine/storage/Files.h"
#include "engine/time/Clocks.h"

namespace {

constexpr int width = 720, height = 1280;

/// The meshes of the world, with their looks, drawn by the renderer without anything of ours around it.
class BareLoop {
public:
    // Copies the world as it is now: placements, light and camera aren't followed afterwards. A
    // current Gpu, a sun and the meshes must therefore exist before this is built.
    explicit BareLoop(const Camera& seen) : gpu(*Gpu::Current()), scene(*gpu.engine.createScene()), view(*gpu.engine.createView()) {
        for (MeshRenderer* mesh : World::Current().FindAll<MeshRenderer>()) Add(*mesh);
        utils::Entity sun = utils::EntityManager::get().create();
        Vector3 direction = Light::Sun()->Object().Forward();
        filament::LightManager::ShadowOptions shadows;
        shadows.mapSize = 2048;
        shadows.stable = true;
        filament::LightManager::Builder(filament::LightManager::Type::DIRECTIONAL)
            .direction({direction.x, direction.y, direction.z})
            .castShadows(true)
            .shadowOptions(shadows)
            .build(gpu.engine, sun);
        scene.addEntity(sun);

        filament::Camera* camera = gpu.engine.createCamera(utils::EntityManager::get().create());
        Matrix4 mirror;
        // Flips the z axis. The flip enters both the camera's placement and its projection; since
        // the view uses the inverse of the placement, the two cancel out and points land where the
        // camera of the world puts them.
        mirror(2, 2) = -1;
        camera->setModelMatrix(ToCard(Matrix4::Place(seen.Object().Position(), seen.Object().Rotation()) * mirror));
        camera->setCustomProjection(filament::math::mat4(ToCard(seen.Projection() * mirror)), seen.nearClip, seen.farClip);
        view.setScene(&scene);
        view.setCamera(camera);
        view.setViewport({0, 0, width, height});
        // Leaves the bare loop with the drawing of the meshes and their shadows.
        view.setPostProcessingEnabled(false);
        view.setFrontFaceWindingInverted(true);
    }

    // Draws one frame and brings its pixels back, so the measured time covers the work of the card
    // too and not just the handing over of commands.
    Image Draw() {
        Image image(width, height);
        gpu.renderer.beginFrame(gpu.screen);
        gpu.renderer.setClearOptions({{0.5f, 0.7f, 1, 1}, true, true});
        gpu.renderer.render(&view);
        // Reading has to happen between beginFrame and endFrame. Four bytes for each of the 720 *
        // 1280 pixels make 3,686,400 bytes.
        gpu.renderer.readPixels(0, 0, width, height,
                                {image.pixels.data(), image.pixels.size() * 4, filament::backend::PixelDataFormat::RGBA,
                                 filament::backend::PixelDataType::UBYTE});
        gpu.renderer.endFrame();
        // The pixels arrive asynchronously in the image's own memory, so the image must not leave
        // this method until the renderer is done with it.
        gpu.engine.flushAndWait();
        return image;
    }

private:
    void Add(MeshRenderer& mesh) {
        utils::Entity entity = utils::EntityManager::get().create();
        // Geometry and material come from the same Gpu that serves our picture, so both sides draw
        // the same data.
        Gpu::Geometry geometry = gpu.Of(*mesh.GetMesh());
        const Vector3 &low = mesh.GetMesh()->lowest, &high = mesh.GetMesh()->highest;
        // One part with one material. The box comes from the mesh's own bounds, in its local
        // space, and lets the renderer skip what is out of sight.
        filament::RenderableManager::Builder(1)
            .boundingBox(filament::Box().set({low.x, low.y, low.z}, {high.x, high.y, high.z}))
            .geometry(0, filament::RenderableManager::PrimitiveType::TRIANGLES, geometry.vertices, geometry.indices)
            .material(0, gpu.Of(*mesh.SharedMaterial()))
            .castShadows(mesh.castShadows)
            .receiveShadows(mesh.receiveShadows)
            .build(gpu.engine, entity);
        const SceneObject& object = mesh.Object();
        gpu.engine.getTransformManager().create(entity, {}, ToCard(Matrix4::Place(object.Position(), object.Rotation(), object.Scale())));
        scene.addEntity(entity);
    }

    Gpu& gpu;
    filament::Scene& scene;
    filament::View& view;
};

}  // namespace

int main() {
    Files::SetGameFolder(ASSETS);
    ManualClocks clocks;
    World world;
    // Ends the run with an error when there is nothing to draw with; the loop below can't be built
    // without it.
    if (!Picture::DrawOffscreen(width, height)) return 1;
    TestCourse course;
    // The world runs a frame before the bare loop copies its placements.
    world.RunFrame(1.0f / 60);
    BareLoop bare(*course.camera);
    // The first drawing isn't timed, as it bears one-off costs such as preparing shaders.
    bare.Draw();

    Ratios ratios;
    double plain = ratios.Time([&] { bare.Draw(); }), ours = ratios.Time([&] { Picture::Capture(); });
    std::printf("%.1f ms against %.1f ms\n", ours * 1000, plain * 1000);
    ratios.AtMost("A course, against the same meshes in a bare loop of the renderer", ours / plain, 1.3);
    Picture::DrawNothing();
    return ratios.Result();
}
