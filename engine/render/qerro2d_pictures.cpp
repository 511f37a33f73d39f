/*
 * Keeps the renderer's table of pictures by handle, and the stack of render targets. The loaders
 * build a `CPicInfo` and pass it to `store`, which assigns the handle and reports the description;
 * 0 means failure. Both the batch and `m_targets` hold plain pointers into pictures, so pixels are
 * changed and pictures freed after a flush, and a freed target leaves the stack first. Changing
 * the target flushes as well, so that each drawing lands where it was meant to.
 */
#include "base/log_once.h"
#include "base/survive.h"
#include "base/utf8.h"
#include "engine/core/adapter.h"
#include "engine/core/engine.h"
#include "engine/io/file_io_manager.h"
#include "engine/render/picture_formats.h"
#include "engine/render/qerro2d_renderer.h"
#include "platform/gl/matrices.h"
#include "platform/gl/texture_store.h"

namespace Lorivane {
namespace {

/// "/a/b/../c" is "/a/c". It stops at a step back that has no folder before it.
std::wstring withoutStepsBack(std::wstring path)
{
    constexpr std::wstring_view kStepBack = L"/..";
    for (size_t at; (at = path.find(kStepBack)) != path.npos;) {
        const size_t folder = std::wstring_view(path).substr(0, at).rfind(L'/');
        // Without a stop here the same step back would be found again for ever, as in "/../c".
        if (folder == path.npos)
            break;
        // In "/a/b/../c" the step is at 4 and the folder at 2, so 4 + 3 - 2 = 5 characters go.
        path.erase(folder, at + kStepBack.size() - folder);
    }
    return path;
}

// Takes just the path from `given`. The size stays unset, for the texture to supply.
PictureInfo describe(const PictureInfo* given, QZTEXTURE_FORMAT format, QZPOOL_TYPE pool)
{
    return {.m_texfmt = format, .m_pooltype = pool, .fileuri = given ? given->fileuri : L""};
}

QZTEXTURE_FORMAT orFullColor(QZTEXTURE_FORMAT format)
{
    return format == QZTEXFMT_DEFAULT ? QZTEXFMT_A8R8G8B8 : format;
}

} // namespace

const CPicInfo* Qerro2dRenderer::find(PictureHandle handle) const
{
    const auto entry = m_pictures.find(handle);
    return entry == m_pictures.end() ? nullptr : &entry->second;
}

// The cast is sound because this overload runs on a renderer that isn't const itself.
CPicInfo* Qerro2dRenderer::find(PictureHandle handle)
{
    return const_cast<CPicInfo*>(std::as_const(*this).find(handle));
}

PictureHandle Qerro2dRenderer::store(std::optional<CPicInfo> picture, PictureInfo* info, PictureHandle handle)
{
    // Failure comes before anything is touched: a handle that was to be replaced keeps its old
    // picture, and `info` its values.
    if (!picture)
        return 0;
    if (info)
        *info = picture->info();
    // A given handle is freed first, with the flush that this brings, so that the number can stand
    // for the new picture.
    if (handle)
        FreePicture(handle);
    else
        do
            handle = m_nextHandle++;
        while (m_pictures.contains(handle)); // a caller chose this one ahead of its time
    // `emplace` wouldn't overwrite an existing entry; both branches above make sure the place is
    // free.
    m_pictures.emplace(handle, std::move(*picture));
    return handle;
}

PictureHandle Qerro2dRenderer::LoadPicture(const std::wstring& path, PictureInfo* info)
{
    PictureInfo loaded{.fileuri = withoutStepsBack(path)};
    XBuffer file;
    // The result isn't tested, because `fromFile` judges the bytes. While memory is short, it can
    // accept a package path without usable bytes, and the picture is completed later.
    m_fileIO->GetFileImage(loaded.fileuri, file);
    const PictureHandle handle =
        store(CPicInfo::fromFile(file.bytes(), describe(&loaded, QZTEXFMT_DEFAULT, QZPOOL_MANAGED)), info);
    if (!handle)
        base::logOnce(base::LogPriority::Warning, "main",
                      "The picture " + base::toUtf8(loaded.fileuri) + " is missing or damaged.");
    return handle;
}

// `info` works both ways: its path is read before `store` overwrites it with the finished
// description. A handle of 0 asks for a new one.
PictureHandle Qerro2dRenderer::LoadPictureFromMem(base::ByteView file, PictureInfo* info, QZTEXTURE_FORMAT format,
                                                  QZPOOL_TYPE pool, PictureHandle handle)
{
    return store(CPicInfo::fromFile(file, describe(info, format, pool)), info, handle);
}

PictureHandle Qerro2dRenderer::LoadPictureFromNativePath(const std::string& path)
{
    plat::TexturePtr texture = plat::texture_store().load(path);
    if (!texture)
        return 0;
    // There is no path in the description, so `tryAgain` has nothing to read for such a picture.
    return store(CPicInfo(describe(nullptr, QZTEXFMT_A8R8G8B8, QZPOOL_MANAGED), std::move(texture)), nullptr);
}

PictureHandle Qerro2dRenderer::LoadFromImage(const plat::Image& image, PictureInfo* info, bool keepFullColor,
                                             QZPOOL_TYPE pool)
{
    return store(CPicInfo::fromImage(image, describe(info, QZTEXFMT_A8R8G8B8, pool), keepFullColor), info);
}

// Creates no texture yet. Until `SetPictureData` brings pixels, drawing the picture succeeds but
// shows nothing.
PictureHandle Qerro2dRenderer::NewPicture(int width, int height, PictureInfo* info, QZTEXTURE_FORMAT format)
{
    return store(CPicInfo({width, height, orFullColor(format), QZPOOL_MANAGED}), info);
}

bool Qerro2dRenderer::FreePicture(PictureHandle handle)
{
    const CPicInfo* picture = find(handle);
    if (!picture)
        return false;
    // Waiting runs point to this texture, so they must be drawn while it exists.
    m_batch.flushIfUsing(picture->texture());
    // Popping works from the top, so targets above this one go too: with A, B, C pushed, freeing B
    // leaves A. An ordinary picture has a null target, which `m_targets` never holds.
    while (std::ranges::count(m_targets, picture->renderTarget()))
        PopRenderTarget();
    return m_pictures.erase(handle);
}

bool Qerro2dRenderer::GetPictureData(PictureHandle handle, std::span<uint8_t> pixels, const CRECT* rect)
{
    CPicInfo* picture = find(handle);
    if (!picture)
        return false;
    // Pending drawing can change the pixels of a target, but not those of an ordinary texture,
    // which needs no flush.
    if (picture->renderTarget())
        m_batch.flush(); // it may be the one that is drawn into
    return picture->read(pixels, rect);
}

bool Qerro2dRenderer::SetPictureData(PictureHandle handle, base::ByteView pixels, const CRECT* rect)
{
    CPicInfo* picture = find(handle);
    if (!picture)
        return false;
    // Pictures already added must still show the old pixels.
    m_batch.flushIfUsing(picture->texture());
    return picture->write(pixels, rect);
}

// The pointer leads into the table's own entry, so it must not be kept after the picture is freed
// or replaced.
const PictureInfo* Qerro2dRenderer::GetPictureInfo(PictureHandle handle) const
{
    const CPicInfo* picture = find(handle);
    return picture ? &picture->info() : nullptr;
}

bool Qerro2dRenderer::GetPictureInfo(PictureHandle handle, PictureInfo& info) const
{
    const PictureInfo* known = GetPictureInfo(handle);
    if (known)
        info = *known;
    return known;
}

// The pitch follows from the described format: a width of 100 in A8R8G8B8 gives 400. On failure
// all three numbers keep their values.
bool Qerro2dRenderer::GetPictureInfo(PictureHandle handle, int& pitch, int& width, int& height) const
{
    const PictureInfo* info = GetPictureInfo(handle);
    if (!info)
        return false;
    width = info->m_nPicWidth;
    height = info->m_nPicHeight;
    pitch = rowPitch(info->m_texfmt, width);
    return true;
}

bool Qerro2dRenderer::IsTextureEtc(PictureHandle handle) const
{
    const CPicInfo* picture = find(handle);
    return picture && picture->texture() && picture->texture()->has_split_alpha();
}

PictureHandle Qerro2dRenderer::CreateRenderTarget(int width, int height, QZTEXTURE_FORMAT format)
{
    return store(CPicInfo::asRenderTarget(width, height, {.m_texfmt = orFullColor(format)}), nullptr);
}

// Refuses an ordinary picture, which stays in the table.
bool Qerro2dRenderer::FreeRenderTarget(PictureHandle handle)
{
    const CPicInfo* picture = find(handle);
    return picture && picture->renderTarget() && FreePicture(handle);
}

bool Qerro2dRenderer::PushRenderTarget(PictureHandle handle)
{
    const CPicInfo* picture = find(handle);
    plat::RenderTexture* target = picture ? picture->renderTarget() : nullptr;
    // A target can stand on the stack just once, since a second push is refused.
    if (!target || std::ranges::count(m_targets, target))
        return false;

    // What waits belongs to the previous target and must be drawn before `begin` switches.
    m_batch.flush();
    if (!base::survive([target] { target->begin(true); }))
        return false;
    // Pushed after `begin` has succeeded, so that `PopRenderTarget` never ends a target that
    // wasn't begun.
    m_targets.push_back(target);
    // Stretches logical units to display pixels: 1920 over 960 gives a factor of 2. The cast to
    // float prevents a whole-number division.
    if (const iadapter* adapter = GetEngine()->GetAdapter())
        plat::matrices().projection.scale(float(adapter->get_display_w()) / adapter->get_logic_w(),
                                          float(adapter->get_display_h()) / adapter->get_logic_h(), 1);
    return true;
}

bool Qerro2dRenderer::PopRenderTarget()
{
    if (m_targets.empty())
        return false;
    // Must come before `end`, while the target still receives the drawing.
    m_batch.flush();
    plat::RenderTexture* target = m_targets.back();
    m_targets.pop_back();
    target->end();
    target->keep();
    return true;
}

} // namespace Lorivane
