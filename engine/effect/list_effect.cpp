/*
 * Runs a chain of effects in which one member at a time is updated and drawn, the one at
 * m_current. The members come through PushAnEffect, one by one or from a ContinueEffectInfo that
 * may still be loading. Update hands the list's placement and colour to the current member, moves
 * on when it finishes, and after the last lets endPass decide whether the chain starts again.
 */
#include "engine/effect/list_effect.h"

#include "engine/base/bounded.h"
#include "engine/effect/continue_effect_info.h"

namespace Lorivane {

ListEffect::ListEffect(EngineBase* engine) : Effect(engine) {}

ListEffect::~ListEffect() = default;

void ListEffect::PushAnEffect(std::unique_ptr<Effect> member)
{
    if (!member)
        return;
    member->AssureResource(false);
    member->SetScreenCrood(IsScreenCrood());
    member->SetScaleType(GetScaleType());
    // Added in 64 bits, so the sum cannot overflow before toInt makes it an int again.
    m_playOnceTime = toInt(int64_t{m_playOnceTime} + member->GetPlayTime());
    m_members.push_back(std::move(member));
}

bool ListEffect::fillFrom(std::unique_ptr<ContinueEffectInfo> parts)
{
    m_parts = std::move(parts);
    if (!m_parts->isWaiting())
        return takeParts();
    // True here means only that loading goes on; takeParts runs in the callback, and its answer
    // reaches the listeners.
    m_parts->whenLoaded([this] { NotifyAsyncLoadResult(takeParts()); });
    return true;
}

bool ListEffect::takeParts()
{
    const auto parts = std::move(m_parts);
    for (auto& part : parts->takeFitted())
        PushAnEffect(std::move(part));
    if (m_members.empty())
        return false;
    if (!isUnderWay())
        becomeReady();
    return true;
}

Readiness ListEffect::AssureResource(bool)
{
    if (m_playState == QZEPS_NOT_LOADED)
        m_playState = QZEPS_STOPPED;
    return Readiness::Ready;
}

// The members keep their resources, so AssureResource has nothing to load again.
void ListEffect::Release()
{
    if (m_playState == QZEPS_STOPPED)
        m_playState = QZEPS_NOT_LOADED;
}

int ListEffect::Update(unsigned delta)
{
    if (m_playState != QZEPS_PLAYING)
        return 1;
    // The time step goes to the first member updated here; one that takes over in the same call
    // starts with 0.
    for (delta = advance(delta); CheckNowEffectIsOk(); ++m_current, delta = 0) {
        if (updateCurrent(delta))
            return 1;
        current().Stop();
    }
    if (const AfterPass next = endPass(); next != AfterPass::GoesOn)
        return next != AfterPass::Stopped;
    m_elapsed = 0;
    m_current = 0;
    for (const auto& member : m_members)
        member->Play();
    return 1;
}

bool ListEffect::updateCurrent(unsigned delta)
{
    Effect& member = current();
    member.SetDirection(GetDirection());
    member.SetLocation(GetLocation());
    member.setFineOffset(fineOffset());
    member.SetScale(GetScale());
    member.SetRotationRadian(GetRotationRadian());
    member.SetVertexColor(GetVertexColor());
    member.Play();
    return member.Update(delta) != 0;
}

void ListEffect::SetScaleType(QZEFFECT_SCALE_TYPE type)
{
    Effect::SetScaleType(type);
    for (const auto& member : m_members)
        member->SetScaleType(type);
}

void ListEffect::SetScreenCrood(bool onScreen)
{
    Effect::SetScreenCrood(onScreen);
    for (const auto& member : m_members)
        member->SetScreenCrood(onScreen);
}

QZEFFECT_BIND_TYPE ListEffect::GetEffectBindType() const
{
    return m_members.empty() ? QZEBT_UNKNOWN : m_members.front()->GetEffectBindType();
}

} // namespace Lorivane
