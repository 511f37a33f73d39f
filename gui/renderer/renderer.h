#pragma once

#include "gui/library.h"
#include "gui/renderer/adapter.h"

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

namespace gui {

class CCEGUITaskManager;
class GeometryRuns;
class PFSResourceProvider;
class Qerro2DTexture;
class Qerro2DTextureTarget;
class Viewport;

/// Draws the GUI with the engine's GL layer, and owns its geometry, targets and textures. GL thread only.
/// Destroying what it doesn't own is ignored.
class Qerro2DRenderer : public CEGUI::Renderer {
public:
    /// The display starts with the adapter's logical size.
    Qerro2DRenderer(const IAdapter& adapter, const PFSResourceProvider& provider);
    ~Qerro2DRenderer() override;

    /// Off: a picture is loaded in the draw that needs it, for frames that must be whole at once.
    bool loadsInBackground = true;
    /// The size of the picture files, as a fraction of the size that their imagesets are written for.
    float imageScale = 1;

    /// Between the two, GL has the GUI's matrices and scissor; outside, the engine's, and all geometry is drawn.
    /// Whatever the engine has batched must be drawn before. A repeated call does nothing.
    void beginRendering() override;
    void endRendering() override;
    /// Releases pictures that were not drawn, and runs one loading task.
    void OnFrameEnd();
    /// Releases every picture that was not drawn in this frame, however long it would otherwise stay.
    void CleanUPTextureState();
    void tryFailedPicturesAgain();
    /// Whether any picture is on its way.
    bool isLoading() const;

    CEGUI::RenderTarget& getDefaultRenderTarget() override { return *m_screen; }
    CEGUI::GeometryBuffer& createGeometryBuffer() override;
    void destroyGeometryBuffer(const CEGUI::GeometryBuffer& buffer) override { end(m_buffers, buffer); }
    void destroyAllGeometryBuffers() override { m_buffers.clear(); }
    CEGUI::TextureTarget* createTextureTarget() override;
    void destroyTextureTarget(CEGUI::TextureTarget* target) override { end(m_targets, *target); }
    void destroyAllTextureTargets() override { m_targets.clear(); }
    /// What is destroyed while it may still be drawn stays until then. Not for use while anything is drawn.
    void freeEnded();

    // A name that is taken throws CEGUI::AlreadyExistsException.
    CEGUI::Texture& createTexture(const String& name) override;
    /// Nothing is read until the texture is drawn.
    CEGUI::Texture& createTexture(const String& name, const String& file, const String& resourceGroup) override;
    /// Transparent.
    CEGUI::Texture& createTexture(const String& name, const Sizef& size) override;
    void destroyTexture(CEGUI::Texture& texture) override;
    void destroyTexture(const String& name) override;
    void destroyAllTextures() override;
    CEGUI::Texture& getTexture(const String& name) const override;
    bool isTextureDefined(const String& name) const override { return m_textures.contains(name); }

    void setDisplaySize(const Sizef& size) override;
    const Sizef& getDisplaySize() const override { return m_displaySize; }
    const Vector2f& getDisplayDPI() const override;
    CEGUI::uint getMaxTextureSize() const override;
    const String& getIdentifierString() const override;

    // For the buffers, targets and textures.
    const IAdapter& adapter() const { return m_adapter; }
    const PFSResourceProvider& provider() const { return m_provider; }
    CCEGUITaskManager& tasks() { return *m_tasks; }
    const Viewport* activeViewport() const { return m_activeViewport; }
    void setActiveViewport(const Viewport* viewport);
    void setScissor(const PixelBox& box);
    GeometryRuns& geometry() { return *m_geometry; }
    /// Before the screen, in this order.
    void drawLater(Qerro2DTextureTarget& cache) { m_cachesToDraw.push_back(&cache); }
    void drawCaches();
    /// A cached window has to be drawn again: one of its pictures was still loading, or the engine draws in it.
    void noteIncompleteCache() { m_hasIncompleteCaches = true; }
    bool takeIncompleteCaches() { return std::exchange(m_hasIncompleteCaches, false); }

private:
    struct EngineScissor {
        bool isEnabled;
        PixelBox box;
    };

    template <class T>
    using Owned = std::unordered_map<const T*, std::unique_ptr<T>>;

    template <class T>
    void end(Owned<T>& owned, const T& object)
    {
        if (auto entry = owned.extract(&object))
            m_ended.push_back(std::move(entry.mapped()));
    }

    Qerro2DTexture& addTexture(const String& name);

    std::unique_ptr<GeometryRuns> m_geometry;
    const IAdapter& m_adapter;
    const PFSResourceProvider& m_provider;
    Sizef m_displaySize{0, 0};
    std::unique_ptr<CEGUI::RenderTarget> m_screen;
    std::map<String, std::shared_ptr<Qerro2DTexture>, CEGUI::StringFastLessCompare> m_textures;
    Owned<CEGUI::TextureTarget> m_targets;
    Owned<CEGUI::GeometryBuffer> m_buffers;
    std::deque<std::shared_ptr<void>> m_ended; ///< in small pieces, since no destructor may be refused a large one
    std::vector<Qerro2DTextureTarget*> m_cachesToDraw;
    const Viewport* m_activeViewport = nullptr;
    std::optional<EngineScissor> m_engineScissor; ///< while rendering
    PixelBox m_scissor;
    bool m_hasIncompleteCaches = false;
    std::unique_ptr<CCEGUITaskManager> m_tasks;
};

} // namespace gui
