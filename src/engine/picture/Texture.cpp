#include "engine/picture/Texture.h"

#include <algorithm>
#include <future>
#include <map>

#include "engine/data/Log.h"
#include "engine/picture/Gpu.h"
#include "engine/picture/MadeTextures.h"
#include "engine/picture/Picture.h"
#include "engine/picture/RenderTexture.h"
#include "engine/storage/GameFiles.h"

namespace {

constexpr size_t headOfPng = 24;

/// The size stands at the same place in every PNG: no need to decode a large one that may never be shown.
std::optional<std::pair<int, int>> SizeOfPng(const std::string& bytes) {
    if (bytes.size() < headOfPng || bytes.compare(1, 3, "PNG") != 0) return std::nullopt;
    auto number = [&](size_t at) {
        int value = 0;
        for (size_t i = at; i < at + 4; i++) value = value << 8 | static_cast<uint8_t>(bytes[i]);
        return value;
    };
    return std::pair(number(16), number(20));
}

std::map<std::string, std::weak_ptr<Texture>>& Loaded() {
    static std::map<std::string, std::weak_ptr<Texture>> loaded;
    return loaded;
}

/// Ready for the renderer: an atlas has millions of pixels, and the frame that shows it first would have to wait for them.
std::optional<Image> Decode(const std::string& file) {
    const MadeTexture* made = MadeTexture::Find(file);
    std::optional<Image> image = made ? made->make() : Image::FromPng(GameFiles::Read(file).value_or(""));
    if (image) Gpu::Premultiply(image->pixels);
    return image;
}

std::map<std::string, std::future<std::optional<Image>>>& DecodedAhead() {
    static std::map<std::string, std::future<std::optional<Image>>> images;
    return images;
}

}  // namespace

Texture::Texture(int width, int height, const TextureOptions& options)
    : width(width), height(height), options(options), changedTo(height), gpu(std::make_unique<OnGpu>()) {
    Expect(width > 0 && height > 0 && width <= 8192 && height <= 8192, "a texture has 1 to 8192 pixels a side");
}
Texture::~Texture() = default;

std::shared_ptr<Texture> Texture::Create(int width, int height, const TextureOptions& options) {
    return From(Image(width, height), options);
}

std::shared_ptr<Texture> Texture::From(Image image, const TextureOptions& options) {
    std::shared_ptr<Texture> texture(new Texture(image.width, image.height, options));
    texture->pixels = std::move(image);
    return texture;
}

std::shared_ptr<Texture> Texture::FromBytes(std::string_view bytes, const TextureOptions& options) {
    std::optional<Image> image = Image::FromBytes(bytes);
    return image ? From(std::move(*image), options) : nullptr;
}

std::shared_ptr<Texture> Texture::Load(const std::string& name, const TextureOptions& options) {
    std::weak_ptr<Texture>& known = Loaded()[name];
    if (std::shared_ptr<Texture> texture = known.lock()) return texture;

    const MadeTexture* made = MadeTexture::Find(name);
    const std::optional<std::pair<int, int>> size =
        made ? std::pair(made->width, made->height) : SizeOfPng(GameFiles::ReadStart(name, headOfPng).value_or(""));
    if (!size || size->first < 1 || size->second < 1 || size->first > 8192 || size->second > 8192) {
        Log::Warning("Picture {} is missing or no PNG", name);
        return nullptr;
    }
    std::shared_ptr<Texture> texture(new Texture(size->first, size->second, options));
    texture->file = name;
    if (made) texture->DecodeAhead();
    known = texture;
    return texture;
}

const std::shared_ptr<Texture>& Texture::White() {
    static const std::shared_ptr<Texture> white = Load("white");
    return white;
}

void Texture::DecodeAhead() {
    if (!Picture::IsDrawing() || file.empty() || !pixels.pixels.empty() || DecodedAhead().contains(file)) return;
    DecodedAhead()[file] = std::async(std::launch::async, Decode, file);
}

const Image& Texture::Pixels() {
    if (!pixels.pixels.empty()) return pixels;
    auto ahead = DecodedAhead().extract(file);
    if (std::optional<Image> image = file.empty() ? std::nullopt : ahead ? ahead.mapped().get() : Decode(file)) pixels = std::move(*image);
    if (pixels.width != width || pixels.height != height) {
        if (!file.empty()) Log::Warning("Picture {} is damaged", file);
        pixels = Image(width, height);
    }
    return pixels;
}

void Texture::Update(int x, int y, const Image& part) {
    Expect(!IsRenderTexture(), "a render texture is drawn into, not updated");
    Expect(x >= 0 && y >= 0 && x + part.width <= width && y + part.height <= height, "the part must lie inside of the texture");
    Expect(file.empty(), "a picture from a file stays as it is");
    if (part.pixels.empty()) return;
    for (int row = 0; row < part.height; row++) std::copy_n(&part.At(0, row), part.width, &pixels.At(x, y + row));
    changedFrom = changedFrom == changedTo ? y : std::min(changedFrom, y);
    changedTo = std::max(changedTo, y + part.height);
}

void Texture::SetOptions(const TextureOptions& next) {
    bool mips = options.mips;
    options = next;
    options.mips = mips;
    version++;
}

void Texture::SetMipBias(float bias) {
    mipBias = bias;
    version++;
}

bool FieldValue<std::shared_ptr<Texture>>::Read(const FieldSource& source, std::shared_ptr<Texture>& value) {
    value = source.text.empty() ? nullptr : Texture::Load(std::string(source.text));
    return value || source.text.empty();
}
