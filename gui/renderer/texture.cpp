/*
 * Brings a picture from its file to a GL texture on demand, and lets it go after a time without
 * draws. setFile only notes the path; use starts a Load, whose reading and decoding are two tasks,
 * and a later use uploads the result on the GL thread through CheckLoadingTexture. The texture
 * holds the Load and the tasks hold weak pointers, so dropping m_load calls the work off. A
 * texture without a path, filled from memory or by a target, isn't released by age, since nothing
 * could bring it back.
 */
#include "gui/renderer/texture.h"

#include "base/utf8.h"
#include "engine/io/resource_file.h"
#include "gui/renderer/geometry_runs.h"
#include "gui/renderer/renderer.h"
#include "gui/renderer/task_manager.h"
#include "gui/resources/image_codec.h"
#include "gui/resources/provider.h"
#include "gui/system/errors.h"
#include "gui/text/strings.h"

#include <algorithm>
#include <atomic>

namespace gui {
namespace {

constexpr int kReleaseAfterFrames = 300;
/// How long a decoded picture waits for a draw.
constexpr int kDiscardAfterFrames = 50;

std::optional<plat::PixelFormat> engineFormat(CEGUI::Texture::PixelFormat format)
{
    using enum plat::PixelFormat;
    switch (format) {
    case CEGUI::Texture::PF_RGB: return RGB888;
    case CEGUI::Texture::PF_RGBA: return RGBA8888;
    case CEGUI::Texture::PF_RGBA_4444: return RGBA4444;
    case CEGUI::Texture::PF_RGB_565: return RGB565;
    case CEGUI::Texture::PF_PVRTC2: return PVRTC2;
    case CEGUI::Texture::PF_PVRTC4: return PVRTC4;
    case CEGUI::Texture::PF_RGBA_DXT3: return DXT3;
    case CEGUI::Texture::PF_RGBA_DXT5: return DXT5;
    default: return std::nullopt;
    }
}

plat::Pixels pixelsAt(const void* data, plat::PixelFormat format, const Sizef& size)
{
    const int width = static_cast<int>(size.d_width);
    const int height = static_cast<int>(size.d_height);
    return {format, width, height, {static_cast<const uint8_t*>(data), plat::byte_size(format, width, height)}};
}

} // namespace

/// A picture on its way. The loading thread writes it until `isDone`; from then on it is the GL thread's.
struct Qerro2DTexture::Load {
    void read() { file = Lorivane::readResource(path); }

    void decode()
    {
        if (file)
            picture = Picture::decode(file->bytes());
        // Set even when there is no picture, so that a failure ends the wait too, and last, since
        // the GL thread reads the picture once it sees this.
        isDone = true;
    }

