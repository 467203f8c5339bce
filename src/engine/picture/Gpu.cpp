#include "engine/picture/Gpu.h"

#include <dlfcn.h>
#include <filament/Engine.h>
#include <filament/Fence.h>
#include <filament/IndexBuffer.h>
#include <filament/Material.h>
#include <filament/MaterialInstance.h>
#include <filament/RenderTarget.h>
#include <filament/Renderer.h>
#include <filament/SwapChain.h>
#include <filament/Texture.h>
#include <filament/TextureSampler.h>
#include <filament/VertexBuffer.h>
#include <link.h>

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <map>

#include "engine/data/Log.h"
#include "engine/picture/CardMath.h"
#include "engine/picture/RenderTexture.h"
#include "engine/picture/ShaderInfo.h"
#include "engine/picture/Views.h"
#include "engine/picture/VirtualDisplay.h"
#include "engine/storage/Files.h"
#include "engine/time/Clocks.h"

using namespace filament::math;

struct Gpu::State {
    struct Shader {
        filament::Material* material = nullptr;
        bool isLit = false;
        std::vector<bool> hasArea, hasBias;  // for each property
    };
    std::map<const Material::ShaderInfo*, Shader> shaders;
    std::map<std::string, filament::Material*> packages;
    std::vector<std::function<void(filament::Engine&)>> retired, retiredBefore;
};

// The one renderer

namespace {

std::unique_ptr<Gpu> current;
unsigned generation = 0, generations = 0;

/// Items that are written once, into memory that the renderer frees when it has taken them over: a course has megabytes of them.
template <typename Descriptor, typename T, typename Write, typename... More>
Descriptor Written(size_t count, Write write, More... more) {
    T* items = static_cast<T*>(std::malloc(count * sizeof(T)));
    write(items);
    return Descriptor(items, count * sizeof(T), more..., [](void* buffer, size_t, void*) { std::free(buffer); });
}

/// Items that are there already: they go to the renderer as they are.
template <typename Descriptor, typename T, typename... More>
Descriptor Given(std::vector<T> items, More... more) {
    auto* kept = new std::vector<T>(std::move(items));
    const auto free = [](void*, size_t, void* user) { delete static_cast<std::vector<T>*>(user); };
    return Descriptor(kept->data(), kept->size() * sizeof(T), more..., free, kept);
}

}  // namespace

Gpu* Gpu::Current() {
    return current.get();
}
unsigned Gpu::Generation() {
    return generation;
}

bool Gpu::Open(void* window, int width, int height) {
    if (!current) {
        if (!window && !VirtualDisplay::Ensure()) {
            Log::Warning("There is no display to draw on, and none can be made");
            return false;
        }
        filament::Engine* engine = filament::Engine::create(filament::Engine::Backend::OPENGL);
        if (!engine) {
            Log::Warning("There is no renderer on this machine");
            return false;
        }
        generation = ++generations;
        current.reset(new Gpu(*engine));
        static const bool closesAtExit = std::atexit(Close) == 0;  // before the renderer's own globals go
        if (!closesAtExit) Log::Warning("The renderer won't be closed");
    }
    current->SetScreen(window, width, height);
    return true;
}

