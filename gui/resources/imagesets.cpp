/*
 * Turns imageset descriptions and single picture files into named areas of a texture. Both define
 * and createFromImageFile get the texture from textureFor, register the images with the library's
 * ImageManager and keep pointers to them in an Imageset. Destroying an imageset removes only that
 * record: images and texture stay registered, and a later imageset of the same name takes them
 * over.
 */
#include "gui/resources/imagesets.h"

#include "gui/renderer/renderer.h"
#include "gui/renderer/texture.h"
#include "gui/resources/display_scaling.h"
#include "gui/resources/xml_document.h"

namespace gui {
namespace {

constexpr char kWholePicture[] = "full_image";

struct ImageShape {
    Rectf area;
    Vector2f offset{0, 0};
    DisplayScaling scaling;
};

// xPos 10, yPos 20, width 30 and height 40 give the area from (10, 20) to (40, 60). Scaling that
// the image doesn't state comes from its imageset.
ImageShape shapeOf(const CEGUI::XMLAttributes& image, const DisplayScaling& imagesetScaling)
{
    const auto pair = [&](const char* x, const char* y) {
        return Vector2f(image.getValueAsInteger(x), image.getValueAsInteger(y));
    };
    const Vector2f corner = pair("xPos", "yPos");
    return {{corner, corner + pair("width", "height")}, pair("xOffset", "yOffset"), imagesetScaling.changedBy(image)};
}

const CEGUI::Image& registerImage(const String& name, CEGUI::Texture& texture, const ImageShape& shape)
{
    auto& manager = CEGUI::ImageManager::getSingleton();
    // An image that exists is changed in place, so whoever holds a pointer to it shows the new
    // area. One of another class than BasicImage makes the cast throw.
    auto& image = dynamic_cast<CEGUI::BasicImage&>(manager.isDefined(name) ? manager.get(name)
                                                                           : manager.create("BasicImage", name));
    image.setTexture(&texture);
    image.setArea(shape.area);
    image.setOffset(shape.offset);
    image.setNativeResolution(shape.scaling.nativeResolution);
    image.setAutoScaled(shape.scaling.mode);
    return image;
}

const CEGUI::Image* addImage(const String& imageset, const String& name, CEGUI::Texture& texture,
                             const ImageShape& shape)
{
    // These are two separate image objects of the same shape, for example "ui/ok" and "set:ui
    // image:ok". The imageset keeps the second.
    registerImage(imageset + '/' + name, texture, shape);
    return &registerImage("set:" + imageset + " image:" + name, texture, shape);
}

// May return its own argument, so the result must not outlive that.
const String& groupOrDefault(const String& group)
{
    return group.empty() ? CEGUI::ImageManager::getImagesetDefaultResourceGroup() : group;
}

} // namespace

const CEGUI::Image* Imageset::findImage(const String& name) const
{
    const auto found = m_images.find(name);
    return found == m_images.end() ? nullptr : found->second;
}

const Imageset& ImagesetManager::create(const String& file, const String& resourceGroup)
{
    return define(readXmlFile(file, groupOrDefault(resourceGroup)));
}

const Imageset& ImagesetManager::define(const XmlElement& description)
{
    const String name = description.attribute("name");
    if (description.name != "Imageset" || name.empty())
        throw CEGUI::InvalidRequestException("The document is no imageset, or has no name.");
    // Must come before textureFor, which would switch the texture of the existing imageset to the
    // new file.
    if (const Imageset* existing = find(name))
        return *existing;

    Qerro2DTexture& texture =
        textureFor(name, description.attribute("imagefile"), description.attribute("resourceGroup"));
    texture.setReleaseAtOnce(description.attributes.getValueAsBool("autoLoadTexture", true));
    const DisplayScaling scaling = DisplayScaling().changedBy(description.attributes);
    Imageset imageset(name);
    // Children other than "Image" are skipped. Of two images with one name the later wins, as it
    // overwrites both registrations and the entry here.
    for (const XmlElement& image : description.children)
        if (const String imageName = image.attribute("name"); image.name == "Image")
            imageset.m_images[imageName] = addImage(name, imageName, texture, shapeOf(image.attributes, scaling));
    // Added only when complete: if something above throws, the name stays undefined and can be
    // tried again. The map never moves its entries, so the reference holds until destroy.
    return m_imagesets.emplace(name, std::move(imageset)).first->second;
}

const Imageset& ImagesetManager::createFromImageFile(const String& name, const String& file, const String& group)
{
    if (const Imageset* existing = find(name))
        return *existing;
    CEGUI::Texture& texture = textureFor(name, file, group);
    // The area needs the picture's measures now, so getSize loads a new file at once, whereas
    // define leaves that to the first draw. A picture of 256 by 128 gives the area from (0, 0) to
    // (256, 128).
    const ImageShape shape{{Vector2f(0, 0), texture.getSize()}};
    registerImage(name, texture, shape); // as current files name it
    Imageset& imageset = m_imagesets.emplace(name, name).first->second;
    imageset.m_images[kWholePicture] = addImage(name, kWholePicture, texture, shape);
    return imageset;
}

Qerro2DTexture& ImagesetManager::textureFor(const String& name, const String& file, const String& group)
{
    // One that is there belongs to the images of a destroyed imageset, which now come back into use.
    auto& texture = static_cast<Qerro2DTexture&>(m_renderer.isTextureDefined(name) ? m_renderer.getTexture(name)
                                                                                   : m_renderer.createTexture(name));
    texture.setFile(file, groupOrDefault(group));
    return texture;
}

void ImagesetManager::destroy(const String& name)
{
    // Asks for the imageset too, so that a texture that merely bears this name keeps its picture.
    if (m_renderer.isTextureDefined(name) && isDefined(name))
        static_cast<Qerro2DTexture&>(m_renderer.getTexture(name)).ReleaseTexture();
    // Ends the life of the Imageset, so pointers and references to it from find or create are void
    // from here on.
    m_imagesets.erase(name);
}

const Imageset* ImagesetManager::find(const String& name) const
{
    const auto found = m_imagesets.find(name);
    return found == m_imagesets.end() ? nullptr : &found->second;
}

const CEGUI::Image* ImagesetManager::findImage(const String& imageset, const String& image) const
{
    const Imageset* found = find(imageset);
    return found ? found->findImage(image) : nullptr;
}

} // namespace gui
