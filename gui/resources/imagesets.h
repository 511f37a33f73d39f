#pragma once

#include "gui/library.h"

#include <map>

namespace gui {

class Qerro2DRenderer;
class Qerro2DTexture;
struct XmlElement;

/// The named parts of one picture file. The library's ImageManager has each under two names, "set/image" and
/// "set:set image:image", and keeps it as long as the GUI runs: a pointer to an image never dangles.
class Imageset {
public:
    explicit Imageset(const String& name) : m_name(name) {}

    const String& getName() const { return m_name; }
    /// Null when there is none.
    const CEGUI::Image* findImage(const String& name) const;
    bool isImageDefined(const String& name) const { return m_images.contains(name); }
    size_t getImageCount() const { return m_images.size(); }
    /// Shorter names come first, so numbers are in their order. Empty when there are no images.
    String GetFirstImageName() const { return m_images.empty() ? String() : m_images.begin()->first; }
    String GetEndImageName() const { return m_images.empty() ? String() : m_images.rbegin()->first; }

private:
    friend class ImagesetManager;

    String m_name;
    std::map<String, const CEGUI::Image*, CEGUI::StringFastLessCompare> m_images;
};

/// An imageset costs no texture memory until it is drawn. Of two with one name, the first stays.
class ImagesetManager {
public:
    explicit ImagesetManager(Qerro2DRenderer& renderer) : m_renderer(renderer) {}

    /// From an imageset file. Throws a CEGUI::Exception when it is missing or faulty.
    const Imageset& create(const String& file, const String& resourceGroup = {});
    /// With one image, "full_image", that is the whole picture.
    const Imageset& createFromImageFile(const String& name, const String& file, const String& resourceGroup = {});
    const Imageset& define(const XmlElement& description);
    /// Forgets the imageset and releases its picture. Windows that still show one of its images go on doing so.
    void destroy(const String& name);

    bool isDefined(const String& name) const { return m_imagesets.contains(name); }
    // Null when there is none.
    const Imageset* find(const String& name) const;
    const CEGUI::Image* findImage(const String& imageset, const String& image) const;

private:
    Qerro2DTexture& textureFor(const String& name, const String& file, const String& resourceGroup);

    Qerro2DRenderer& m_renderer;
    std::map<String, Imageset, CEGUI::StringFastLessCompare> m_imagesets;
};

} // namespace gui
