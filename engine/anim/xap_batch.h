#pragma once

#include "engine/anim/effect_ani.h"

namespace Lorivane {

/// Plays one animation in many rectangles at once, with one draw call a layer: the map's water.
class XapBatch {
public:
    explicit XapBatch(EngineBase* engine) : m_engine(engine) {}

    /// False, and the animation stays the old one, when "/effect/" has none of that name.
    bool SetAni(const std::wstring& name);
    /// A mask of 4 x 4 cells, 0 for none.
    void SetSecondPicture(PictureHandle mask) { m_secondPicture = mask; }

    /// `cell`, 0 to 15 row by row, is the rectangle's part of the mask.
    void PushARect(const FRECT& rect, int cell);
    void ClearRects();

    /// False when there is nothing to play.
    bool Update(unsigned delta);
    void Render();

    int currentFrame() const { return m_frame; }

private:
    EngineBase* m_engine;
    std::wstring m_name;
    EffectAni m_ani;
    unsigned m_frameTime = 1;
    unsigned m_elapsed = 0;
    int m_frame = 0;
    std::vector<FRECT> m_rects;
    std::vector<FRECT> m_cells;
    PictureHandle m_secondPicture = 0;
};

} // namespace Lorivane
