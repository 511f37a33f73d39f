/*
 * Turns the bytes of a picture file into pixels for a texture. Compressed formats are looked for
 * first and passed on undecoded; anything else goes to the image decoder. ImageCodec runs the same
 * path for the library and puts the result into the texture it was given.
 */
#include "gui/resources/image_codec.h"

#include "gui/renderer/texture.h"
#include "gui/system/errors.h"
#include "platform/image/compressed.h"

namespace gui {
namespace {

std::nullopt_t refuse(const char* reason)
{
    logError(String("SILLYImageCodec::load - ") + reason);
    return std::nullopt;
}

} // namespace

std::optional<Picture> Picture::decode(base::ByteView file)
{
    if (file.empty())
        return refuse("Invalid PVRTexHeader image header");
    if (const auto compressed = plat::find_compressed(file)) {
        if (compressed->format == plat::PixelFormat::DXT1)
            return refuse("Invalid dds format");
        // Keeps only a view into `file`, unlike a decoded image, which the Picture owns.
        return Picture(*compressed);
    }
    if (auto decoded = plat::Image::decode(file))
        return Picture(std::move(*decoded));
    return refuse("Invalid image data");
}

plat::Pixels Picture::pixels() const
{
    const auto* decoded = std::get_if<plat::Image>(&m_content);
    return decoded ? decoded->view() : std::get<plat::Pixels>(m_content);
}

CEGUI::Texture* ImageCodec::load(const CEGUI::RawDataContainer& file, CEGUI::Texture* texture)
{
    const auto picture = Picture::decode({file.getDataPtr(), file.getSize()});
    if (!picture)
        return nullptr;
    // The cast requires that the texture is one of ours.
    static_cast<Qerro2DTexture*>(texture)->setQerro2DTexture(plat::Texture::from_pixels(picture->pixels()));
    return texture;
}

} // namespace gui
