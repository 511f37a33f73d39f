/*
 * Keeps the engine's GL state and the GUI's apart, and owns what the GUI draws with. Between
 * beginRendering and endRendering, triangles gather in one GeometryRuns, which is flushed before
 * the viewport changes and before the engine's state returns. Single buffers and targets that are
 * destroyed move to m_ended until freeEnded, whereas a destroyed texture is emptied at once. At
 * the end of a frame the textures are aged and one loading task is run on this thread.
 */
#include "gui/renderer/renderer.h"

#include "gui/renderer/geometry_buffer.h"
#include "gui/renderer/geometry_runs.h"
#include "gui/renderer/render_targets.h"
#include "gui/renderer/task_manager.h"
#include "gui/renderer/texture.h"
#include "platform/gl/driver.h"
#include "platform/gl/matrices.h"
#include "platform/gl/shaders.h"

#include <algorithm>
#include <ranges>

namespace gui {
namespace {

constexpr float kDisplayDpi = 384;

// The key is the address as a pointer to the base type, by which the object is looked up again
// when it is destroyed. Moving the unique_ptr leaves the object in place, so the reference stays
// valid.
template <class Owned, class T>
T& keep(Owned& owned, std::unique_ptr<T> object)
{
    T& kept = *object;
    owned.emplace(&kept, std::move(object));
    return kept;
}

} // namespace

GeometryRuns::GeometryRuns(Qerro2DRenderer& renderer)
    : DrawRuns([&renderer](const GeometryKind& kind) -> GLenum {
          plat::gl_state().blend(kind.blend);
          renderer.setScissor(kind.scissor);
          plat::shaders().use(kind.picture->alpha_name() ? plat::Program::textured_split_alpha
                                                         : plat::Program::textured);
          kind.picture->bind();
          return GL_TRIANGLES;
      })
{
}

Qerro2DRenderer::Qerro2DRenderer(const IAdapter& adapter, const PFSResourceProvider& provider)
    : m_geometry(std::make_unique<GeometryRuns>(*this)), m_adapter(adapter), m_provider(provider),
      m_screen(std::make_unique<Qerro2DViewportTarget>(*this)), m_tasks(std::make_unique<CCEGUITaskManager>())
{
    setDisplaySize(Sizef(adapter.GetLogicWidth(), adapter.GetLogicHeight()));
}

// Members go in reverse order: m_tasks is declared last, so its thread is joined while the
// textures still exist.
Qerro2DRenderer::~Qerro2DRenderer() = default;

void Qerro2DRenderer::beginRendering()
{
    if (m_engineScissor)
        return;
    plat::matrices().projection.push();
    plat::matrices().model_view.push();
    GLint box[4] = {};
    glGetIntegerv(GL_SCISSOR_BOX, box);
    // setScissor skips a box equal to m_scissor, so this must start as what GL really holds; a
    // stale value could keep the first box from being set.
    m_scissor = {box[0], box[1], box[2], box[3]};
    m_engineScissor = {glIsEnabled(GL_SCISSOR_TEST) == GL_TRUE, m_scissor};
    glEnable(GL_SCISSOR_TEST);
    if (m_activeViewport) // goes on after a pause
        m_activeViewport->apply();
}

void Qerro2DRenderer::endRendering()
{
    if (!m_engineScissor)
        return;
    // Flushed while the GUI's matrices and scissor still hold; after the pop the triangles would
    // land elsewhere.
    m_geometry->flush();
    if (m_activeViewport)
        m_activeViewport->letEngineDraw();
    plat::matrices().pop();
    plat::gl_state().blend({});
    if (!m_engineScissor->isEnabled)
        glDisable(GL_SCISSOR_TEST);
    setScissor(m_engineScissor->box);
    m_engineScissor.reset();
}

void Qerro2DRenderer::setActiveViewport(const Viewport* viewport)
{
    m_geometry->flush();
    m_activeViewport = viewport;
    plat::gl_state().sum_cover(viewport && viewport->cache());
    if (viewport)
        viewport->apply();
}

void Qerro2DRenderer::setScissor(const PixelBox& box)
{
    if (std::exchange(m_scissor, box) != box)
        glScissor(box.x, box.y, box.width, box.height);
}

void Qerro2DRenderer::OnFrameEnd()
{
    for (const auto& texture : m_textures | std::views::values)
        texture->UpdateTextureState();
    if (const auto task = m_tasks->GetTask())
        task();
}

void Qerro2DRenderer::CleanUPTextureState()
{
    // Comes before OnFrameEnd, whose UpdateTextureState resets m_drawn; the other way round every
    // picture from a file would count as not drawn.
    for (const auto& texture : m_textures | std::views::values)
        texture->cleanUpTextureState();
    OnFrameEnd();
}

void Qerro2DRenderer::tryFailedPicturesAgain()
{
    for (const auto& texture : m_textures | std::views::values)
        texture->tryAgain();
}

bool Qerro2DRenderer::isLoading() const
{
    return std::ranges::any_of(m_textures | std::views::values, &Qerro2DTexture::isLoading);
}

CEGUI::GeometryBuffer& Qerro2DRenderer::createGeometryBuffer()
{
    return keep(m_buffers, std::make_unique<Qerro2DGeometryBuffer>(*this));
}

CEGUI::TextureTarget* Qerro2DRenderer::createTextureTarget()
{
    return &keep(m_targets, std::make_unique<Qerro2DTextureTarget>(*this));
}

void Qerro2DRenderer::drawCaches()
{
    // Drawing may run scripts that note more targets; with the list taken out first, those wait
    // for the next call.
    for (Qerro2DTextureTarget* cache : std::exchange(m_cachesToDraw, {}))
        cache->drawCache();
}

void Qerro2DRenderer::freeEnded()
{
    // These are plain pointers, perhaps to targets freed in the next line, so what was noted and
    // not drawn is forgotten.
    m_cachesToDraw.clear();
    m_ended.clear();
}

Qerro2DTexture& Qerro2DRenderer::addTexture(const String& name)
{
    if (isTextureDefined(name))
        throw CEGUI::AlreadyExistsException("A texture named '" + name + "' already exists.");
    return *(m_textures[name] = std::make_shared<Qerro2DTexture>(*this, name));
}

CEGUI::Texture& Qerro2DRenderer::createTexture(const String& name)
{
    return addTexture(name);
}

CEGUI::Texture& Qerro2DRenderer::createTexture(const String& name, const String& file, const String& resourceGroup)
{
    Qerro2DTexture& texture = addTexture(name);
    texture.setFile(file, resourceGroup);
    return texture;
}

CEGUI::Texture& Qerro2DRenderer::createTexture(const String& name, const Sizef& size)
{
    Qerro2DTexture& texture = addTexture(name);
    const auto format = Qerro2DTexture::s_use16BitTex ? plat::PixelFormat::RGBA4444 : plat::PixelFormat::RGBA8888;
    texture.setQerro2DTexture(
        plat::Texture::blank(format, static_cast<int>(size.d_width), static_cast<int>(size.d_height)));
    return texture;
}

void Qerro2DRenderer::destroyTexture(CEGUI::Texture& texture)
{
    // The address is compared too, so a texture that merely shares the name of a registered one,
    // or a target's own, is left alone.
    if (isTextureDefined(texture.getName()) && &getTexture(texture.getName()) == &texture)
        destroyTexture(texture.getName());
}

void Qerro2DRenderer::destroyTexture(const String& name)
{
    // Others may still share the object, so it is emptied rather than just dropped; entry holds it
    // until the end, in case name is the texture's own string.
    if (const auto entry = m_textures.extract(name))
        entry.mapped()->retire();
}

void Qerro2DRenderer::destroyAllTextures()
{
    while (!m_textures.empty())
        destroyTexture(*m_textures.begin()->second);
}

CEGUI::Texture& Qerro2DRenderer::getTexture(const String& name) const
{
    const auto found = m_textures.find(name);
    if (found == m_textures.end())
        throw CEGUI::UnknownObjectException("There is no texture named '" + name + "'.");
    return *found->second;
}

void Qerro2DRenderer::setDisplaySize(const Sizef& size)
{
    if (std::exchange(m_displaySize, size) != size)
        m_screen->setArea({m_screen->getArea().getPosition(), size});
}

const Vector2f& Qerro2DRenderer::getDisplayDPI() const
{
    static const Vector2f dpi(kDisplayDpi, kDisplayDpi);
    return dpi;
}

CEGUI::uint Qerro2DRenderer::getMaxTextureSize() const
{
    return plat::driver().largest_texture;
}

const String& Qerro2DRenderer::getIdentifierString() const
{
    static const String identifier = "CEGUI::Qerro2DRenderer - Qerro2D renderer module.";
    return identifier;
}

} // namespace gui
