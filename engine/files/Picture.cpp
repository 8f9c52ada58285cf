/*
 * Turns PNG and JPEG files into RGBA pixels and pixels into PNG files, using the stb libraries
 * compiled privately into this file. DecodePicture looks at the header first and refuses sizes
 * that are too large or can't be true, and only then unpacks. EncodePng collects the output
 * through a callback, with zlib doing the compression.
 */
#include "engine/files/Picture.h"

#include <zlib.h>

#include <algorithm>
#include <cstdlib>
#include <memory>

#include "engine/base/Error.h"

namespace {
// The writer's own compression is slower and packs less.
unsigned char* CompressForPng(unsigned char* data, int size, int* packedSize, int quality) {
    uLongf length = compressBound(uLong(size));
    // Must come from malloc: the stb writer takes over the buffer and releases it with free. A
    // null result tells it that packing failed.
    auto* packed = static_cast<unsigned char*>(std::malloc(length));
    if (packed && compress2(packed, &length, data, uLong(size), quality) != Z_OK) {
        std::free(packed);
        return nullptr;
    }
    *packedSize = int(length);
    return packed;
}
}

#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#include <stb/stb_image.h>
#define STB_IMAGE_WRITE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STBI_WRITE_NO_STDIO
// Has to stand before the include, which otherwise uses its own compression.
#define STBIW_ZLIB_COMPRESS CompressForPng
#include <stb/stb_image_write.h>

namespace Brastel {

// Eight of one bit each, and the compression gains at most a thousandfold.
static constexpr int64_t MOST_PIXELS_IN_A_BYTE = 8 * 1032;

Picture DecodePicture(ByteSpan data, int longestSide) {
    int width = 0, height = 0, channels = 0;
    // Reads the header alone and makes no room for pixels.
    if (!stbi_info_from_memory(data.data(), int(data.size()), &width, &height, &channels)) {
        throw InvalidDataError("the data is not a picture");
    }
    if (std::max(width, height) > longestSide || std::min(width, height) < 1) {
        throw InvalidDataError(
            "a picture of " + std::to_string(width) + " x " + std::to_string(height) +
            " pixels is too large");
    }
    // Room for all pixels is made before the first one is unpacked.
    if (int64_t(width) * height > int64_t(data.size()) * MOST_PIXELS_IN_A_BYTE) {
        throw InvalidDataError(
            "a file of " + std::to_string(data.size()) + " bytes can't hold a picture of " +
            std::to_string(width) + " x " + std::to_string(height) + " pixels");
    }
    // The 4 asks for RGBA whatever the file holds; `channels` still receives the file's own number
    // and isn't used further.
    std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
        stbi_load_from_memory(data.data(), int(data.size()), &width, &height, &channels, 4), stbi_image_free);
    if (!pixels) throw InvalidDataError(std::string("the picture is damaged: ") + stbi_failure_reason());
    // Copies the pixels, after which stb's buffer is freed. The product starts as size_t so that
    // it can't overflow an int.
    return {width, height, Bytes(pixels.get(), pixels.get() + size_t(width) * height * 4)};
}

Bytes EncodePng(const Picture& picture) {
    // The writer gets no length and reads width * height * 4 bytes, so a shorter buffer would be
    // read past its end.
    if (picture.width < 1 || picture.height < 1 ||
        picture.pixels.size() != size_t(picture.width) * picture.height * 4) {
        throw ArgumentError("the pixels don't fill the picture");
    }
    Bytes png;
    // It captures nothing, because the library takes a plain function pointer; `png` arrives as
    // the `target` argument instead.
    auto append = [](void* target, void* data, int size) {
        auto* bytes = static_cast<uint8_t*>(data);
        static_cast<Bytes*>(target)->insert(static_cast<Bytes*>(target)->end(), bytes, bytes + size);
    };
    if (!stbi_write_png_to_func(
            append, &png, picture.width, picture.height, 4, picture.pixels.data(), picture.width * 4)) {
        throw std::bad_alloc();
    }
    return png;
}

}
