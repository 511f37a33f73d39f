/*
 * Takes a gathering point through readiness, an attempt and the cool-down after it. SetAttribute
 * picks up a deadline that the role's data still holds, and Run ends it once its time has passed.
 * FinishOneFossick starts a new one. They all go through setCooling, which keeps the deadline, the
 * visibility, the glow and the role's data in step.
 */
#include "game/scene/gathering/gathering_point.h"

#include "base/clock.h"
#include "game/npc/quests/task_manager.h"
#include "game/role/data/role_data.h"
#include "game/ui/timed_bar/timed_bar.h"
#include "ui/tips/tips.h"

#include <algorithm>

namespace {

constexpr int kGlowEffect = 10219;

enum GatheringResult { kFoundNothing, kFound };

} // namespace

bool CFossickNpc::SetAttribute(const stNpcData* data)
{
    if (!CNpc::SetAttribute(data))
        return false;
    // Must be loaded before setCooling below, which reads the visibility and, through AddEffect,
    // the tasks from it.
    m_yield = kestal::gsp::npc::GetCCaiJiNpcConfigTableInstance().getRecorder(GetNpcBaseID());

    const auto& coolDowns = GetMainRoleDataManager()->gatheringCoolDowns;
    const auto known = coolDowns.find(GetID());
    // A remembered deadline that has passed counts as none, and setCooling then erases it.
    const bool stillCools = known != coolDowns.end() && base::nowMs() < known->second;
    setCooling(stillCools ? std::optional(known->second) : std::nullopt);
    return true;
}

void CFossickNpc::Run(int now, int delta)
{
    if (m_coolsUntil && *m_coolsUntil < base::nowMs())
        setCooling({});
    CNpc::Run(now, delta);
}

bool CFossickNpc::CanFossick() const
{
    const auto isTaken = [this](int quest) { return GetTaskManager()->IsTakeQuest(quest, GetNpcBaseID()); };
    // A point without tasks is open to everyone; otherwise one taken quest out of the list is
    // enough.
    return !IsCooling() && (m_yield.tasks.empty() || std::ranges::any_of(m_yield.tasks, isTaken));
}

void CFossickNpc::AddEffect()
{
    if (!CanFossick())
        detachEffect(m_glow);
    else if (!m_glow)
        m_glow = attachEffect(kGlowEffect, Lorivane::EffectLoadsInBackground);
}

void CFossickNpc::BeginFossick(int key)
{
    using Bar = CReadTimeProgressBarDlg;
    Bar::GetSingletonDialogAndShowIt()->Start(m_yield.readtext, Bar::kDigging, m_yield.progresstime, key);
}

void CFossickNpc::FinishOneFossick(int result)
{
    // Any other result shows no message, yet the cool-down begins all the same.
    if (result == kFound || result == kFoundNothing)
        ShowMessage(result == kFound ? m_yield.gathertip : m_yield.notgathertip);
    BeginCooling();
}

void CFossickNpc::BeginCooling()
{
    // The configured time is in seconds: 30 adds 30000 ms to the present.
    setCooling(base::nowMs() + int64_t{1000} * m_yield.coolingtime);
}

void CFossickNpc::EndCoolingState(int baseId)
{
    if (baseId == GetNpcBaseID())
        IsCooling() ? setCooling({}) : detachEffect(m_glow);
}

void CFossickNpc::setCooling(std::optional<int64_t> until)
{
    // Set first, because AddEffect below asks CanFossick, which depends on it.
    m_coolsUntil = until;
    setHidden(HiddenBy::CoolDown, until && m_yield.coolingvisible == 1);
    auto& coolDowns = GetMainRoleDataManager()->gatheringCoolDowns;
    if (until) {
        coolDowns[GetID()] = *until;
        detachEffect(m_glow);
    } else {
        coolDowns.erase(GetID());
        AddEffect();
    }
}
