/*
 * Checks periodically how far the main character is from the scene objects that dialogs belong to,
 * and closes a dialog once the distance reaches its limit. Schedule() starts the engine's timer
 * with the first check, and OnTimer() stops it when none is left.
 */
#include "ui/framework/distance_timer.h"

#include "engine/core/engine.h"
#include "ui/framework/dialog.h"
#include "ui/framework/hooks.h"

namespace {

constexpr int kPeriodMs = 1500;

} // namespace

CCheckDisTimer& CCheckDisTimer::getInstance()
{
    static CCheckDisTimer instance;
    return instance;
}

void CCheckDisTimer::Schedule(int64_t objectId, enumSceneObjType type, CDialog* dialog, int maxDistance)
{
    if (!dialog)
        return;
    if (m_checks.empty())
        Lorivane::GetEngine()->ScheduleTimer(this, kPeriodMs);
    m_checks.add({objectId, type, maxDistance, dialog, dialog->token()});
}

void CCheckDisTimer::Cancel(const CDialog* dialog)
{
    m_checks.removeIf([dialog](const Check& check) { return check.dialog == dialog; });
}

void CCheckDisTimer::CancelAll()
{
    m_checks.clear();
    Lorivane::GetEngine()->CancelTimer(this);
}

void CCheckDisTimer::OnTimer()
{
    m_checks.forEach([this](const Check& check) {
        // The life is tested first, as the pointer is worthless after the dialog's end. The limit
        // itself counts as too far: with 5, a distance of 4 stays and 5 closes.
        if (!check.dialogLife.alive() ||
            ui::hooks().distanceFromMainCharacter(check.objectId, check.type) < check.maxDistance)
            return;
        // The callback may end the dialog itself, hence the hold and the second look at its life
        // before closing.
        const auto held = check.dialog->hold();
        check.dialog->CheckDisTimerCallBack();
        if (check.dialogLife.alive())
            check.dialog->OnClose();
        m_checks.remove(&check);
    });
    // Sweeps out the checks whose dialog ended by other means, which the loop only skips.
    m_checks.removeIf([](const Check& check) { return !check.dialogLife.alive(); });
    if (m_checks.empty())
        CancelAll();
}
