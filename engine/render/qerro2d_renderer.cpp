/*
 * Sets the OpenGL ES renderer up, tears it down and brings its pictures back after the GL context
 * was lost. Create first points the platform's texture store at the package files, then makes the
 * particle and font managers, both given this renderer. Destroy takes all of this away again, and
 * the destructor runs it too. After a loss OnResetDevice drops the batch, and OnReloadAllTexture
 * goes from the store's textures to the pictures and then to the restore tasks.
 */
#include "engine/render/qerro2d_renderer.h"

#include "base/log.h"
#include "base/utf8.h"
#include "engine/base/runnable.h"
#include "engine/core/adapter.h"
#include "engine/core/engine.h"
#include "engine/io/file_io_manager.h"
#include "engine/particle/particle_manager.h"
#include "engine/text/font_manager.h"
#include "platform/gl/texture_store.h"

namespace Lorivane {

int CreateRenderer(Renderer** out, const XDisplayMode& mode, FileIOManager* fileIO, unsigned flags,
                   QZRENDERER_VERSION version, QZMULTISAMPLE_TYPE multiSample)
{
    constexpr int kBadArgument = -8;
    // Cleared before the checks, so a failed call leaves the caller with null.
    if (out)
        *out = nullptr;
    if (!out || version != QZRV_QERRO2D)
        return kBadArgument;

    auto renderer = std::make_unique<Qerro2dRenderer>(fileIO);
    const int result = renderer->Create(mode, flags, multiSample);
    // Until released, the renderer belongs to the unique_ptr, so a failing Create destroys it.
    if (result == 0)
        *out = renderer.release();
    return result;
}

void DestroyRenderer(Renderer* renderer)
{
    delete renderer;
}

Qerro2dRenderer::Qerro2dRenderer(FileIOManager* fileIO) : m_fileIO(fileIO) {}

Qerro2dRenderer::~Qerro2dRenderer()
{
    Destroy();
}

int Qerro2dRenderer::Create(const XDisplayMode&, unsigned, QZMULTISAMPLE_TYPE)
{
    plat::texture_store().read_package = [this](const std::string& path) {
        XBuffer file;
        m_fileIO->GetFileImage(base::toWide(path), file);
        return base::Bytes(file.constbegin(), file.constend());
    };
    m_particles = std::make_unique<ParticleManager>(this, m_fileIO, true);
    m_particles->SetParticlePath(L"/effect/particle/");
    m_fonts = std::make_unique<CFontManager>(*this);
    m_fonts->InitFreetype();
    return 0;
}

void Qerro2dRenderer::Destroy()
{
    m_batch.discard();
    while (PopRenderTarget()) {
    }
    m_fonts.reset();
    m_particles.reset();
    // The reader from Create captures this and would dangle once the renderer is gone.
    plat::texture_store().read_package = [](const std::string&) { return base::Bytes(); };
}

IParticleManager* Qerro2dRenderer::GetParticleManager()
{
    return m_particles.get();
}

IFontManager* Qerro2dRenderer::GetFontManager()
{
    return m_fonts.get();
}

XDisplayMode Qerro2dRenderer::GetDisplayMode() const
{
    const iadapter* adapter = GetEngine()->GetAdapter();
    return {adapter ? adapter->get_logic_w() : 0, adapter ? adapter->get_logic_h() : 0, 32, 0};
}

bool Qerro2dRenderer::OnResetDevice()
{
    m_batch.discard();
    if (m_particles)
        m_particles->OnResetDevice();
    return true;
}

void Qerro2dRenderer::OnReloadAllTexture()
{
    base::log(base::LogPriority::Debug, "main", "Qerro2dRenderer::OnReloadAllTexture \n");
    plat::texture_store().reload_all();
    for (auto& [handle, picture] : m_pictures)
        picture.tryAgain(*m_fileIO);
    // Runs a copy, since a task may call SetRestoreTask and so reallocate the list; what it adds
    // waits for the next reload.
    for (IRunnable* task : std::vector(m_restoreTasks))
        task->Run();
}

} // namespace Lorivane
