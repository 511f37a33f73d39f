#pragma once

#include "engine/base/color.h"
#include "engine/base/direction.h"
#include "engine/base/geometry.h"

#include <string>

namespace Lorivane {

class Canvas;
class IEffect;

/// An animated figure, as the engine sees it.
class ISprite {
public:
    /// The `GetType()` of sprites that can lean and carry others.
    static constexpr int kComponentType = 1;

    virtual ~ISprite() = default;

    virtual int GetType() const = 0;
    virtual void Update(unsigned delta) = 0;
    virtual void UpdateAction(unsigned delta) = 0;
    virtual bool Render(Canvas* canvas) = 0;

    virtual void SetLocation(const CPOINT& location) = 0;
    virtual void SetDirection(QZDIRECTION direction) = 0;
    /// Faces the point.
    virtual void SetDirection(int x, int y) = 0;
    virtual void SetScale(float scale) = 0;
    virtual void SetScreenCoord(bool onScreen) = 0;
    virtual void EnableShadow(bool enabled) = 0;
    virtual bool IsRiding() const = 0;
    virtual CPOINT GetBubbleItemOffset() const = 0;

    virtual bool SetModel(const std::wstring& name, bool async) = 0;
    virtual std::wstring GetModelName() const = 0;
    virtual bool SetComponent(int slot, const std::wstring& name, QZCOLOR color) = 0;
    virtual void SetComponentColor(int slot, QZCOLOR color) = 0;

    virtual bool PlayAction(const std::wstring& name, int loadType, float speed) = 0;
    virtual bool SetDefaultAction(const std::wstring& name, int loadType, float speed) = 0;
    virtual std::wstring GetDefaultAction() const = 0;
    virtual void HoldAction(const std::wstring& name) = 0;
    virtual void ReleaseAction(const std::wstring& name) = 0;

    virtual void PlayEffect(const std::wstring& name, int x, int y, int loops, unsigned flags,
                            unsigned char soundType) = 0;
    virtual IEffect* SetDurativeEffect(const std::wstring& name, const CPOINT& offset, unsigned flags) = 0;
    virtual void RemoveDurativeEffect(IEffect* effect) = 0;

    // Turning, leaning and sockets need a model with a skeleton; flat sprites refuse them.
    virtual void SetAutoRotationTimePerPI(float) {}
    virtual void SetSpriteIncline(float) {}
    virtual bool GetSocketPos(const std::wstring& /*socket*/, CPOINT&) const { return false; }
    virtual void PlayEffect(const std::wstring& /*name*/, const CPOINT& /*offset*/, int /*loops*/,
                            const std::wstring& /*socket*/, bool /*async*/)
    {
    }
    virtual IEffect* SetDurativeEffect(const std::wstring& /*name*/, const CPOINT& /*offset*/,
                                       const std::wstring& /*socket*/, bool /*async*/)
    {
        return nullptr;
    }
    virtual bool AttachSprite(const std::wstring& /*hostSocket*/, const std::wstring& /*riderSocket*/,
                              ISprite* /*rider*/, const QZVECTOR3& /*offset*/)
    {
        return false;
    }
    virtual bool DetachSprite(ISprite* /*rider*/) { return false; }
};

} // namespace Lorivane
