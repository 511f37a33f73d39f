#pragma once

#include "engine/render/render_types.h"
#include "platform/image/pixels.h"

#include <optional>

namespace Lorivane {

struct SniffedPicture {
    QZIMAGE_FILEFORMAT fileType;
    QZTEXTURE_FORMAT textureFormat;
};

/// Goes by the first two bytes. Nothing for a file of another kind, or too short for its header.
std::optional<SniffedPicture> GetCreateTextureFormatFromFileInMemory(base::ByteView file);

// A format without a counterpart keeps its number.
plat::PixelFormat toPlatformFormat(QZTEXTURE_FORMAT format);

/// The bytes of one row; 0 for a format that has no such measure.
int rowPitch(QZTEXTURE_FORMAT format, int width);

} // namespace Lorivane
