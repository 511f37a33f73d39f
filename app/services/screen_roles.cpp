/*
 * Averages the frame rate over periods of a minute and turns the average into a number of roles.
 * Type 0 switches this on and other types switch it off. OnFpsGatherTimer does the work, and only
 * while both adjusting and gathering are on. Switching off drops the samples but keeps the last
 * number of roles.
 */
#include "app/services/screen_roles.h"

#include "engine/core/engine.h"
#include "engine/render/renderer.h"

namespace app {
namespace {

constexpr int kPeriodMs = 60'000;
constexpr int kFewestSamples = 201;
constexpr int kMostRoles = 150;
constexpr int kAutomatic = 0;

} // namespace

void ScreenRoleAdjustment::EnableAutoAdjustScreenNum(bool on)
{
    if (on == m_adjusting)
        return;
    if (on)
        BeginAdjustScreenRoleNum();
    else
        EndAdjustScreenRoleNum();
}

void ScreenRoleAdjustment::BeginAdjustScreenRoleNum()
{
    m_adjusting = true;
    if (!m_samples.gathering)
        BeginGatherFpsInf();
}

void ScreenRoleAdjustment::EndAdjustScreenRoleNum()
{
    m_adjusting = false;
    EndGatherFpsInf();
}

void ScreenRoleAdjustment::SetScreenMaxRoleType(int type)
{
    // The type starts at 0, so a first call with 0 ends here; OnGameStartAdjustScreenRolNum has no
    // such test and starts the adjusting.
    if (type == m_maxRoleType)
        return;
    m_maxRoleType = type;
    EnableAutoAdjustScreenNum(type == kAutomatic);
}

void ScreenRoleAdjustment::OnGameStartAdjustScreenRolNum()
{
    m_maxRoleType = GetScreenMaxRoleByIniFile();
    EnableAutoAdjustScreenNum(m_maxRoleType == kAutomatic);
}

void ScreenRoleAdjustment::OnFpsGatherTimer(int elapsedMs)
{
    if (!m_adjusting || !m_samples.gathering)
        return;
    m_samples.elapsedMs += elapsedMs;
    if (m_samples.elapsedMs < kPeriodMs) {
        Lorivane::Engine& engine = *Lorivane::GetEngine();
        // Time spent minimized counts towards the period but gives no sample.
        if (engine.GetWindowState() != Lorivane::QZWS_MINIMIZED) {
            m_samples.sum += static_cast<float>(engine.GetRenderer()->GetLatestFPS());
            ++m_samples.count;
        }
        return;
    }
    // A period with too few samples changes nothing. The call that ends it takes no sample, so a
    // call every 250 ms gives 239, which is enough, but every 300 ms gives 199.
    if (m_samples.count >= kFewestSamples) {
        const int roles = GetScreenNumByFps(m_samples.sum / static_cast<float>(m_samples.count));
        if (roles >= 1 && roles <= kMostRoles)
            m_rolesOnScreen = roles;
    }
    BeginGatherFpsInf();
}

} // namespace app
