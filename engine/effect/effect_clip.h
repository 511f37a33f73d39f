#pragma once

#include "engine/effect/clip_keys.h"
#include "engine/effect/effect.h"

#include <memory>

namespace Lorivane {

/// Lets an editor take over from a clip's keys. Each query answers whether it has filled its argument.
class IEffectClipControl {
public:
    virtual ~IEffectClipControl() = default;

    virtual bool overridePosition(FPOINT&) { return false; }
    virtual bool overrideScale(FPOINT&) { return false; }
    virtual bool overrideRotation(float&) { return false; }
    virtual bool overrideColor(QZCOLOR&) { return false; }
    virtual bool overrideAlpha(float&) { return false; }
};

/// How a clip's owner stands in this frame.
struct ClipParent {
    FPOINT origin;
    FPOINT scale = {1, 1};
    float rotation = 0;
    QZVECTOR4 color = Effect::kNoColorate;
    QZDIRECTION direction = QZDIR_TOP;
};

/// An effect that is shown during a window of its owner's frames, and is moved, scaled, turned, tinted and faded by
/// keys.
class EffectClip : public AbstractEffectClip {
public:
    static constexpr int kLayerCount = 10;

    enum LoadResult : int { Loaded = 0, NoEffect = -1, AttributesRefused = -2, NoResFile = -3 };

    /// Only an element named "clip" has an effect of its own, and needs an engine to make it.
    LoadResult Load(const XMLIO::CINode& element, EngineBase* engine, int flags);
    void Release();

    Effect* effect() const { return m_effect.get(); }
    int layer() const { return m_layer; }

    /// The control is not owned.
    void SetControl(IEffectClipControl* control) { m_control = control; }
    IEffectClipControl* GetControl() const { return m_control; }

    /// A stopped effect will play again at the next update in the window.
    void restart() { m_restart = true; }
    /// For an owner that only knows at which frame it was before; a lower one begins a new pass.
    void restartIfReached(float frame, float before)
    {
        m_restart = frame >= m_startFrame && (before < m_startFrame || frame < before);
    }

    /// `frame` is the owner's. Answers -1 when the clip has no effect, otherwise 0.
    int Update(float frame, unsigned delta, const ClipParent& parent);
    /// The same for an effect that somebody else owns and draws.
    void steer(Effect& effect, float frame, unsigned delta, const ClipParent& parent);
    void Render(Canvas* canvas);

private:
    void place(Effect& effect, float keyFrame, const ClipParent& parent) const;
    QZVECTOR4 colorAt(float keyFrame, const QZVECTOR4& parentColor) const;
    IEffectClipControl& control() const;

    std::unique_ptr<Effect> m_effect;
    int m_startFrame = 0;
    int m_endFrame = 0; ///< Below 1: the clip has no end.
    int m_layer = 0;
    IEffectClipControl* m_control = nullptr;
    bool m_visible = false;
    bool m_restart = false;
};

} // namespace Lorivane
