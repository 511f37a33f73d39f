#pragma once

#include "base/listeners.h"
#include "engine/base/readiness.h"
#include "engine/base/renderable.h"
#include "engine/base/scale_type.h"
#include "engine/effect/ieffect.h"

#include <string>

namespace XMLIO {
class CINode;
}

namespace Lorivane {

class ParticleEffect;

enum class EffectType { Animation = 0, Particle = 1, Composite = 3, List = 4 };
/// Numbered as a clip's "play_mode" is.
enum class PlayMode : int32_t { Forever, Loops, Time };

/// What all kinds of effect share: play state, length, placement, colour and listeners.
///
/// An effect is made not loaded. `AssureResource` loads and starts it, its owner then updates and draws it every
/// frame until it stops, and `Release` takes a stopped one back to the beginning.
class Effect : public IEffect, public Renderable {
public:
    static constexpr QZVECTOR4 kNoColorate = {1, 1, 1, 1};

    explicit Effect(EngineBase* engine, std::wstring name = {}) : Renderable(engine), m_name(std::move(name)) {}
    Effect(const Effect&) = delete;
    ~Effect() override;

    virtual EffectType GetType() const = 0;
    /// The path that the effect was created from.
    const std::wstring& GetName() const { return m_name; }
    virtual ParticleEffect* TryConvertToParticleEffect() { return nullptr; }
    const ParticleEffect* TryConvertToParticleEffect() const
    {
        return const_cast<Effect*>(this)->TryConvertToParticleEffect();
    }

    virtual Readiness AssureResource(bool async) = 0;
    virtual void Release() = 0;
    /// Keeps the resources from being collected while the effect lives.
    virtual void HoldRes() {}
    /// Takes what a clip's element says about its effect; 0 when all is well.
    virtual int LoadAttribute(const XMLIO::CINode& clip) = 0;
    virtual void RemoveAudio() {}

    /// `delta` is in milliseconds. Answers 0 when the effect has just finished, otherwise 1.
    virtual int Update(unsigned delta) = 0;
    // A sprite draws itself between the two.
    virtual bool RenderBack(Canvas*) { return false; }
    virtual bool RenderFront(Canvas* canvas) { return Render(canvas); }

    bool Play() override;
    bool Stop() override;
    bool Pause() override;
    bool Resume() override;
    QZEFFECT_PLAY_STATE GetPlayState() const override { return m_playState; }

    /// A negative number loops for ever.
    virtual bool SetLoopNum(int loops);
    virtual bool SetPlayTime(unsigned milliseconds);
    PlayMode GetPlayMode() const { return m_playMode; }
    /// -1 for ever, 0 when a play time is set instead.
    int GetLoopNum() const;
    /// Milliseconds of all passes; -1 for ever.
    int GetPlayTime() const;
    virtual int GetPlayOnceTime() const = 0;

    void SetLocation(CPOINT location) override { m_location = location; }
    CPOINT GetLocation() const override { return m_location; }
    /// Added to the location; this is how a clip or a list moves its effects.
    void setFineOffset(FPOINT offset) { m_fineOffset = offset; }
    FPOINT fineOffset() const { return m_fineOffset; }
    void SetDirection(QZDIRECTION direction) override { m_direction = direction; }
    void SetDirection(FPOINT heading) override;
    virtual void SetDirection(QZDIRECTION direction, FPOINT /*heading*/) { SetDirection(direction); }
    QZDIRECTION GetDirection() const override { return m_direction; }
    void SetRotationRadian(float radians) override { m_rotation = radians; }
    float GetRotationRadian() const override { return m_rotation; }
    using IEffect::SetScale;
    void SetScale(float x, float y) override { m_scale = {x, y}; }
    FPOINT GetScale() const override { return m_scale; }
    virtual void SetScaleType(QZEFFECT_SCALE_TYPE type) { m_scaleType = type; }
    virtual QZEFFECT_SCALE_TYPE GetScaleType() const { return m_scaleType; }
    /// Whether the location is on the screen rather than on the map.
    virtual void SetScreenCrood(bool onScreen) { m_onScreen = onScreen; }
    virtual bool IsScreenCrood() const { return m_onScreen; }
    CRECT GetRelBouningBox() const override { return m_relBox; }
    /// The foot line by which the world sorts the effect.
    virtual bool GetBase(QZBase& base) const;

