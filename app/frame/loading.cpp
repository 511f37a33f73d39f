#include "app/frame/application.h"
#include "app/frame/hooks.h"
#include "base/survive.h"
#include "engine/base/milliseconds.h"
#include "engine/core/engine.h"
#include "engine/core/resolution_adapter.h"
#include "engine/render/renderer.h"
#include "platform/app.h"

namespace {

constexpr int kComplete = 100;
/// While the world is entered, the map is only this stretch of the bar: up to a third.
constexpr int kMapShareOfEntry = 3;
constexpr int kMapStartOfEntry = 24;
// Showing a frame costs more than a step of loading, so small steps in quick succession are not shown.
constexpr int kBarIntervalMs = 80;
constexpr int kSmallStep = 2;

} // namespace

bool CGameApplication::LoadingMapNotify(int percent)
{
    const int value = app::hooks().isEnteringWorld() ? std::max(percent / kMapShareOfEntry, kMapStartOfEntry) : percent;
    const int now = Lorivane::GetMilliSeconds();
    const bool isDue = !m_barDrawnAt || Lorivane::elapsedBetween(*m_barDrawnAt, now) > kBarIntervalMs;
    if (isDue || std::abs(value - m_barDrawnValue) > kSmallStep || value == kComplete) {
        DrawLoginBar(static_cast<float>(value));
        m_barDrawnAt = now;
        m_barDrawnValue = value == kComplete ? 0 : value;
    }
    return true;
}

void CGameApplication::DrawLoginBar(float progress)
{
    Lorivane::Renderer* renderer = Lorivane::GetEngine()->GetRenderer();
    if (!renderer || IsInBackground())
        return;
    const CResolutionAdapter& screen = GetResolutionAdapter();
    plat::app().begin_frame(
        screen.get_logic_w(), screen.get_logic_h(),
        {screen.get_display_x(), screen.get_display_y(), screen.get_display_w(), screen.get_display_h()});
    base::survive([=] {
        if (!app::hooks().drawMovieCapture(progress))
            app::hooks().drawLoadingBar(progress);
    });
    renderer->FlushDrawPicture();
    plat::app().end_frame();
}

void CGameApplication::EndDrawServantIntro()
{
    m_loading = false;
    app::hooks().unloadLoadingPicture();
    app::hooks().resetBattleGround();
}
