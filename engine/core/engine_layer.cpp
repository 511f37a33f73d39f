/*
 * Connects the platform's application and layer callbacks to the engine. At launch the application
 * object gives its layer to the engine and then has the platform run it, after which frames arrive
 * through update and draw. Touches and gestures are converted from the platform's coordinates to
 * logical ones and passed on as message codes. A single flag, decided when a finger goes down,
 * lets the messages through or holds them back. Moves to the background and the foreground are
 * told to the game's own application object unless the engine has exited.
 */
#include "engine/core/engine_layer.h"

#include "base/log.h"
#include "engine/base/bounded.h"
#include "engine/core/adapter.h"
#include "engine/core/engine.h"
#include "engine/core/iapp.h"
#include "platform/audio.h"
#include "platform/gl/matrices.h"
#include "platform/gl/shaders.h"
#include "platform/hooks.h"

using plat::GestureState;

namespace Lorivane {

EngineLayer* EngineLayer::GetEngineLayer()
{
    const IEngine* engine = GetEnginePtr();
    // The cast also gives null when the engine's layer is of some other class.
    return engine ? dynamic_cast<EngineLayer*>(engine->GetEngineLayer()) : nullptr;
}

void EngineLayer::update()
{
    m_engine.OnIdle();
}

void EngineLayer::draw()
{
    plat::shaders().use(plat::Program::textured);
    m_engine.Draw();
    set_projection();
}

void EngineLayer::set_projection()
{
    constexpr float kFieldOfView = 60, kNearPlane = 0.1f;
    // Half the height divided by tan(30°), half the field of view: 0.5 / 0.57735 = 0.8660. With a
    // logical height of 768 the eye stands 665.1 away, and the plane z = 0 then shows exactly 768
    // units from top to bottom.
    constexpr float kEyeDistancePerHeight = 0.8660254f; // from where that field of view spans the height

    const iadapter& screen = *m_engine.GetAdapter();
    const float width = screen.get_logic_w(), height = screen.get_logic_h();
    const float eye = height * kEyeDistancePerHeight;
    glViewport(screen.get_display_x(), screen.get_display_y(), screen.get_display_w(), screen.get_display_h());

    plat::Matrices& matrices = plat::matrices();
    matrices.projection.identity();
    // The far plane is at twice the eye's distance, so z = 0 lies halfway and there is depth on
    // both sides of it.
    matrices.projection.perspective(kFieldOfView, width / height, kNearPlane, 2 * eye);
    matrices.model_view.identity();
    // The eye is on the negative z side and up is -y. Together they keep x growing to the right;
    // changing just one of them would mirror the picture.
    matrices.model_view.look_at({width / 2, height / 2, -eye}, {width / 2, height / 2, 0}, {0, -1, 0});
    plat::shaders().matrix_changed();
}

void EngineLayer::touch(plat::TouchPhase phase, float x, float y)
{
    // Only the start of a touch is tested: one that began in the picture is still reported after
    // sliding out of it, with coordinates beyond the logical size.
    if (phase == plat::TouchPhase::began)
        m_isTouched = isInPicture(x, y);
    switch (phase) {
    case plat::TouchPhase::began: return send(MessageTouchBegan, toLogical(x, y));
    case plat::TouchPhase::moved: return send(MessageTouchMoved, toLogical(x, y));
    case plat::TouchPhase::ended: return send(MessageTouchEnded, toLogical(x, y));
    // Sent before the flag is cleared, or the cancellation itself would be held back. An ended
    // touch leaves the flag alone, so a click reported after the finger lifts still gets through.
    case plat::TouchPhase::cancelled: send(MessageTouchCancelled, toLogical(x, y)); m_isTouched = false;
    }
}

void EngineLayer::long_press(int count, const float* xs, const float* ys, GestureState state)
{
    if (count > 0)
        send(MessageLongPress, toLogical(xs[0], ys[0]), state);
}

void EngineLayer::click(float x, float y)
{
    sendGesture("click", MessageClick, toLogical(x, y));
}

void EngineLayer::double_click(float x, float y)
{
    sendGesture("doubleclick", MessageDoubleClick, toLogical(x, y));
}

void EngineLayer::slide(GestureState state, float x, float y, float)
{
    sendGesture("slide", MessageSlide, toLogical(x, y), state);
}

void EngineLayer::drag(GestureState state, float x0, float y0, float x1, float y1)
{
    // The second point counts only when the drag ends; until then the first one is reported.
    sendGesture("drag", MessageDrag, state == GestureState::ended ? toLogical(x1, y1) : toLogical(x0, y0), state);
}

bool EngineLayer::isInPicture(float x, float y) const
{
    const iadapter& screen = *m_engine.GetAdapter();
    const FRECT picture(0, 0, screen.get_display_w(), screen.get_display_h());
    return (picture + CPOINT(screen.get_display_x(), screen.get_display_y()))
        .PtInRect(FPOINT(x, y) * plat::app().content_scale());
}

// Scales to display pixels, takes off the picture's margin, then shrinks or stretches to the
// logical size. With a content scale of 2, a margin of 100, and 800 logical units over 1600
// pixels, 250 becomes 500, then 400, then 200.
CPOINT EngineLayer::toLogical(float x, float y) const
{
    const auto along = [](float pixel, float logicLength, float displayLength, float displayStart) {
        return toInt((pixel * plat::app().content_scale() - displayStart) * (logicLength / displayLength));
    };
    const iadapter& screen = *m_engine.GetAdapter();
    return {along(x, screen.get_logic_w(), screen.get_display_w(), screen.get_display_x()),
            along(y, screen.get_logic_h(), screen.get_display_h(), screen.get_display_y())};
}

void EngineLayer::send(unsigned code, CPOINT at, GestureState state)
{
    if (m_isTouched)
        m_engine.OnWindowsMessage(static_cast<unsigned>(state), code, at.x, at.y);
}

void EngineLayer::sendGesture(const char* name, unsigned code, CPOINT at, GestureState state)
{
    base::logVerbose("%s pos %d,%d", name, at.x, at.y);
    send(code, at, state);
}

EngineApp::~EngineApp()
{
    // The layer is a member and dies right after this body, so the platform has to stop first.
    plat::app().stop();
}

bool EngineApp::launched()
{
    constexpr double kFramesPerSecond = 30;

    plat::app().show_stats(false);
    plat::app().set_interval(1 / kFramesPerSecond);
    m_engine.SetEngineLayer(&m_layer);
    plat::app().run(&m_layer);
    return true;
}

void EngineApp::to_background()
{
    if (!m_engine.hasExited())
        m_engine.GetApp()->applicationDidEnterBackground();
    // Music is paused even after the engine has exited; to_foreground() resumes it only while the
    // engine is still running.
    plat::audio().pause_music();
}

void EngineApp::to_foreground()
{
    if (m_engine.hasExited())
        return;
    m_engine.GetApp()->applicationEnterForeground();
    plat::audio().resume_music();
    plat::hooks().call_script("ResetServerTimer");
}

} // namespace Lorivane
