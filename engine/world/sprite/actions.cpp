/*
 * Keeps a looping default action and, over it, at most one played action, and turns the engine's
 * clock into the frame to draw. Whichever is running shares a single start time and duration, so
 * each change of action begins a new pass through startPass(). advance() first ends an overdue
 * pass, which drops a played action, then works out the frame and tells listeners if it is new.
 * pose() hands the result to the body for drawing. Action pointers come from the body's model, so
 * clear() has to run before that model is replaced.
 */
#include "engine/world/sprite/actions.h"

#include "engine/base/bounded.h"
#include "engine/base/milliseconds.h"
#include "engine/core/engine_base.h"
#include "engine/core/iapp.h"

namespace Lorivane {
namespace {

/// The run of a fighter, which is drawn only along the battle ground's diagonal.
constexpr std::wstring_view kCharge = L"fightrun";

QZDIRECTION alongBattleGround(QZDIRECTION direction)
{
    // Top and left give top-left, right and bottom give bottom-right; directions that are already
    // diagonal pass through.
    switch (direction) {
    case QZDIR_TOP:
    case QZDIR_LEFT: return QZDIR_TOPLEFT;
    case QZDIR_RIGHT:
    case QZDIR_BOTTOM: return QZDIR_BOTTOMRIGHT;
    default: return direction;
    }
}

int durationOf(const NamedAction& action, float speed)
{
    // The speed is a factor on the time, so a greater one is slower: a time of 800 at speed 2
    // lasts 1600.
    return toInt(action.second.GetTime() * speed);
}

} // namespace

void SpriteActions::Chosen::choose(const std::wstring& asked, const NamedAction* found, QZSPRITE_ACTION_LOAD_TYPE load)
{
    name = asked;
    action = found;
    async = load != QZSALT_SYNC;
}

bool SpriteActions::setDefault(const std::wstring& name, QZSPRITE_ACTION_LOAD_TYPE load, float speed,
                               bool holdLastFrame)
{
    const NamedAction* action = m_body.requireAction(name);
    if (!action)
        return false;
    m_default.choose(name, action, load);
    m_holdsLastFrame = holdLastFrame;
    m_onLastFrame = false;
    m_duration = m_defaultDuration = durationOf(*action, speed);
    startPass();
    // The answer is ignored: unlike in play(), the default is taken even if nothing is loaded yet.
    m_body.prefetch(action);
    return true;
}

bool SpriteActions::play(const std::wstring& name, QZSPRITE_ACTION_LOAD_TYPE load, float speed)
{
    if (name.empty()) {
        // An empty name asks for the default back. If that may not start yet, the played action
        // goes on and the caller gets false.
        if (!m_body.model() || !mayStart(m_default.action, load))
            return false;
        if (m_played.action)
            returnToDefault();
        return true;
    }

    const NamedAction* action = m_body.requireAction(name);
    if (load != QZSALT_SYNC && !mayStart(action, load)) {
        // The old action starts over instead of running out, so it bridges the wait; mayStart()
        // has already asked for the new one's pictures.
        if (m_played.action)
            startPass();
        return false;
    }
    if (!action)
        return false;
    m_played.choose(name, action, load);
    m_chargesDiagonally = action->first == kCharge;
    m_onLastFrame = false;
    m_duration = durationOf(*action, speed);
    startPass();
    return true;
}

bool SpriteActions::mayStart(const NamedAction* action, QZSPRITE_ACTION_LOAD_TYPE load)
{
    const Prefetch state = m_body.prefetch(action);
    // QZSALT_ASYNC insists on everything being loaded, the other background types accept a part,
    // and QZSALT_SYNC starts regardless.
    return load == QZSALT_SYNC || state == Prefetch::Loaded ||
           (state == Prefetch::PartlyLoaded && load != QZSALT_ASYNC);
}

void SpriteActions::clear()
{
    m_default.clear();
    m_played.clear();
}

void SpriteActions::prefetch()
{
    m_body.prefetch(m_default.action);
    m_body.prefetch(m_played.action);
}

void SpriteActions::startPass()
{
    m_start = m_sprite.GetEngineBase()->GetTick();
    m_frame = 0;
    // Without this, a new pass whose frame 0 follows a told frame 0 would not be reported.
    m_toldFrame.reset();
}

void SpriteActions::returnToDefault()
{
    m_played.clear();
    m_duration = m_defaultDuration;
    startPass();
}

int SpriteActions::elapsed() const
{
    return elapsedBetween(m_start, m_sprite.GetEngineBase()->GetTick());
}

void SpriteActions::advance()
{
    if (m_default.action && elapsed() > m_duration)
        endPass();
    // The game may have answered that with another action or model.
    if (!m_default.action)
        return;

    // The time is read again because endPass() may have restarted it. At 300 of 1200 the fraction
    // is 0.25; a duration of zero stays at 0.
    const float fraction = m_duration > 0 ? static_cast<float>(elapsed()) / m_duration : 0;
    m_frame = m_onLastFrame ? std::max(frameCount() - 1, 0) : running().action->second.frameAt(fraction);
    if (m_toldFrame != m_frame)
        tellFrame();
}

void SpriteActions::endPass()
{
    // Read before returnToDefault() clears it. The game is called last, when the state is settled,
    // so it may start another action from there.
    const bool wasPlayed = m_played.action;
    returnToDefault();
    if (!wasPlayed && m_holdsLastFrame)
        m_onLastFrame = true;
    else if (IApp* app = m_sprite.GetEngineBase()->GetApp())
        app->OnUpdateSpriteAction(&m_sprite, wasPlayed ? QZUSAT_PLAYACTIONFINISH : QZUSAT_DEFAULTACTIONFINISH);
}

void SpriteActions::tellFrame()
{
    m_toldFrame = m_frame;
    if (notices.empty())
        return;
    // Copies, because a listener may start another action.
    notices.forEach([this, action = runningName(), frame = m_frame](const FrameNotice& notice) {
        if (notice.frame == frame && notice.action == action)
            notice.notify->OnPlayFrame(&m_sprite, action, frame);
    });
}

Pose SpriteActions::pose() const
{
    if (!m_default.action)
        return {};
    const QZDIRECTION facing = m_sprite.GetDirection();
    return {running().action, m_frame, m_played.action && m_chargesDiagonally ? alongBattleGround(facing) : facing,
            running().async};
}

} // namespace Lorivane
