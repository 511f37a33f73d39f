#pragma once

#include "gui/library.h"
#include "platform/gl/texture.h"

#include <memory>
#include <string>
#include <vector>

namespace gui {

class Qerro2DRenderer;

/// A texture of the GUI. One that is made from a file lasts as long as its imageset, but holds its picture only
/// while it is drawn: the first draw has it loaded in the background, and frames without a draw release it.
class Qerro2DTexture : public CEGUI::Texture, public std::enable_shared_from_this<Qerro2DTexture> {
public:
    /// Whether raw pixels from memory, which glyphs are, take 16 bits each instead of 32.
    static inline bool s_use16BitTex = true;

    Qerro2DTexture(Qerro2DRenderer& renderer, const String& name);

    const String& getName() const override { return m_name; }
    /// Of a file that has never been loaded, this loads it at once.
    const Sizef& getSize() const override;
    const Sizef& getOriginalDataSize() const override { return getSize(); }
    /// (1, 1) until the size is known; geometry built before then is put right when it is drawn.
    const Vector2f& getTexelScaling() const override { return m_texelScaling; }

    // These throw CEGUI::RendererException for what they can't take.
    void loadFromFile(const String& file, const String& resourceGroup) override;
    void loadFromMemory(const void* pixels, const Sizef& size, PixelFormat format) override;
    /// The pixels are RGBA, and fill `area`.
    void blitFromMemory(const void* pixels, const Rectf& area) override;
    /// Not offered.
    void blitToMemory(void* pixels) override;
    bool isPixelFormatSupported(PixelFormat format) const override;

    /// Shows that file's picture from now on, but reads nothing yet.
    void setFile(const String& file, const String& resourceGroup);
    /// Shows an engine texture that has `pixelsPerUnit` pixels for each unit of the images' coordinates.
    void setQerro2DTexture(plat::TexturePtr texture, const Vector2f& pixelsPerUnit = {1, 1});
    bool hasPicture() const { return m_picture != nullptr; }
    bool isLoading() const { return m_load != nullptr; }

    /// The picture to draw now; null while there is none. Smaller priorities load first.
    const plat::TexturePtr& use(float priority);
    /// Whether a file's picture goes at the first frame without a draw, or at the 300th.
    void setReleaseAtOnce(bool atOnce) { m_releaseAtOnce = atOnce; }
    /// Once a frame, after drawing.
    void UpdateTextureState();
    /// Releases a file's picture unless it was drawn in this frame.
    void cleanUpTextureState();
    /// Drops the picture. One from a file comes back with the next draw.
    void ReleaseTexture();
    /// What failed for lack of memory alone may be had now.
    void tryAgain() { m_failed = false; }
    /// Drops the picture for good: geometry that still names this texture draws nothing.
    void retire();

    /// For the texture of a render target: what was drawn into it counts as drawn whenever it is, so that
    /// redrawing it needn't wait for pictures.
    void addSource(Qerro2DTexture& source);
    void clearSources() { m_sources.clear(); }

private:
    struct Load;

    void startLoad(float priority, bool inBackground);
    /// Uploads the picture if its load is done.
    void CheckLoadingTexture();
    void MarkRenderTexture();

    Qerro2DRenderer& m_renderer;
    String m_name;
    std::wstring m_path; ///< in the packages; empty unless the picture is a file's
    plat::TexturePtr m_picture;
    std::shared_ptr<Load> m_load; ///< tasks hold it weakly, so dropping it cancels them
    Sizef m_size{0, 0};
    Vector2f m_texelScaling{1, 1};
    bool m_failed = false; ///< until it is released, so that a bad file is not tried every frame
    bool m_releaseAtOnce = true;
    bool m_drawn = false;
    int m_framesNotDrawn = 0;
    std::vector<std::shared_ptr<Qerro2DTexture>> m_sources;
};

} // namespace gui
