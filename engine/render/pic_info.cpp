/*
 * Makes pictures from files, decoded images and render targets, and copies pixels into and out of
 * them. Whatever the source, the constructor joins description and texture and takes the size from
 * the texture. A picture may lack a texture: `write` creates it on first use, and `tryAgain` reads
 * it from its file. `read` and `write` both have their rectangle checked by `area`, and share
 * `m_readBack`, a copy of the pixels that `write` must empty.
 */
#include "engine/render/pic_info.h"

#include "base/memory.h"
#include "base/utf8.h"
#include "engine/io/file_io.h"
#include "engine/render/picture_formats.h"
#include "platform/image/compressed.h"

namespace Lorivane {
namespace {

// `read` and `write` exchange four bytes per pixel with the caller, even where the texture itself
// is stored in 16 bits.
constexpr size_t kPixelSize = 4;

/// Only a package path can be read again.
std::string reloadPath(const PictureInfo& info)
{
    // An empty result means there is nothing to read again, and callers test for that: "/ui/a.png"
    // stays as it is, "ui/a.png" gives "".
    return info.fileuri.starts_with(L'/') ? base::toUtf8(info.fileuri) : std::string();
}

} // namespace

CPicInfo::CPicInfo(PictureInfo info, plat::TexturePtr texture) : m_info(std::move(info)), m_texture(std::move(texture))
{
    // The real size replaces what `info` claims, because `area` and the row arithmetic in `read`
    // depend on it.
    if (m_texture) {
        m_info.m_nPicWidth = m_texture->width();
        m_info.m_nPicHeight = m_texture->height();
    }
}

std::optional<CPicInfo> CPicInfo::fromFile(base::ByteView file, PictureInfo info)
{
    const std::optional<SniffedPicture> sniffed = GetCreateTextureFormatFromFileInMemory(file);
    const std::optional<plat::Pixels> compressed = plat::find_compressed(file);
    // Passing this test doesn't promise a texture. A file with a known start that fails to decode
    // still becomes a picture, with a null texture.
    if (!sniffed && !compressed && !(base::isMemoryShort() && !reloadPath(info).empty()))
        return std::nullopt;
    // A format that the caller asked for is kept in the description; just the default gives way to
    // the file's own.
    if (sniffed && info.m_texfmt == QZTEXFMT_DEFAULT)
        info.m_texfmt = sniffed->textureFormat;

    plat::TexturePtr texture;
    // Data that the sniffer doesn't know goes up compressed without asking `supports`. If the
    // sniffer knows the file too, an unsupported format falls through to decoding.
    if (compressed && (!sniffed || plat::Texture::supports(compressed->format)))
        texture = plat::Texture::from_pixels(*compressed, reloadPath(info));
    else if (const std::optional<plat::Image> image = plat::Image::decode(file))
        texture = plat::Texture::from_pixels(image->view(), reloadPath(info));
    return CPicInfo(std::move(info), std::move(texture));
}

// Does nothing once `m_texture` is set, even if that texture has since been lost. On success the
// whole object is replaced; if the file still gives no picture, it stays as it was and can be
// tried later.
void CPicInfo::tryAgain(IFileIO& files)
{
    XBuffer file;
    if (!m_texture && !reloadPath(m_info).empty() && files.GetFileImage(m_info.fileuri, file))
        if (auto picture = fromFile(file.bytes(), m_info))
            *this = std::move(*picture);
}

CPicInfo CPicInfo::fromImage(const plat::Image& image, PictureInfo info, bool keepFullColor)
{
    plat::Pixels pixels = image.view();
    // Owns the converted bytes that `pixels` then points to, so it must outlive the call to
    // `from_pixels`. A 100 by 100 image shrinks from 40000 bytes to 20000, and loses its alpha,
    // which RGB565 can't hold.
    base::Bytes packed;
    if (s_use16BitTex && !keepFullColor) {
        pixels.bytes = packed = plat::converted(pixels, plat::PixelFormat::RGB565);
        pixels.format = plat::PixelFormat::RGB565;
    }
    plat::TexturePtr texture = plat::Texture::from_pixels(pixels, reloadPath(info));
    return CPicInfo(std::move(info), std::move(texture));
}

std::optional<CPicInfo> CPicInfo::asRenderTarget(int width, int height, PictureInfo info)
{
    std::unique_ptr<plat::RenderTexture> target = plat::RenderTexture::create(width, height);
    if (!target)
        return std::nullopt;
    // The texture is taken from the target before the next line moves the target away.
    CPicInfo picture(std::move(info), target->texture());
    picture.m_target = std::move(target);
    return picture;
}

std::optional<CRECT> CPicInfo::area(const CRECT* rect, size_t bytes) const
{
    const CRECT whole(0, 0, m_info.m_nPicWidth, m_info.m_nPicHeight);
    const CRECT& r = rect ? *rect : whole;
    // The edges are checked for order first, so the sizes multiplied below can't be negative. A
    // rectangle from (2, 3) to (6, 8) needs 4 * 5 * 4 = 80 bytes.
    const bool inside = 0 <= r.left && r.left <= r.right && r.right <= whole.right && //
                        0 <= r.top && r.top <= r.bottom && r.bottom <= whole.bottom;
    return inside && size_t(r.Width()) * r.Height() * kPixelSize <= bytes ? std::optional(r) : std::nullopt;
}

bool CPicInfo::write(base::ByteView pixels, const CRECT* rect)
{
    const std::optional<CRECT> to = area(rect, pixels.size());
    if (!to || !pixels.data())
        return false;
    // A picture made without pixels gets its texture here. With `s_use16BitTex` on, the format in
    // `m_info` isn't consulted.
    if (!m_texture) {
        const auto format = s_use16BitTex ? plat::PixelFormat::RGBA4444 : toPlatformFormat(m_info.m_texfmt);
        m_texture = plat::Texture::blank(format, m_info.m_nPicWidth, m_info.m_nPicHeight);
    }
    // The copy kept by `read` would show the old pixels.
    m_readBack.clear();
    const plat::Pixels source{plat::PixelFormat::RGBA8888, to->Width(), to->Height(), pixels};
    // An empty rectangle succeeds without an upload, as long as there is a texture.
    return m_texture && (source.width == 0 || source.height == 0 || m_texture->write(to->left, to->top, source));
}

bool CPicInfo::read(std::span<uint8_t> pixels, const CRECT* rect)
{
    const std::optional<CRECT> from = area(rect, pixels.size());
    if (!from || !texture())
        return false;
    // The whole picture is fetched even for a small part, so later reads can be served from
    // memory.
    if (m_readBack.empty())
        m_readBack = m_target ? m_target->read() : m_texture->read();
    if (m_readBack.empty())
        return false;

    const size_t rowSize = from->Width() * kPixelSize;
    // In a picture 10 wide, a rectangle at left 2, top 3 starts at byte (3 * 10 + 2) * 4 = 128.
    // Rows are packed tightly on the caller's side.
    for (int y = from->top; y < from->bottom; ++y)
        std::copy_n(m_readBack.begin() + (size_t(y) * m_info.m_nPicWidth + from->left) * kPixelSize, rowSize,
                    pixels.begin() + (y - from->top) * rowSize);

    // A render target's copy is dropped too: drawing changes its pixels without passing through
    // `write`, so nothing would empty the copy.
    const bool wasWhole = rowSize * from->Height() == m_readBack.size();
    if (wasWhole || m_target)
        m_readBack = base::Bytes();
    return true;
}

} // namespace Lorivane