    std::wstring path;
    std::optional<Lorivane::XBuffer> file;
    std::optional<Picture> picture;
    std::atomic<bool> isDone = false;
    int framesWaited = 0;
};

Qerro2DTexture::Qerro2DTexture(Qerro2DRenderer& renderer, const String& name) : m_renderer(renderer), m_name(name) {}

const Sizef& Qerro2DTexture::getSize() const
{
    // A size of 0 means not known yet, so the file is read on this thread at once and a load under
    // way is given up. ReleaseTexture keeps the size, so this isn't repeated for a released
    // picture.
    if (!m_path.empty() && m_size.d_width == 0 && !m_failed) {
        auto& self = const_cast<Qerro2DTexture&>(*this);
        self.startLoad(0, false);
        self.CheckLoadingTexture();
    }
    return m_size;
}

void Qerro2DTexture::setQerro2DTexture(plat::TexturePtr texture, const Vector2f& pixelsPerUnit)
{
    m_picture = std::move(texture);
    if (!m_picture)
        return;
    const Vector2f pixels(m_picture->width(), m_picture->height());
    // A file 256 pixels wide with 0.5 pixels per unit counts as 512 units, and m_texelScaling
    // becomes 0.5 / 256, so that 512 units span the whole texture.
    m_size = {pixels.d_x / pixelsPerUnit.d_x, pixels.d_y / pixelsPerUnit.d_y};
    m_texelScaling = pixelsPerUnit / pixels;
}

void Qerro2DTexture::setFile(const String& file, const String& resourceGroup)
{
    ReleaseTexture();
    m_path = m_renderer.provider().GetPFSFileName(file, resourceGroup);
    m_size = {0, 0};
}

void Qerro2DTexture::loadFromFile(const String& file, const String& resourceGroup)
{
    setFile(file, resourceGroup);
    startLoad(0, false);
    CheckLoadingTexture();
    if (m_failed)
        throw RendererException(String("OpenGLTexture::loadFromFile - ") + ImageCodec::kIdentifier +
                                " failed to load image '" + file + "'.");
}

void Qerro2DTexture::loadFromMemory(const void* data, const Sizef& size, PixelFormat format)
{
    // Clears the path, or the frame end would release pixels that no file can bring back. A call
    // that then fails leaves the texture empty.
    retire();
    const auto engine = engineFormat(format);
    if (!engine)
        throw RendererException("Qerro2DTexture::loadFromMemory failed: Invalid PixelFormat value specified.");

    const plat::Pixels pixels = pixelsAt(data, *engine, size);
    if (format == PF_RGBA && s_use16BitTex && pixels.is_whole()) {
        const base::Bytes packed = plat::converted(pixels, plat::PixelFormat::RGBA4444);
        setQerro2DTexture(plat::Texture::from_pixels(pixelsAt(packed.data(), plat::PixelFormat::RGBA4444, size)));
    } else {
        setQerro2DTexture(plat::Texture::from_pixels(pixels));
    }
}

void Qerro2DTexture::blitFromMemory(const void* data, const Rectf& area)
{
    // Triangles already waiting must be drawn with the picture as it was.
    m_renderer.geometry().flush();
    if (!m_picture || !m_picture->write(static_cast<int>(area.left()), static_cast<int>(area.top()),
                                        pixelsAt(data, plat::PixelFormat::RGBA8888, area.getSize())))
        throw RendererException("Qerro2DTexture::updateFromMemory failed: Invalid PixelFormat value specified.");
}

void Qerro2DTexture::blitToMemory(void*)
{
    throw RendererException("Qerro2DTexture::saveToMemory - Unimplemented!");
}

bool Qerro2DTexture::isPixelFormatSupported(PixelFormat format) const
{
    return engineFormat(format).has_value();
}

void Qerro2DTexture::startLoad(float priority, bool inBackground)
{
    m_load = std::make_shared<Load>();
    m_load->path = m_path;
    if (!inBackground) {
        m_load->read();
        m_load->decode();
        return;
    }
    using enum CCEGUITaskManager::Queue;
    CCEGUITaskManager& tasks = m_renderer.tasks();
    // The priority orders the reading; decoding goes into the queue that is served first. Each
    // task locks the Load anew, so one dropped in between is skipped.
    tasks.QueueTask(Files, priority, [&tasks, wanted = std::weak_ptr(m_load)] {
        if (const auto load = wanted.lock())
            load->read();
        tasks.QueueTask(Parsing, 0, [wanted] {
            if (const auto load = wanted.lock())
                load->decode();
        });
    });
}

void Qerro2DTexture::CheckLoadingTexture()
{
    if (!m_load || !m_load->isDone)
        return;
    const std::shared_ptr<Load> load = std::move(m_load);
    const float scale = m_renderer.imageScale;
    if (load->picture)
        setQerro2DTexture(plat::Texture::from_pixels(load->picture->pixels(), base::toUtf8(m_path)), {scale, scale});
    // Also true when the pixels were decoded but no texture came of them. use then starts no new
    // load until ReleaseTexture resets it.
    m_failed = !m_picture;
    if (m_failed)
        logError("The picture '" + fromWide(m_path) + "' could not be loaded.");
}

const plat::TexturePtr& Qerro2DTexture::use(float priority)
{
    MarkRenderTexture();
    if (m_path.empty())
        return m_picture;
    if (m_picture && m_picture->is_lost()) // lost with its context, and nobody has reloaded it
        ReleaseTexture();
    // With background loading off, a load still under way is replaced by one on this thread, so
    // that the picture, unless it fails, is there on return.
    if (!m_picture && !m_failed && (!m_load || !m_renderer.loadsInBackground))
        startLoad(priority, m_renderer.loadsInBackground);
    CheckLoadingTexture();
    return m_picture;
}

void Qerro2DTexture::MarkRenderTexture()
{
    m_drawn = true;
    // Drawing a cache doesn't use the pictures in it again, so without this they would age and be
    // released though still on view.
    for (const auto& source : m_sources)
        source->MarkRenderTexture();
}

void Qerro2DTexture::addSource(Qerro2DTexture& source)
{
    if (const auto shared = source.shared_from_this(); std::ranges::find(m_sources, shared) == m_sources.end())
        m_sources.push_back(shared);
}

void Qerro2DTexture::UpdateTextureState()
{
    m_framesNotDrawn = std::exchange(m_drawn, false) ? 0 : std::min(m_framesNotDrawn + 1, kReleaseAfterFrames);
    if (m_path.empty())
        return;
    const bool waitedTooLong = m_load && m_load->isDone && ++m_load->framesWaited > kDiscardAfterFrames;
    // With m_releaseAtOnce the end of the first frame without a draw is enough. A decoded picture
    // that no use fetched goes at the 51st frame end.
    if (waitedTooLong || m_framesNotDrawn >= (m_releaseAtOnce ? 1 : kReleaseAfterFrames))
        ReleaseTexture();
}

void Qerro2DTexture::cleanUpTextureState()
{
    if (!m_path.empty() && !m_drawn)
        ReleaseTexture();
}

void Qerro2DTexture::ReleaseTexture()
{
    m_picture.reset();
    m_load.reset();
    m_failed = false;
}

void Qerro2DTexture::retire()
{
    // Whoever still shares the texture keeps an empty one: without a path, use returns null and
    // starts nothing.
    ReleaseTexture();
    m_path.clear();
    m_sources.clear();
}

} // namespace gui
