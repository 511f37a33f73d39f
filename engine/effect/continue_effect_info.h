#pragma once

#include "engine/effect/effect.h"

#include <array>
#include <functional>

namespace Lorivane {

class EffectManager;

/// The begin, middle and end of a list effect while they load. Their lengths are known only afterwards.
class ContinueEffectInfo : private IEffectNotify {
public:
    enum Part { Begin, Middle, End, PartCount };
    using Parts = std::array<std::unique_ptr<Effect>, PartCount>;

    /// Starts to load `parts`, of which any may be null. Those that fail are dropped.
    ContinueEffectInfo(EffectManager& manager, Parts parts, int totalTime, bool async);

    bool isWaiting() const { return m_pending > 0; }
    /// `done` may delete this object.
    void whenLoaded(std::function<void()> done) { m_done = std::move(done); }

    /// The parts, the middle looping just often enough to fill what the others leave of the total time.
    Parts takeFitted();

private:
    void OnAsyncLoaded(IEffect* effect, bool ok) override;
    int lengthOf(Part part) const { return m_parts[part] ? m_parts[part]->GetPlayOnceTime() : 0; }

    EffectManager& m_manager;
    Parts m_parts;
    int m_totalTime;
    int m_pending = 0;
    std::function<void()> m_done;
};

} // namespace Lorivane
