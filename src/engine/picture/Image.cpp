#include "engine/picture/Image.h"

#include <png.h>
#include <turbojpeg.h>

#include <memory>

namespace {

constexpr int mostPixelsASide = 8192, mostPixels = 4096 * 4096;  // a small file can hold a huge picture

bool IsTooLarge(int64_t width, int64_t height) {
    return width > mostPixelsASide || height > mostPixelsASide || width * height > mostPixels;
}

using JpegCodec = std::unique_ptr<void, decltype(&tjDestroy)>;

std::optional<Image> FromJpeg(std::string_view bytes) {
    JpegCodec reader(tjInitDecompress(), tjDestroy);
    const auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
    int width = 0, height = 0, sampling = 0, colors = 0;
    if (tjDecompressHeader3(reader.get(), data, bytes.size(), &width, &height, &sampling, &colors) != 0) return std::nullopt;
    if (width < 1 || height < 1 || IsTooLarge(width, height)) return std::nullopt;
    Image image(width, height);
    auto* pixels = reinterpret_cast<unsigned char*>(image.pixels.data());
    bool isRead = tjDecompress2(reader.get(), data, bytes.size(), pixels, width, 0, height, TJPF_RGBA, 0) == 0 ||
                  tjGetErrorCode(reader.get()) == TJERR_WARNING;  // photos from the web are seldom flawless
    return isRead ? std::optional(std::move(image)) : std::nullopt;
}

}  // namespace

std::optional<Image> Image::FromBytes(std::string_view bytes) {
    return bytes.starts_with("\xFF\xD8") ? FromJpeg(bytes) : FromPng(bytes);
}

std::optional<Image> Image::FromPng(std::string_view bytes) {
    png_image reader{};
    reader.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&reader, bytes.data(), bytes.size())) return std::nullopt;
    if (IsTooLarge(reader.width, reader.height)) {
        png_image_free(&reader);
        return std::nullopt;
    }
    reader.format = PNG_FORMAT_RGBA;
    Image image(static_cast<int>(reader.width), static_cast<int>(reader.height));
    if (!png_image_finish_read(&reader, nullptr, image.pixels.data(), 0, nullptr)) return std::nullopt;
    return image;
}

std::string Image::ToPng() const {
    png_image writer{};
    writer.version = PNG_IMAGE_VERSION;
    writer.width = static_cast<png_uint_32>(width);
    writer.height = static_cast<png_uint_32>(height);
    writer.format = PNG_FORMAT_RGBA;
    writer.flags = PNG_IMAGE_FLAG_FAST;  // a tenth of the time, for a larger file
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(writer);
    std::string bytes(size, 0);
    if (!png_image_write_to_memory(&writer, bytes.data(), &size, 0, pixels.data(), 0, nullptr)) return {};
    bytes.resize(size);
    return bytes;
}

std::string Image::ToJpeg(int quality) const {
    JpegCodec writer(tjInitCompress(), tjDestroy);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    const auto* data = reinterpret_cast<const unsigned char*>(pixels.data());
    bool isWritten = tjCompress2(writer.get(), data, width, 0, height, TJPF_RGBA, &bytes, &size, TJSAMP_420, quality, 0) == 0;
    std::string written(reinterpret_cast<char*>(bytes), isWritten ? size : 0);
    tjFree(bytes);
    return written;
}
