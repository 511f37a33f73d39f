/*
 * Steps one animation through its frames and draws the current one into a list of rectangles.
 * Update moves the clock and Render draws whatever frame it left; both fetch the animation again
 * if the cache has dropped it.
 */
#include "engine/anim/xap_batch.h"

#include "engine/anim/ani_manager.h"
#include "engine/base/direction.h"
#include "engine/core/engine_base.h"
#include "engine/render/renderer.h"

namespace Lorivane {

bool XapBatch::SetAni(const std::wstring& name)
{
    if (name == m_name)
        return true;
    EffectAni wanted(m_engine, name, false);
    const XHardRef<XAni> ani = wanted.peek();
    // The old animation and its name stay untouched, so asking for the same name again makes a new
    // attempt.
    if (!ani || ani->state == XAni::Failed)
        return false;

    m_ani = std::move(wanted);
    m_name = name;
    m_elapsed = 0;
    m_frame = 0;
    // 1000 ms over 8 frames gives 125. Update divides by this, so it must not be 0.
    m_frameTime = std::max(ani->playOnceTime / std::max(ani->frameCount, 1), 1);
    return true;
}

void XapBatch::PushARect(const FRECT& rect, int cell)
{
    constexpr int kCellsAcross = 4;
    constexpr float kSide = 1.0f / kCellsAcross;

    m_rects.push_back(rect);
    // Cell 6 is column 2, row 1, so its part starts at (0.5, 0.25).
    m_cells.push_back(FRECT(0, 0, kSide, kSide) + FPOINT(cell % kCellsAcross, cell / kCellsAcross) * kSide);
}

void XapBatch::ClearRects()
{
    m_rects.clear();
    m_cells.clear();
}

bool XapBatch::Update(unsigned delta)
{
    const XHardRef<XAni> ani = m_ani.CheckHardAni();
    if (!ani || !ani->TestDir(QZDIR_TOP) || ani->frameCount == 0)
        return false;
    m_elapsed += delta;
    // At 125 ms a frame, 300 ms advance two frames and leave 50 for the next call.
    m_frame = (m_frame + m_elapsed / m_frameTime) % ani->frameCount;
    m_elapsed %= m_frameTime;
    return true;
}

void XapBatch::Render()
{
    const XHardRef<XAni> ani = m_rects.empty() ? nullptr : m_ani.CheckHardAni();
    if (!ani)
        return;
    if (ani->state == XAni::PackLoaded)
        m_engine->GetAniManager()->SyncLoadAni(ani);
    ani->lastUsed = m_engine->GetTick();

    DrawBatchPictureParam draw{.pRect = m_rects.data(), .rectCount = static_cast<int>(m_rects.size())};
    draw.blend = ani->blendMode();
    if (m_secondPicture != 0) {
        draw.secHandle = m_secondPicture;
        draw.pSecSrcRect = m_cells.data();
        draw.bSecSameuv = false;
    }
    for (int layer = 0; const XAni::XPic* pic = ani->findPic(QZDIR_TOP, m_frame, layer); ++layer) {
        draw.handle = pic->handle();
        draw.pSrcrect = &pic->uv;
        // A layer without a texture is skipped, but those above it are still drawn.
        if (draw.handle != 0)
            m_engine->GetRenderer()->DrawBatchPicture(draw);
    }
}

} // namespace Lorivane
