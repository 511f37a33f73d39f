/*
 * Turns picture files into renderer pictures and presents animation frames as one picture with a
 * grid of cells. `decode` makes a record that frees its picture when the last owner lets go. The
 * grid comes either from a ready sheet, which ofSheet merely divides, or from separate pictures,
 * which GenPSTextureInfo copies into a new one through copyFrames. Each record also gets a weight
 * in megabytes for the cache.
 */
#include "engine/particle/particle_pictures.h"

#include "engine/particle/format/psl.h"
#include "engine/render/ibase_renderer.h"

#include <bit>

namespace Lorivane {
namespace {

constexpr size_t kMostFrames = 32;
constexpr int kLongestAtlasSide = 4096;
constexpr size_t kBytesPerPixel = 4;

void copyFrames(const ParticlePictures& frames, const PSTEXTUREINFOSTRUCT& atlas)
{
    IBaseRenderer& renderer = atlas.picture->renderer;
    const CRECT firstCell = {0, 0, atlas.cellWidth, atlas.cellHeight};
    base::Bytes pixels(kBytesPerPixel * atlas.cellWidth * atlas.cellHeight);
    for (int i = 0; i < atlas.frames; ++i) {
        // A frame that cannot be read is written as zeros, since `pixels` still holds the frame
        // before it.
        if (!renderer.GetPictureData(frames[i]->handle, pixels, &firstCell))
            std::ranges::fill(pixels, 0); // smaller than the cell
        // Row by row: with 4 columns, frame 5 goes to column 1 of row 1, both counted from 0.
        const CRECT cell =
            firstCell + CPOINT(i % atlas.columns * atlas.cellWidth, i / atlas.columns * atlas.cellHeight);
        renderer.SetPictureData(atlas.picture->handle, pixels, &cell);
    }
}

} // namespace

XHardRef<PSPICHANDLESTRUCT> PSPICHANDLESTRUCT::decode(IBaseRenderer& renderer, base::ByteView file,
                                                      const std::wstring& path)
{
    PictureInfo info = {.fileuri = path};
    const PictureHandle handle = file.empty() ? 0 : renderer.LoadPictureFromMem(file, &info);
    if (!handle)
        return nullptr;
    auto picture = std::make_shared<PSPICHANDLESTRUCT>(renderer, handle, info);
    picture->megabytes = megabytesOf(file.size());
    // The record owns the handle by now, so returning null here also frees a picture without an
    // area.
    return picture->width > 0 && picture->height > 0 ? picture : nullptr;
}

PSPICHANDLESTRUCT::PSPICHANDLESTRUCT(IBaseRenderer& renderer, PictureHandle handle, const PictureInfo& info)
    : renderer(renderer), handle(handle), width(info.m_nPicWidth), height(info.m_nPicHeight)
{
}

PSPICHANDLESTRUCT::~PSPICHANDLESTRUCT()
{
    // Copying is deleted, so each record frees its handle once; the renderer must still exist by
    // then.
    renderer.FreePicture(handle);
}

XHardRef<PSTEXTUREINFOSTRUCT> PSTEXTUREINFOSTRUCT::ofSheet(XHardRef<PSPICHANDLESTRUCT> sheet, const PSL& description)
{
    auto atlas = std::make_shared<PSTEXTUREINFOSTRUCT>();
    atlas->megabytes = sheet->megabytes;
    atlas->rows = description.nRowNum;
    atlas->columns = description.nColNum;
    atlas->frames = description.nTextureNum;
    // Whole division: 100 pixels in 3 columns give cells of 33 and leave one pixel over. Neither
    // count may be 0.
    atlas->cellWidth = sheet->width / atlas->columns;
    atlas->cellHeight = sheet->height / atlas->rows;
    atlas->picture = std::move(sheet);
    return atlas;
}

XHardRef<PSTEXTUREINFOSTRUCT> PSTEXTUREINFOSTRUCT::GenPSTextureInfo(const ParticlePictures& frames, int colorDepth)
{
    if (frames.size() < 2 || frames.size() > kMostFrames)
        return nullptr;
    const PSPICHANDLESTRUCT& first = *frames.front();
    // The number of cells is the next power of two that holds the frames: 5 frames give exponent
    // 3, so 2 rows and 4 columns, with 3 cells left over.
    const int exponent = std::bit_width(frames.size() - 1);
    auto atlas = std::make_shared<PSTEXTUREINFOSTRUCT>();
    atlas->cellWidth = first.width;
    atlas->cellHeight = first.height;
    atlas->rows = 1 << exponent / 2;
    atlas->columns = (1 << exponent) / atlas->rows;
    atlas->frames = static_cast<int>(frames.size());

    const int width = first.width * atlas->columns;
    const int height = first.height * atlas->rows;
    if (width > kLongestAtlasSide || height > kLongestAtlasSide)
        return nullptr;
    const bool shallow = colorDepth == 16;
    PictureInfo info;
    const PictureHandle handle =
        first.renderer.NewPicture(width, height, &info, shallow ? QZTEXFMT_A4R4G4B4 : QZTEXFMT_A8R8G8B8);
    if (!handle)
        return nullptr;
    atlas->picture = std::make_shared<PSPICHANDLESTRUCT>(first.renderer, handle, info);
    // It weighs in with its bits, so that atlases bring on a collection early.
    atlas->megabytes = megabytesOf(size_t(width) * height * (shallow ? 16 : 32));
    copyFrames(frames, *atlas);
    return atlas;
}

} // namespace Lorivane
