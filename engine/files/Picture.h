// Pictures as pixels, and as the bytes of files.
#pragma once

#include "engine/files/Bytes.h"

namespace Brastel {

// Four bytes a pixel: red, green, blue, alpha. The top row comes first.
struct Picture {
    int width = 0, height = 0;
    Bytes pixels;
};

inline constexpr int LARGEST_PICTURE_SIDE = 8192;

// Reads PNG and JPEG data. Throws InvalidDataError; a side longer than `longestSide` is refused before any
// pixel is unpacked.
Picture DecodePicture(ByteSpan data, int longestSide = LARGEST_PICTURE_SIDE);
Bytes EncodePng(const Picture& picture);

}
