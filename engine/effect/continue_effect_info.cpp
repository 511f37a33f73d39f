/*
 * Starts loading the parts of a list effect, waits for those that load asynchronously, and works
 * out how often the middle repeats. Call takeFitted once isWaiting is false, since it reads the
 * parts' lengths and moves them out.
 */
#include "engine/effect/continue_effect_info.h"

#include "engine/base/bounded.h"
#include "engine/effect/effect_manager.h"

#include <utility>

namespace Lorivane {

ContinueEffectInfo::ContinueEffectInfo(EffectManager& manager, Parts parts, int totalTime, bool async)
    : m_manager(manager), m_parts(std::move(parts)), m_totalTime(totalTime)
{
    for (auto& part : m_parts) {
        const Readiness readiness = part ? part->AssureResource(async) : Readiness::Unavailable;
        if (readiness == Readiness::Unavailable) {
            part.reset();
        } else if (readiness == Readiness::Loading) {
            ++m_pending;
            part->AddNotify(this);
        }
    }
}

ContinueEffectInfo::Parts ContinueEffectInfo::takeFitted()
{
    if (const int pass = lengthOf(Middle); pass > 0) {
        const int64_t remaining = std::max<int64_t>(int64_t{m_totalTime} - lengthOf(Begin) - lengthOf(End), 1);
        // Rounds up: 1000 ms with a begin of 200, an end of 100 and a middle of 300 leaves 700, so
        // 3 loops.
        m_parts[Middle]->SetLoopNum(toInt((remaining + pass - 1) / pass));
    }
    return std::move(m_parts);
}

void ContinueEffectInfo::OnAsyncLoaded(IEffect* effect, bool ok)
{
    effect->RemoveNotify(this);
    for (auto& part : m_parts)
        if (!ok && part.get() == effect)
            m_manager.deleteLater(std::move(part));
    // The callback is moved out first, because it may delete this object and m_done with it.
    if (--m_pending == 0 && m_done)
        std::exchange(m_done, {})();
}

} // namespace Lorivane
