#include "engine/picture/Image.h"

#include <png.h>

#include <cstring>

namespace {

constexpr png_uint_32 mostPixelsASide = 8192;

}  // namespace

std::optional<Image> Image::FromPng(std::string_view bytes) {
    png_image reader{};
    reader.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&reader, bytes.data(), bytes.size())) return std::nullopt;
    if (reader.width > mostPixelsASide || reader.height > mostPixelsASide) {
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
    png_alloc_size_t size = 0;
    if (!png_image_write_to_memory(&writer, nullptr, &size, 0, pixels.data(), 0, nullptr)) return {};
    std::string bytes(size, 0);
    if (!png_image_write_to_memory(&writer, bytes.data(), &size, 0, pixels.data(), 0, nullptr)) return {};
    bytes.resize(size);
    return bytes;
}