    void SetVertexColor(QZCOLOR color) override { m_vertexColor = color; }
    QZCOLOR GetVertexColor() const override { return m_vertexColor; }
    /// The vertex colour's alpha, from 0 to 1.
    void SetTransparent(float alpha);
    float GetTransparent() const { return m_vertexColor.a() / 255.0f; }
    /// Factors for the vertex colour's red, green, blue and alpha.
    virtual void Colorate(const QZVECTOR4& factors) { m_colorate = factors; }
    const QZVECTOR4& GetColorate() const { return m_colorate; }

    void SetSoundType(uint8_t type) override { m_soundType = type; }
    uint8_t GetSoundType() const override { return m_soundType; }
    void SetSoundPriority(int16_t priority) override { m_soundPriority = priority; }
    int16_t GetSoundPriority() const override { return m_soundPriority; }

    /// The frame of its sprite's action at which a binding last steered it.
    float boundFrame = kNoFrame;
    static constexpr float kNoFrame = -1;

    void AddNotify(IEffectNotify* listener) override { m_listeners.addOnce(listener); }
    void RemoveNotify(IEffectNotify* listener) override { m_listeners.remove(listener); }
    void ClearNotify() override { m_listeners.clear(); }

protected:
    static constexpr int kNotStarted = -1;

    void NotifyEnd() { tell(&IEffectNotify::OnEnd); }
    /// Some owners delete the effect when they hear this: touch nothing of it afterwards.
    void NotifyAsyncLoadResult(bool ok);

    /// The resources have come: the effect starts.
    void becomeReady();
    /// Whether the effect is playing or paused.
    bool isUnderWay() const { return m_playState == QZEPS_PLAYING || m_playState == QZEPS_PAUSED; }
    /// Adds to the elapsed time and answers how much: nothing on the first update after `Play`.
    unsigned advance(unsigned delta);

    enum class AfterPass { Interrupted, Stopped, GoesOn };
    /// Tells the listeners, counts the pass and stops the effect if it was the last.
    AfterPass endPass();

    /// Location plus fine offset.
    FPOINT origin() const { return FPOINT(m_location) + m_fineOffset; }
    /// The vertex colour times the factors of `Colorate`.
    QZCOLOR drawnColor() const;

    /// Reads "rel_x" and "rel_y".
    void loadLocation(const XMLIO::CINode& clip);
    /// Reads the location, "vertex_color", and "play_mode" with its "loop_num" or "play_time".
    void loadPlayAttributes(const XMLIO::CINode& clip);

    std::wstring m_name;
    CRECT m_relBox;
    QZEFFECT_PLAY_STATE m_playState = QZEPS_NOT_LOADED;
    PlayMode m_playMode = PlayMode::Loops;
    int m_playLength = 1; ///< Loops or milliseconds, by the play mode.
    int m_loopsDone = 0;
    int m_elapsed = kNotStarted; ///< Milliseconds into the current pass.

private:
    void NotifyStop() { tell(&IEffectNotify::OnStop); }
    void NotifyDelete() { tell(&IEffectNotify::OnDelete); }
    void tell(void (IEffectNotify::*what)(IEffect*));

    CPOINT m_location;
    FPOINT m_fineOffset;
    FPOINT m_scale = {1, 1};
    float m_rotation = 0;
    QZDIRECTION m_direction = QZDIR_TOP;
    QZEFFECT_SCALE_TYPE m_scaleType = QZEST_NOSCALE;
    bool m_onScreen = false;
    QZCOLOR m_vertexColor;
    QZVECTOR4 m_colorate = kNoColorate;
    uint8_t m_soundType = 0;
    int16_t m_soundPriority = 0;
    base::Listeners<IEffectNotify*> m_listeners;
};

} // namespace Lorivane
