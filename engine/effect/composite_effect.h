#pragma once

#include "engine/effect/effect_clip.h"

namespace Lorivane {

/// A timeline of clips in ten layers, read from "/effect/<name>.efct.lmx". The layers below the divide layer are
/// drawn behind a sprite, the others in front of it.
class GEffect : public Effect, private IEffectNotify {
public:
    /// The bits of what loading answers. A clip that fails is left out, and the rest still play.
    enum LoadFault : int {
        ClipEffectMissing = 1,
        ClipAttributesRefused = 2,
        ClipWithoutFile = 4,
        FileUnreadable = 8,
        FileDamaged = 16,
    };

    using Effect::Effect;

    int LoadEffect(const std::wstring& name);
    int LoadEffect(const XMLIO::CINode& root, int flags);
    /// Adds a clip for every child element.
    int LoadEffectClips(const XMLIO::CINode& parent, int flags);
    void DeleteAllClip();
    bool ResetAllClip();
    /// Takes 0 to 10.
    bool SetDivideLayer(int layer);
    /// In drawing order.
    const std::vector<EffectClip>& clips() const { return m_clips; }

    EffectType GetType() const override { return EffectType::Composite; }
    Readiness AssureResource(bool async) override;
    void Release() override;
    void HoldRes() override;
    int LoadAttribute(const XMLIO::CINode& clip) override;
    void RemoveAudio() override;

    bool Stop() override;
    int GetPlayOnceTime() const override;
    int Update(unsigned delta) override;
    bool Render(Canvas* canvas) override;
    bool RenderBack(Canvas* canvas) override;
    bool RenderFront(Canvas* canvas) override;

    /// Ignored: only the vertex colour tints the clips.
    void Colorate(const QZVECTOR4&) override {}
    void SetEffectBindType(QZEFFECT_BIND_TYPE type) override { m_bindType = type; }
    QZEFFECT_BIND_TYPE GetEffectBindType() const override { return m_bindType; }
    void SetSoundType(uint8_t type) override;
    void SetSoundPriority(int16_t priority) override;
    void SetScreenCrood(bool onScreen) override;
    bool IsScreenCrood() const override;
    void SetScaleType(QZEFFECT_SCALE_TYPE type) override;
    QZEFFECT_SCALE_TYPE GetScaleType() const override;

private:
    void OnAsyncLoaded(IEffect* effect, bool ok) override;
    void loadFrameRate(const XMLIO::CINode& element);
    bool renderLayers(Canvas* canvas, int first, int end);

    template <class Operation, class... Arguments>
    void passOn(Operation operation, Arguments... arguments)
    {
        for (EffectClip& clip : m_clips)
            (clip.effect()->*operation)(arguments...);
    }

    int m_totalFrames = 100;
    float m_frameRate = 8;
    int m_divideLayer = 0;
    QZEFFECT_BIND_TYPE m_bindType = QZEBT_LOCATION;
    bool m_hasAudio = true;
    std::vector<EffectClip> m_clips; ///< Sorted by layer; each has an effect.
    std::vector<IEffect*> m_awaited;
    bool m_anyClipLoaded = false;
};

} // namespace Lorivane
