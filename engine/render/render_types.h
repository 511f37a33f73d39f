#pragma once

#include "engine/base/color.h"
#include "engine/base/geometry.h"

#include <cstdint>
#include <string>

namespace Lorivane {

struct QZMATRIX3;

/// Names a picture of the renderer. 0 is none, and a freed handle never comes back.
using PictureHandle = int;

enum QZTEXTURE_FORMAT : uint32_t {
    QZTEXFMT_DEFAULT = 0,
    QZTEXFMT_A8R8G8B8 = 21,
    QZTEXFMT_R5G6B5 = 23,
    QZTEXFMT_A4R4G4B4 = 26,
    // The letters "DXT1" to "DXT5".
    QZTEXFMT_DXT1 = 0x31545844,
    QZTEXFMT_DXT2 = 0x32545844,
    QZTEXFMT_DXT3 = 0x33545844,
    QZTEXFMT_DXT4 = 0x34545844,
    QZTEXFMT_DXT5 = 0x35545844,
};

enum QZPIXEL_FORMAT : int32_t { QZPIXFMT_R5G6B5 = 1, QZPIXFMT_A8R8G8B8 = 2, QZPIXFMT_A4R4G4B4 = 3 };
enum QZIMAGE_FILEFORMAT : int32_t { QZIFF_BMP, QZIFF_JPG, QZIFF_TGA, QZIFF_PNG, QZIFF_DDS };
enum QZPOOL_TYPE : int32_t { QZPOOL_DEFAULT = 0, QZPOOL_MANAGED = 1 };
enum QZMULTISAMPLE_TYPE : int32_t { QZMULTISAMPLE_NONE = 0 };
enum QZRENDERER_VERSION : int32_t { QZRV_QERRO2D = 2 };
enum QZRENDER_EFFECT : int32_t { QZRE_NONE = -1 };

/// A factor of the blend function.
enum QZALPHABLEND_TYPE : int32_t {
    QZBLEND_ZERO = 1,
    QZBLEND_ONE,
    QZBLEND_SRCCOLOR,
    QZBLEND_INVSRCCOLOR,
    QZBLEND_SRCALPHA,
    QZBLEND_INVSRCALPHA,
    QZBLEND_DESTALPHA,
    QZBLEND_INVDESTALPHA,
    QZBLEND_DESTCOLOR,
    QZBLEND_INVDESTCOLOR,
};

/// How a texel and a vertex colour combine; their alphas always multiply.
enum QZTEXCOLORBLEND_TYPE : int32_t {
    QZTOP_MODULATE,
    QZTOP_SELECTARG1, ///< the texel
    QZTOP_SELECTARG2, ///< the colour
    QZTOP_ADD,
    QZTOP_SUBTRACT,
    QZTOP_ADDSMOOTH, ///< drawn as QZTOP_ADD
    QZTOP_ADDSIGNED, ///< drawn as QZTOP_MODULATE2X
    QZTOP_MODULATE2X,
};

/// How particles blend with the screen. Any other number takes the renderer's blend factors.
enum PSL_RENDSTATE : int32_t {
    PSLRENDSTATE_KEEP = 0,
    PSLRENDSTATE_LIGHTING = 2,
    PSLRENDSTATE_ADD = 3,
    PSLRENDSTATE_ALPHA = 6
};

struct ParticleState {
    QZTEXCOLORBLEND_TYPE operation = QZTOP_MODULATE;
    PSL_RENDSTATE blend = PSLRENDSTATE_KEEP;
};

/// The values of `DrawPictureParam::blend`. Any other number leaves the blend function as it is.
enum PictureBlend : int32_t {
    BLEND_NORMAL = 0,
    BLEND_ADD = 1,
    BLEND_REPLACE = 2,
    BLEND_ADD_ALPHA = 3,
    BLEND_MULTIPLY = 6,
};

struct XDisplayMode {
    int width = 0;
    int height = 0;
    int bitsPerPixel = 0;
    int refreshRate = 0;
};

struct PictureInfo {
    int m_nPicWidth = 0;
    int m_nPicHeight = 0;
    QZTEXTURE_FORMAT m_texfmt = QZTEXFMT_DEFAULT;
    QZPOOL_TYPE m_pooltype = QZPOOL_DEFAULT;
    std::wstring fileuri; ///< the package path that the picture came from
};

/// Nothing that the pointers name is needed after the call.
struct DrawPictureParam {
    PictureHandle handle = 0;
    const FRECT* pRect = nullptr;
    const QZMATRIX3* pMatrix = nullptr;
    /// None is white, and fewer than four is the first for all corners. Four go top left, top right, bottom left,
    /// bottom right for `DrawPicture`, but anticlockwise from the top left for `LazyDrawPicture`.
    const QZCOLOR* pColor = nullptr;
    int colorCount = 0;
    int blend = BLEND_NORMAL;
    const FRECT* pSrcrect = nullptr; ///< in fractions of the picture; none is all of it
    bool bSpecAlpha = false;         ///< not read
    /// Not for `LazyDrawPicture`: the top `fGreyPercent` (0 to 1) is grey, and what of that lies below `fRedPercent`
    /// reddish.
    bool bUseBW = false;
    float fGreyPercent = 0;
    float fRedPercent = 0;
    /// The colour dyes instead of tinting (0xFF808000 changes nothing), and `fGreyPercent` is the opacity, 0 to 255.
    bool bUseHue = false;
};

/// One picture in several places.
struct DrawBatchPictureParam {
    PictureHandle handle = 0;
    const FRECT* pRect = nullptr;
    int rectCount = 0;
    const QZCOLOR* pColor = nullptr;
    int colorCount = 0;
    const FRECT* pSrcrect = nullptr;

    // Not read.
    PictureHandle secHandle = 0;
    const QZMATRIX3* pMatrix = nullptr;
    int blend = BLEND_NORMAL;
    const FRECT* pSecSrcRect = nullptr;
    bool bSameuv = true;
    bool bSecSameuv = true;
};

} // namespace Lorivane
