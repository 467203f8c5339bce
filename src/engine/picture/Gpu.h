#pragma once

#include <memory>

#include "engine/math/Vector.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/Texture.h"

class RenderTexture;
class Views;

namespace filament {
class Engine;
class Fence;
class IndexBuffer;
class Material;
class MaterialInstance;
class Renderer;
class RenderTarget;
class SwapChain;
class Texture;
class VertexBuffer;
}  // namespace filament

/// An object of the renderer: goes with its owner, or with the renderer if that goes first.
template <typename T>
class OnCard {
public:
    OnCard() = default;
    OnCard(const OnCard&) = delete;
    ~OnCard() { Reset(); }
    T* Get() const;
    void Reset(T* next = nullptr);

private:
    T* object = nullptr;
    unsigned generation = 0;
};

/// What lit materials need to know of the scene.
struct LightValues {
    Vector4 sky, side, ground, sun, toSun, fogColor, fogRange;
    bool operator==(const LightValues&) const = default;
};

/// The renderer behind the picture. For this folder alone.
class Gpu {
public:
    /// Null when nothing is drawn.
    static Gpu* Current();
    /// Another number for every renderer that there was; 0 without one.
    static unsigned Generation();
    static bool Open(void* window, int width, int height);
    static void Close();
    ~Gpu();

    filament::Engine& engine;
    filament::Renderer& renderer;
    filament::SwapChain* screen = nullptr;
    std::unique_ptr<Views> views;

    void SetScreen(void* window, int width, int height);
    void SetLight(const LightValues& values);

    /// The renderer wants the colours as strong as they are seen.
    static void Premultiply(std::vector<Color32>& pixels);
    /// The twin of a texture, with all that changed since the last call.
    filament::Texture* Of(Texture& texture);
    filament::RenderTarget* TargetOf(RenderTexture& texture);
    static Texture::OnGpu& TwinOf(Texture& texture) { return *texture.gpu; }

    struct Geometry {
        filament::VertexBuffer* vertices;
        filament::IndexBuffer* indices;
    };
    Geometry Of(const Mesh& mesh);
    /// Mesh vertices in the renderer's form.
    void Fill(filament::VertexBuffer& buffer, const std::vector<MeshFile::Vertex>& vertices);
    filament::VertexBuffer* MakeVertexBuffer(size_t count);

    /// One set of a material's values for the shader.
    class Look {
    public:
        /// With everything that changed since the last call. The main texture may be replaced.
        filament::MaterialInstance* Refresh(Gpu& gpu, const Material& material, const std::shared_ptr<Texture>& mainTexture = nullptr);

    private:
        OnCard<filament::MaterialInstance> instance;
        uint32_t version = 0, lightVersion = 0, shaderVersion = 0, texturesVersion = 0;
        const void* shader = nullptr;
        std::shared_ptr<Texture> main;
    };
    /// The set that everybody shares who shows the material as it is.
    filament::MaterialInstance* Of(const Material& material);

    template <typename T>
    static void Retire(T* object);
    /// After every frame: frees what nobody shows any more, and waits until the frame before is drawn, so that what is seen never lags far
    /// behind the game.
    void FinishFrame();

private:
    friend class Look;
    explicit Gpu(filament::Engine& engine);
    filament::Material* ShaderOf(const Material& material);

    struct State;
    std::unique_ptr<State> state;
    uint32_t lightVersion = 1;
    LightValues light;
    filament::Fence* lastFrame = nullptr;
};

template <typename T>
T* OnCard<T>::Get() const {
    return object && generation == Gpu::Generation() ? object : nullptr;
}
template <typename T>
void OnCard<T>::Reset(T* next) {
    if (T* old = Get()) Gpu::Retire(old);
    object = next;
    generation = Gpu::Generation();
}

struct Texture::OnGpu {
    OnCard<filament::Texture> texture;
    OnCard<filament::Texture> depth;
    OnCard<filament::RenderTarget> target;
    bool isDrawn = false;  // of a render texture: holds something
};
struct Material::OnGpu {
    Gpu::Look look;
};
struct Mesh::OnGpu {
    OnCard<filament::VertexBuffer> vertices;
    OnCard<filament::IndexBuffer> indices;
};
