#pragma once

#include "engine/anim/ani_manager.h"
#include "engine/anim/effect_ani.h"
#include "engine/base/matrix.h"
#include "engine/effect/effect.h"

namespace Lorivane {

/// An effect that plays the animation pack "/effect/<name>.xap".
class XapEffect : public Effect, private AniLoadingNotify {
public:
    using Effect::Effect;
    ~XapEffect() override;

    EffectType GetType() const override { return EffectType::Animation; }

    Readiness AssureResource(bool async) override;
    void Release() override;
    void HoldRes() override;
    int LoadAttribute(const XMLIO::CINode& clip) override;

    bool Play() override;
    int Update(unsigned delta) override;
    bool Render(Canvas* canvas) override;

    /// In place of the pack's own pace. A rate not above 0 is ignored.
    void SetFps(float fps);
    int GetPlayOnceTime() const override { return m_playOnceTime; }
    /// For an effect that follows a sprite frame by frame; holds until the next update.
    void SetCurrentFrame(int frame) { m_frame = frame; }
    int GetCurrentFrame() const { return m_frame; }

    /// The bind type is the cached animation's: all who play it share it.
    void SetEffectBindType(QZEFFECT_BIND_TYPE type) override;
    QZEFFECT_BIND_TYPE GetEffectBindType() const override;
    bool GetBase(QZBase& base) const override;

private:
    void OnLoadAniBaseReady(const std::wstring& path) override;
    void OnLoadAniReady(const std::wstring& path) override;

    /// Null while the effect isn't loaded, or the cache has let the animation go.
    XHardRef<XAni> loadedAni() const;
    void start(const XHardRef<XAni>& ani);
    void ResetPlayOnceTimeAndRelBox();
    /// False when the effect has come to its end.
    bool endPassIfOver();
    QZMATRIX3 placement(const XAni& ani) const;

    EffectAni m_ani;
    XHardRef<XAni> m_held;
    bool m_holding = false;
    int m_playOnceTime = 0;
    int m_frameTime = 0; ///< 0 until the pack or `SetFps` tells.
    int m_frame = 0;
};

} // namespace Lorivane
