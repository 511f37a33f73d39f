#pragma once

#include "platform/image/image.h"

// What stands behind Image and decompress.
namespace plat {

std::optional<Image> decode_png(base::ByteView file);
std::optional<Image> decode_jpeg(base::ByteView file);
std::optional<Image> decode_tga(base::ByteView file);

// Each writes the whole picture as RGBA8888.
void decode_etc1(const Pixels& pixels, uint8_t* out);
void decode_atc(const Pixels& pixels, uint8_t* out);
void decode_pvrtc(const Pixels& pixels, uint8_t* out);

} // namespace plat
