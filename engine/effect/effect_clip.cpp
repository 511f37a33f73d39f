/*
 * Shows an effect during a window of its owner's frames and drives it from keys. Load creates the
 * effect through the engine's manager and then reads the keys; steer, called directly or through
 * Update, checks the window, evaluates the keys against the owner's state and updates the effect.
 * It also records whether the clip is visible, which Render relies on, so an update must come
 * before drawing. A control, if set, takes precedence over the keys.
 */
#include "engine/effect/effect_clip.h"

#include "engine/base/bounded.h"
#include "engine/core/engine_base.h"
#include "engine/effect/composite_effect.h"
#include "engine/effect/effect_manager.h"
#include "xmlio/node.h"

#include <cmath>
#include <utility>

namespace Lorivane {
namespace {

QZVECTOR4 product(const QZVECTOR4& a, const QZVECTOR4& b)
{
    return {a.x * b.x, a.y * b.y, a.z * b.z, a.w * b.w};
}

FPOINT turned(FPOINT p, float radians)
{
    const float cosine = std::cos(radians);
    const float sine = std::sin(radians);
    return {p.x * cosine - p.y * sine, p.x * sine + p.y * cosine};
}

} // namespace

EffectClip::LoadResult EffectClip::Load(const XMLIO::CINode& element, EngineBase* engine, int flags)
{
    Release();
    m_startFrame = element.GetIntAttribute(L"start_frame");
    m_endFrame = element.GetIntAttribute(L"end_frame");
    m_layer = std::clamp(element.GetIntAttribute(L"layer"), 0, kLayerCount - 1);

    // Other elements get keys only: Update then answers -1, but steer still works on an effect
    // passed in. A failure below returns before any keys are read.
    if (element.name() == L"clip") {
        const auto path = element.findAttribute(L"res_file");
        if (!path)
            return NoResFile;
        if (engine)
            m_effect = engine->GetEffectManager()->CreateEffect(std::wstring(*path), false);
        if (!m_effect)
            return NoEffect;
        if (m_effect->LoadAttribute(element) != 0)
            return AttributesRefused;
    }
    loadKeys(element, flags);
    return Loaded;
}

void EffectClip::Release()
{
    m_effect.reset();
    m_visible = false;
    clearKeys();
}

int EffectClip::Update(float frame, unsigned delta, const ClipParent& parent)
{
    if (!m_effect)
        return -1;
    steer(*m_effect, frame, delta, parent);
    return 0;
}

void EffectClip::steer(Effect& effect, float frame, unsigned delta, const ClipParent& parent)
{
    m_visible = false;
    // Keys count from the start frame. With a window of 10 to 20, frame 15 reads the keys at 5,
    // frame 21 is still shown and 21.5 stops the effect. Before the window the effect is merely
    // hidden and not updated.
    const float keyFrame = frame - m_startFrame;
    if (keyFrame < 0)
        return;
    // Effects were timed with the end frame lasting a whole frame.
    if (m_endFrame >= 1 && frame > m_endFrame + 1.0f) {
        effect.Stop();
        return;
    }
    // The request outlasts frames outside the window, as those return earlier, and is used up here
    // even if the effect is still playing.
    if (std::exchange(m_restart, false) && effect.GetPlayState() == QZEPS_STOPPED)
        effect.Play();
    m_visible = true;

    place(effect, keyFrame, parent);
    effect.Colorate(colorAt(keyFrame, parent.color));
    // Without divide keys the composite keeps the divide layer it has.
    if (effect.GetType() == EffectType::Composite && !divideKeys.empty())
        static_cast<GEffect&>(effect).SetDivideLayer(toInt(divideKeys.at(keyFrame)));
    effect.SetDirection(parent.direction);
    effect.Update(delta);
}

void EffectClip::Render(Canvas* canvas)
{
    if (m_visible && m_effect)
        m_effect->Render(canvas);
}

void EffectClip::place(Effect& effect, float keyFrame, const ClipParent& parent) const
{
    FPOINT offset;
    if (!control().overridePosition(offset))
        offset = parent.origin + posKeys.at(keyFrame) * parent.scale;
    FPOINT scale;
    if (!control().overrideScale(scale))
        scale = scaleKeys.at(keyFrame, {1, 1}) * parent.scale;
    float rotation = 0;
    if (!control().overrideRotation(rotation))
        rotation = parent.rotation + rotationKeys.at(keyFrame);

    const FPOINT location = effect.GetLocation();
    const FPOINT arm = (location + offset - parent.origin) * parent.scale;
    // The effect is drawn at its location plus this offset, so the location is subtracted again.
    // With origin (100, 50), location (10, 0), scale 1, no keys and a quarter turn, the arm (10,
    // 0) becomes (0, 10), the offset (90, 60), and the effect lands at (100, 60).
    effect.setFineOffset(parent.origin + turned(arm, parent.rotation) - location);
    effect.SetScale(scale);
    effect.SetRotationRadian(rotation);
}

QZVECTOR4 EffectClip::colorAt(float keyFrame, const QZVECTOR4& parentColor) const
{
    QZCOLOR given;
    const bool colorGiven = control().overrideColor(given);
    QZVECTOR4 color =
        colorGiven ? given.ToQZVECTOR4() : product(parentColor, colorKeys.at(keyFrame, Effect::kNoColorate));
    // An overriding alpha multiplies the alpha of an overriding colour, but on its own it replaces
    // the product of the owner's and the colour keys' alpha. The alpha keys count only when no
    // alpha is given.
    if (float alpha = 1; control().overrideAlpha(alpha))
        color.w = colorGiven ? alpha * color.w : alpha;
    else
        color.w *= alphaKeys.at(keyFrame, 1);
    return color;
}

IEffectClipControl& EffectClip::control() const
{
    // Its queries all answer false and it holds no state, so all clips without a control can share
    // it.
    static IEffectClipControl none;
    return m_control ? *m_control : none;
}

} // namespace Lorivane
