#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/math/Vector.h"
#include "engine/objects/FieldValue.h"
#include "engine/picture/Image.h"

enum class TextureWrap { Clamp, Repeat, Mirror };
enum class TextureFilter { Point, Bilinear, Trilinear };

struct TextureOptions {
    TextureFilter filter = TextureFilter::Bilinear;
    TextureWrap wrap = TextureWrap::Clamp;
    bool mips = false;
    int anisotropy = 1;
};

/// A picture that is drawn onto something. (0, 0) is the upper left corner of its first pixel, u grows to the right and v downwards.
/// Shared by all who show it; gone when the last one lets go. Works without a renderer too, and outlives a change of renderer.
class Texture {
public:
    /// Transparent until it is updated.
    static std::shared_ptr<Texture> Create(int width, int height, const TextureOptions& options = {});
    static std::shared_ptr<Texture> From(Image image, const TextureOptions& options = {});
    /// From a PNG or a JPEG; null when it is neither.
    static std::shared_ptr<Texture> FromBytes(std::string_view bytes, const TextureOptions& options = {});
    /// A PNG file of the game by its path in there, or one that MadeTextures.h knows.
    /// Read once while somebody uses it, with the first one's options. Null (and a log line) when it can't be read.
    static std::shared_ptr<Texture> Load(const std::string& name, const TextureOptions& options = {});
    static const std::shared_ptr<Texture>& White();
    /// Begins to decode the file on another thread, so that the first frame that shows it doesn't have to. Nothing where no frame is drawn.
    void DecodeAhead();

    virtual ~Texture();
    Texture(const Texture&) = delete;

    int Width() const { return width; }
    int Height() const { return height; }

    /// Replaces the pixels of a part, which must lie inside. Not in a picture from a file.
    void Update(int x, int y, const Image& part);

    const TextureOptions& Options() const { return options; }
    /// Whether there are mips stays as it was.
    void SetOptions(const TextureOptions& options);
    /// Shifts the choice of the mip level: below 0 is sharper, above 0 softer.
    float MipBias() const { return mipBias; }
    void SetMipBias(float bias);

    virtual bool IsRenderTexture() const { return false; }

protected:
    friend class Gpu;
    struct OnGpu;
    Texture(int width, int height, const TextureOptions& options);
    const Image& Pixels();

    int width, height;
    TextureOptions options;
    float mipBias = 0;
    uint32_t version = 1;  // of the options and the bias

    std::string file;  // or the name of a made one: read when the pixels are first needed
    Image pixels;
    int changedFrom = 0, changedTo = 0;  // rows that the renderer hasn't seen
    std::unique_ptr<OnGpu> gpu;
};

template <>
struct FieldValue<std::shared_ptr<Texture>> {
    static constexpr const char* expected = "the name of a PNG file";
    static bool Read(const FieldSource& source, std::shared_ptr<Texture>& value);
};
