#pragma once

#include "engine/base/color.h"
#include "engine/base/direction.h"
#include "engine/base/ref.h"
#include "engine/world/sprite/entity.h"

#include <string>

namespace Lorivane {

class XAni;

/// An animation that loops at a point of the map, under the sprites, and can be picked.
class IImmovableObj : public EntitativeObj {
public:
    using EntitativeObj::EntitativeObj;

    void SetLocation(CPOINT location) { m_location = location; }
    CPOINT GetLocation() const { return m_location; }
    void SetDirection(QZDIRECTION direction) { m_direction = direction; }
    QZDIRECTION GetDirection() const { return m_direction; }

private:
    CPOINT m_location;
    QZDIRECTION m_direction = QZDIR_TOP;
};

class ImmovableObj final : public IImmovableObj {
public:
    ImmovableObj(EngineBase* engine, const std::wstring& name, QZCOLOR color, float timeScale);

    CPOINT GetTitleLocation() const override;
    bool TestPoint(CPOINT point, int tolerance, float alpha) override;
    int currentFrame() const { return m_frame; }

private:
    void RenderEntity(Canvas* canvas) override;
    /// How far the pass is, from 0 to 1.
    float advance();

    std::wstring m_path;
    QZCOLOR m_color;
    XWeakRef<XAni> m_ani;
    int m_period = 0;
    int m_passStart;
    int m_frame = 0;
};

} // namespace Lorivane