namespace {

/// Graphics drivers don't like to be unloaded: some leave threads and exit handlers behind.
void KeepDriversLoaded() {
    dl_iterate_phdr(
        [](dl_phdr_info* module, size_t, void*) {
            if (module->dlpi_name && *module->dlpi_name) dlopen(module->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
            return 0;
        },
        nullptr);
}

}  // namespace

void Gpu::Close() {
    if (!current) return;
    KeepDriversLoaded();
    std::unique_ptr<Gpu> closing = std::move(current);
    generation = 0;
}

Gpu::Gpu(filament::Engine& engine) : engine(engine), renderer(*engine.createRenderer()), state(std::make_unique<State>()) {
    views = std::make_unique<Views>(*this);
}

Gpu::~Gpu() {
    filament::Engine* closing = &engine;
    filament::Engine::destroy(&closing);  // with all that was made on it
}

void Gpu::SetScreen(void* window, int width, int height) {
    views->Changed();
    if (screen) engine.destroy(screen);
    screen =
        window ? engine.createSwapChain(window)
               : engine.createSwapChain(static_cast<uint32_t>(width), static_cast<uint32_t>(height), filament::SwapChain::CONFIG_READABLE);
}

// What is no longer needed

template <typename T>
void Gpu::Retire(T* object) {
    if (current) current->state->retired.push_back([object](filament::Engine& engine) { engine.destroy(object); });
}
template void Gpu::Retire(filament::Texture*);
template void Gpu::Retire(filament::RenderTarget*);
template void Gpu::Retire(filament::VertexBuffer*);
template void Gpu::Retire(filament::IndexBuffer*);
template void Gpu::Retire(filament::MaterialInstance*);

void Gpu::FinishFrame() {
    filament::Fence* thisFrame = engine.createFence();
    if (lastFrame) filament::Fence::waitAndDestroy(lastFrame);
    lastFrame = thisFrame;

    // One frame later: by then everything that showed it shows something else.
    for (const auto& free : state->retiredBefore) free(engine);
    state->retiredBefore = std::move(state->retired);
    state->retired.clear();
}

// Textures

void Gpu::Premultiply(std::vector<Color32>& pixels) {
    for (Color32& pixel : pixels) {
        if (pixel.a == 255) continue;
        const auto scale = [&](uint8_t part) { return static_cast<uint8_t>((part * pixel.a + 127) / 255); };
        pixel = {scale(pixel.r), scale(pixel.g), scale(pixel.b), pixel.a};
    }
}

filament::Texture* Gpu::Of(Texture& texture) {
    using filament::backend::PixelDataFormat, filament::backend::PixelDataType;
    using Card = filament::Texture;
    Texture::OnGpu& twin = *texture.gpu;
    auto width = static_cast<uint32_t>(texture.width), height = static_cast<uint32_t>(texture.height);
    bool isTarget = texture.IsRenderTexture();

    Card* card = twin.texture.Get();
    if (!card) {
        int levels = 1;
        if (texture.options.mips)
            for (int side = std::max(texture.width, texture.height); side > 1; side /= 2) levels++;
        card = Card::Builder()
                   .width(width)
                   .height(height)
                   .levels(static_cast<uint8_t>(levels))
                   .format(Card::InternalFormat::RGBA8)
                   .usage(isTarget ? Card::Usage::COLOR_ATTACHMENT | Card::Usage::SAMPLEABLE : Card::Usage::DEFAULT)
                   .build(engine);
        twin.texture.Reset(card);
        texture.changedFrom = 0;
        texture.changedTo = texture.height;
    }
    if (isTarget || texture.changedFrom == texture.changedTo) return card;

    views->Changed();
    const int rows = texture.changedTo - texture.changedFrom;
    std::vector<Color32> changed;
    if (texture.file.empty()) {
        const auto first = texture.pixels.pixels.begin() + texture.changedFrom * texture.width;
        changed.assign(first, first + rows * texture.width);
        Premultiply(changed);
    } else {
        texture.Pixels();
        changed = std::exchange(texture.pixels, {}).pixels;  // nobody needs them here any more
    }
    card->setImage(engine, 0, 0, static_cast<uint32_t>(texture.changedFrom), width, static_cast<uint32_t>(rows),
                   Given<Card::PixelBufferDescriptor>(std::move(changed), PixelDataFormat::RGBA, PixelDataType::UBYTE));
    if (card->getLevels() > 1) card->generateMipmaps(engine);
    texture.changedFrom = texture.changedTo = 0;
    return card;
}

filament::RenderTarget* Gpu::TargetOf(RenderTexture& texture) {
    using Target = filament::RenderTarget;
    using Card = filament::Texture;
    Texture::OnGpu& twin = *static_cast<Texture&>(texture).gpu;
    filament::Texture* color = Of(texture);
    if (Target* target = twin.target.Get()) return target;

    Card* depth = Card::Builder()
                      .width(static_cast<uint32_t>(texture.Width()))
                      .height(static_cast<uint32_t>(texture.Height()))
                      .levels(1)
                      .format(Card::InternalFormat::DEPTH24)
                      .usage(Card::Usage::DEPTH_ATTACHMENT)
                      .build(engine);
    Target* target =
        Target::Builder().texture(Target::AttachmentPoint::COLOR, color).texture(Target::AttachmentPoint::DEPTH, depth).build(engine);
    twin.depth.Reset(depth);
    twin.target.Reset(target);
    twin.isDrawn = false;
    return target;
}

// Meshes

namespace {

/// Filament wants the rotation that turns z to the normal, in 16-bit parts.
short4 TurnTo(const Vector3& normal) {
    float4 turn = normal.z > -0.9999f ? float4(-normal.y, normal.x, 0, 1 + normal.z) : float4(1, 0, 0, 0);
    turn = turn / length(turn);
    turn.w = std::max(turn.w, 1.0f / 32767);  // its sign would mean a mirrored frame
    return short4(turn * 32767.0f);
}

struct CardVertex {
    Vector3 position;
    short4 turn;
    Vector2 uv;
    Color32 color;
};

}  // namespace

filament::VertexBuffer* Gpu::MakeVertexBuffer(size_t count) {
    using filament::VertexAttribute;
    using Buffer = filament::VertexBuffer;
    return Buffer::Builder()
        .vertexCount(static_cast<uint32_t>(count))
        .bufferCount(1)
        .attribute(VertexAttribute::POSITION, 0, Buffer::AttributeType::FLOAT3, offsetof(CardVertex, position), sizeof(CardVertex))
        .attribute(VertexAttribute::TANGENTS, 0, Buffer::AttributeType::SHORT4, offsetof(CardVertex, turn), sizeof(CardVertex))
        .normalized(VertexAttribute::TANGENTS)
        .attribute(VertexAttribute::UV0, 0, Buffer::AttributeType::FLOAT2, offsetof(CardVertex, uv), sizeof(CardVertex))
        .attribute(VertexAttribute::COLOR, 0, Buffer::AttributeType::UBYTE4, offsetof(CardVertex, color), sizeof(CardVertex))
        .normalized(VertexAttribute::COLOR)
        .build(engine);
}

void Gpu::Fill(filament::VertexBuffer& buffer, const std::vector<MeshFile::Vertex>& vertices) {
    const auto convert = [&](CardVertex* card) {
        for (const MeshFile::Vertex& vertex : vertices)
            new (card++) CardVertex{vertex.position, TurnTo(vertex.normal), vertex.uv, vertex.color};
    };
    buffer.setBufferAt(engine, 0, Written<filament::VertexBuffer::BufferDescriptor, CardVertex>(vertices.size(), convert));
}

Gpu::Geometry Gpu::Of(const Mesh& mesh) {
    Mesh::OnGpu& twin = *mesh.gpu;
    if (!twin.vertices.Get()) {
        twin.vertices.Reset(MakeVertexBuffer(mesh.vertices.size()));
        Fill(*twin.vertices.Get(), mesh.vertices);
        filament::IndexBuffer* indices = filament::IndexBuffer::Builder()
                                             .indexCount(static_cast<uint32_t>(mesh.indices.size()))
                                             .bufferType(filament::IndexBuffer::IndexType::UINT)
                                             .build(engine);
        const auto copy = [&](uint32_t* into) { std::ranges::copy(mesh.indices, into); };
        indices->setBuffer(engine, Written<filament::IndexBuffer::BufferDescriptor, uint32_t>(mesh.indices.size(), copy));
        twin.indices.Reset(indices);
    }
    return {twin.vertices.Get(), twin.indices.Get()};
}

// Materials

void Gpu::SetLight(const LightValues& values) {
    if (values == light) return;
    light = values;
    lightVersion++;
}

filament::Material* Gpu::ShaderOf(const Material& material) {
    const Material::ShaderInfo& info = material.shader;
    State::Shader& shader = state->shaders[&info];
    if (shader.material) return shader.material;

    filament::Material*& package = state->packages[info.file];
    if (!package) {
        std::string path = Files::GameFolder() + "/materials/" + info.file + ".filamat";
        std::string bytes = Files::Read(path).value_or("");
        Expect(!bytes.empty(), "a shader has not been compiled: " + path);
        package = filament::Material::Builder().package(bytes.data(), bytes.size()).build(engine);
        Expect(package != nullptr, "a shader is damaged: " + path);
    }
    shader.material = package;
    shader.isLit = package->hasParameter("toSun");
    for (const Material::ShaderInfo::Property& property : info.properties) {
        shader.hasArea.push_back(package->hasParameter((property.parameter + "Area").c_str()));
        shader.hasBias.push_back(package->hasParameter((property.parameter + "Bias").c_str()));
    }
    return package;
}

namespace {

filament::TextureSampler SamplerOf(const Texture& texture) {
    using Sampler = filament::TextureSampler;
    const TextureOptions& options = texture.Options();
    bool sharp = options.filter == TextureFilter::Point;
    Sampler::MinFilter far = sharp ? Sampler::MinFilter::NEAREST : Sampler::MinFilter::LINEAR;
    if (options.mips)
        far = options.filter == TextureFilter::Trilinear ? Sampler::MinFilter::LINEAR_MIPMAP_LINEAR
                                                         : Sampler::MinFilter::LINEAR_MIPMAP_NEAREST;
    constexpr Sampler::WrapMode wraps[] = {Sampler::WrapMode::CLAMP_TO_EDGE, Sampler::WrapMode::REPEAT, Sampler::WrapMode::MIRRORED_REPEAT};
    Sampler sampler(far, sharp ? Sampler::MagFilter::NEAREST : Sampler::MagFilter::LINEAR, wraps[static_cast<int>(options.wrap)]);
    sampler.setAnisotropy(static_cast<float>(options.anisotropy));
    return sampler;
}

}  // namespace

filament::MaterialInstance* Gpu::Look::Refresh(Gpu& gpu, const Material& material, const std::shared_ptr<Texture>& mainTexture) {
    filament::Material* card = gpu.ShaderOf(material);
    const State::Shader& shader = gpu.state->shaders[&material.shader];
    const std::vector<Material::ShaderInfo::Property>& properties = material.shader.properties;

    if (!instance.Get() || this->shader != card) {
        instance.Reset(card->createInstance());
        this->shader = card;
        version = 0;
    }

    // Textures bring themselves up to date even if the material stays as it is.
    bool replaces = mainTexture != nullptr;
    auto textureOf = [&](size_t i) -> const std::shared_ptr<Texture>& {
        bool first = replaces && std::none_of(material.values.begin(), material.values.begin() + static_cast<ptrdiff_t>(i),
                                              [](const auto& v) { return v.texture != nullptr; });
        return first ? mainTexture : material.values[i].texture;
    };
    uint32_t newTextures = 0;
    for (size_t i = 0; i < properties.size(); i++)
        if (material.values[i].texture) {
            Texture& texture = *textureOf(i);
            gpu.Of(texture);
            newTextures = std::max(newTextures, texture.version);
        }

    filament::MaterialInstance& values = *instance.Get();
    bool sameScene = (!shader.isLit || lightVersion == gpu.lightVersion) && shaderVersion == material.shader.version;
    if (!material.shader.flows && version == material.version && main == mainTexture && texturesVersion == newTextures && sameScene)
        return &values;
    gpu.views->Changed();
    version = material.version;
    main = mainTexture;
    texturesVersion = newTextures;
    lightVersion = gpu.lightVersion;
    shaderVersion = material.shader.version;

    for (size_t i = 0; i < properties.size(); i++) {
        const Material::Value& value = material.values[i];
        const std::string& parameter = properties[i].parameter;
        if (!card->hasParameter(parameter.c_str())) continue;  // such as one that only code reads
        if (value.texture) {
            Texture& texture = *textureOf(i);
            values.setParameter(parameter.c_str(), gpu.Of(texture), SamplerOf(texture));
            if (shader.hasArea[i]) values.setParameter((parameter + "Area").c_str(), ToCard(value.vector));
            if (shader.hasBias[i]) values.setParameter((parameter + "Bias").c_str(), texture.MipBias());
        } else if (properties[i].kind == Material::ShaderInfo::Kind::Number) {
            float flowed = value.isSet ? 0 : static_cast<float>(FrameTime::Now()) * properties[i].flow;
            values.setParameter(parameter.c_str(), material.VectorAt(i).x + flowed);
        } else {
            values.setParameter(parameter.c_str(), ToCard(material.VectorAt(i)));
        }
    }
    if (!shader.isLit) return &values;
    const LightValues& light = gpu.light;
    for (auto [name, vector] : {std::pair("skyLight", &light.sky),
                                {"sideLight", &light.side},
                                {"groundLight", &light.ground},
                                {"sunLight", &light.sun},
                                {"toSun", &light.toSun},
                                {"fogColor", &light.fogColor},
                                {"fogRange", &light.fogRange}})
        if (card->hasParameter(name)) values.setParameter(name, ToCard(*vector));
    return &values;
}

filament::MaterialInstance* Gpu::Of(const Material& material) {
    return material.gpu->look.Refresh(*this, material);
}
