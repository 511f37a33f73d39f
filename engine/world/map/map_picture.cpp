/*
 * Turns picture files into handles of the renderer. A load runs in the background or at once, and
 * both ways end in create. PictureRegistry hands out one shared object per path, whose handle
 * comes and goes with the holds that Streamed counts.
 */
#include "engine/world/map/map_picture.h"

#include "base/log.h"
#include "base/memory.h"
#include "base/utf8.h"
#include "engine/core/engine_base.h"
#include "engine/render/renderer.h"
#include "platform/image/compressed.h"
#include "platform/image/image.h"

namespace Lorivane {
namespace {

/// Nothing for a compressed picture, which goes to the driver as it is.
std::optional<plat::Image> decode(const XBuffer& file)
{
    return plat::find_compressed(file.bytes()) ? std::nullopt : plat::Image::decode(file.bytes());
}

struct MapPicElementReadTask : FileIOManager::AsyncReadTask {
    using AsyncReadTask::AsyncReadTask;

    void Execute() override
    {
        AsyncReadTask::Execute();
        image = decode(buffer);
    }

    std::optional<plat::Image> image;
};

} // namespace

void reportBadMapFile(const std::wstring& path)
{
    base::log(base::LogPriority::Warning, "map", "Missing or damaged: " + base::toUtf8(path));
}

void MapPicture::load(bool async)
{
    FileIOManager& files = *m_engine.GetFileIOManager();
    const auto done = [this](const MapPicElementReadTask& read) { create(read.buffer, read.image); };
    if (async && m_read.start<MapPicElementReadTask>(files, m_path, done))
        return;

    // Also reached when no background read could be started, or when `assure(false)` overtakes a
    // running one. Without the cancel, `create` could run twice and overwrite a handle that was
    // never freed.
    m_read.cancel();
    XBuffer file;
    files.GetFileImage(m_path, file);
    create(file, decode(file));
}

void MapPicture::create(const XBuffer& file, const std::optional<plat::Image>& image)
{
    Renderer& renderer = *m_engine.GetRenderer();
    PictureInfo info{.fileuri = m_path};
    // A compressed file has no image and goes over as raw bytes, as does an undecoded one when
    // memory is short. Otherwise the handle stays 0 and the path is reported.
    if (image)
        m_handle = renderer.LoadFromImage(*image, &info, true);
    else if (plat::find_compressed(file.bytes()) || base::isMemoryShort())
        m_handle = renderer.LoadPictureFromMem(file.bytes(), &info);
    if (!m_handle)
        reportBadMapFile(m_path);
}

void MapPicture::unload()
{
    m_read.cancel();
    // The handle becomes 0, so the destructor does not free it again after a release.
    if (m_handle)
        m_engine.GetRenderer()->FreePicture(std::exchange(m_handle, 0));
}

std::shared_ptr<MapPicture> PictureRegistry::get(const std::wstring& path)
{
    std::shared_ptr<MapPicture>& picture = m_pictures[path];
    if (!picture)
        picture = std::make_shared<MapPicture>(m_engine, path);
    return picture;
}

void PictureRegistry::prune()
{
    // A count of 1 means that only the registry is left. Erasing the entry destroys the picture,
    // which unloads itself.
    std::erase_if(m_pictures, [](const auto& entry) { return entry.second.use_count() == 1; });
}

size_t PictureRegistry::textureCount() const
{
    return std::ranges::count_if(m_pictures, [](const auto& entry) { return entry.second->handle() != 0; });
}

} // namespace Lorivane
