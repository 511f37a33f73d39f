/*
 * Holds the play state machine and the settings that the kinds of effect share. becomeReady leads
 * from not loaded to playing; after that a derived Update calls advance to move time on and
 * endPass when a pass is over, which decides between another pass and Stop. Listeners are told
 * along the way and may change the effect from inside their callback, so the state is settled
 * before they hear of a stop and checked again after they hear of an end.
 */
#include "engine/effect/effect.h"

#include "engine/base/bounded.h"
#include "engine/base/heading.h"
#include "xmlio/node.h"

namespace Lorivane {
namespace {

uint8_t scaledChannel(uint8_t channel, float factor)
{
    return static_cast<uint8_t>(toInt(channel * factor));
}

} // namespace

Effect::~Effect()
{
    endLife();
    // The derived part is already destroyed here, so a listener must not call what only the
    // derived kinds implement, such as Update.
    NotifyDelete();
}

bool Effect::Play()
{
    // Refuses an effect that is not loaded as well as one under way; a paused one continues
    // through Resume, which keeps its elapsed time and loop count.
    if (m_playState != QZEPS_STOPPED)
        return false;
    m_playState = QZEPS_PLAYING;
    m_loopsDone = 0;
    m_elapsed = kNotStarted;
    return true;
}

bool Effect::Stop()
{
    if (!isUnderWay())
        return false;
    m_playState = QZEPS_STOPPED;
    m_loopsDone = 0;
    m_elapsed = kNotStarted;
    NotifyStop();
    return true;
}

bool Effect::Pause()
{
    if (m_playState != QZEPS_PLAYING)
        return false;
    m_playState = QZEPS_PAUSED;
    return true;
}

bool Effect::Resume()
{
    if (m_playState != QZEPS_PAUSED)
        return false;
    m_playState = QZEPS_PLAYING;
    return true;
}

bool Effect::SetLoopNum(int loops)
{
    m_playMode = loops < 0 ? PlayMode::Forever : PlayMode::Loops;
    m_playLength = std::max(loops, -1);
    return true;
}

bool Effect::SetPlayTime(unsigned milliseconds)
{
    m_playMode = PlayMode::Time;
    m_playLength = toInt<int64_t>(milliseconds);
    return true;
}

int Effect::GetLoopNum() const
{
    switch (m_playMode) {
    case PlayMode::Forever: return -1;
    case PlayMode::Loops: return m_playLength;
    default: return 0;
    }
}

int Effect::GetPlayTime() const
{
    switch (m_playMode) {
    // Multiplied in 64 bits, as a long pass times a high loop count can exceed an int.
    case PlayMode::Loops: return toInt(int64_t{GetPlayOnceTime()} * m_playLength);
    case PlayMode::Time: return m_playLength;
    default: return -1;
    }
}

void Effect::SetDirection(FPOINT heading)
{
    SetDirection(nearestDirection(heading));
}

bool Effect::GetBase(QZBase& base) const
{
    base = {};
    return true;
}

void Effect::SetTransparent(float alpha)
{
    SetVertexColor(m_vertexColor.withAlpha(scaledChannel(255, alpha)));
}

void Effect::NotifyAsyncLoadResult(bool ok)
{
    m_listeners.forEach([this, ok](IEffectNotify* listener) { listener->OnAsyncLoaded(this, ok); });
}

void Effect::becomeReady()
{
    // Play accepts only a stopped effect, so the not loaded state has to go first.
    m_playState = QZEPS_STOPPED;
    Play();
}

unsigned Effect::advance(unsigned delta)
{
    // The delta that arrives with the first update covers time before the start and is dropped.
    // With updates of 40 ms, m_elapsed goes from -1 to 0 and then to 40.
    if (m_elapsed == kNotStarted)
        m_elapsed = delta = 0;
    m_elapsed = toInt(int64_t{m_elapsed} + delta);
    return delta;
}

Effect::AfterPass Effect::endPass()
{
    NotifyEnd();
    // A listener may have stopped or paused the effect in OnEnd; the pass is then not counted.
    if (m_playState != QZEPS_PLAYING)
        return AfterPass::Interrupted;
    ++m_loopsDone;
    // With a length of 3, passes 1 and 2 go on and the third stops. A length of 0 still plays one
    // pass, as the count is raised before the comparison.
    if (m_playMode == PlayMode::Forever || (m_playMode == PlayMode::Loops && m_loopsDone < m_playLength))
        return AfterPass::GoesOn;
    Stop();
    return AfterPass::Stopped;
}

QZCOLOR Effect::drawnColor() const
{
    // fromBytes takes alpha first, while the factors keep it last, in w.
    return QZCOLOR::fromBytes(
        scaledChannel(m_vertexColor.a(), m_colorate.w), scaledChannel(m_vertexColor.r(), m_colorate.x),
        scaledChannel(m_vertexColor.g(), m_colorate.y), scaledChannel(m_vertexColor.b(), m_colorate.z));
}

void Effect::loadLocation(const XMLIO::CINode& clip)
{
    m_location = {toInt(clip.GetIntAttribute(L"rel_x")), toInt(clip.GetIntAttribute(L"rel_y"))};
}

void Effect::loadPlayAttributes(const XMLIO::CINode& clip)
{
    loadLocation(clip);
    m_vertexColor = clip.GetUIntAttribute(L"vertex_color", QZCOLOR());
    m_playMode = static_cast<PlayMode>(clip.GetIntAttribute(L"play_mode"));
    if (m_playMode == PlayMode::Loops)
        m_playLength = clip.GetIntAttribute(L"loop_num");
    else if (m_playMode == PlayMode::Time)
        m_playLength = clip.GetIntAttribute(L"play_time");
}

void Effect::tell(void (IEffectNotify::*what)(IEffect*))
{
    m_listeners.forEach([this, what](IEffectNotify* listener) { (listener->*what)(this); });
}

} // namespace Lorivane
