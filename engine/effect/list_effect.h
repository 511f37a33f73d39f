#pragma once

#include "engine/effect/effect.h"

#include <memory>
#include <vector>

namespace Lorivane {

class ContinueEffectInfo;

/// Plays its members one after another.
class ListEffect : public Effect {
public:
    explicit ListEffect(EngineBase* engine);
    ~ListEffect() override;

    /// Loads the effect at once and appends it; null is ignored.
    void PushAnEffect(std::unique_ptr<Effect> member);
    /// False once all members have played.
    bool CheckNowEffectIsOk() const { return m_current < m_members.size(); }

    /// Takes its members from `parts`, now or when the last of them has been loaded, and starts. False when it is
    /// plain now that there are none.
    bool fillFrom(std::unique_ptr<ContinueEffectInfo> parts);

    EffectType GetType() const override { return EffectType::List; }
    /// Only marks the list as loaded: its members are already.
    Readiness AssureResource(bool async) override;
    void Release() override;
    int LoadAttribute(const XMLIO::CINode&) override { return 0; }

    bool Play() override { return Effect::Play() && passOn(&Effect::Play); }
    bool Stop() override { return Effect::Stop() && passOn(&Effect::Stop); }
    bool Pause() override { return Effect::Pause() && passOn(&Effect::Pause); }
    bool Resume() override { return Effect::Resume() && passOn(&Effect::Resume); }
    int GetPlayOnceTime() const override { return m_playOnceTime; }
    int Update(unsigned delta) override;
    bool Render(Canvas* canvas) override { return CheckNowEffectIsOk() && current().Render(canvas); }
    bool RenderBack(Canvas* canvas) override { return CheckNowEffectIsOk() && current().RenderBack(canvas); }
    bool RenderFront(Canvas* canvas) override { return CheckNowEffectIsOk() && current().RenderFront(canvas); }

    void SetScaleType(QZEFFECT_SCALE_TYPE type) override;
    void SetScreenCrood(bool onScreen) override;
    /// Ignored: only the vertex colour tints the members.
    void Colorate(const QZVECTOR4&) override {}

    // The first member speaks for the list.
    bool GetBase(QZBase& base) const override { return !m_members.empty() && m_members.front()->GetBase(base); }
    QZEFFECT_BIND_TYPE GetEffectBindType() const override;
    void SetEffectBindType(QZEFFECT_BIND_TYPE) override {}

private:
    Effect& current() { return *m_members[m_current]; }
    bool passOn(bool (Effect::*control)()) { return !CheckNowEffectIsOk() || (current().*control)(); }
    /// False when the member has finished.
    bool updateCurrent(unsigned delta);
    bool takeParts();

    std::vector<std::unique_ptr<Effect>> m_members;
    size_t m_current = 0;
    int m_playOnceTime = 0;
    std::unique_ptr<ContinueEffectInfo> m_parts; ///< Until they have become members.
};

} // namespace Lorivane
