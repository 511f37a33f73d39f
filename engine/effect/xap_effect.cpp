/*
 * Plays an animation as an effect: it gets the animation at once or in the background, turns
 * elapsed time into a frame number and draws the layers of that frame. Both ways of loading end in
 * start(), which takes the timing from the animation before the effect becomes ready. From then on
 * Update() moves the time, ends passes and picks the frame, and Render() draws it. The play state
 * ties these together: while it says "not loaded", the bind type and base are not available.
 */
#include "engine/effect/xap_effect.h"

#include "engine/base/bounded.h"
#include "engine/core/config_manager.h"
#include "engine/core/engine_base.h"
#include "engine/render/renderer.h"
#include "xmlio/node.h"

namespace Lorivane {
namespace {

/// Turns a picture that points to the right, foreshortened as on ground seen from above at a slant.
QZMATRIX3 GetRotationScalingMartrixByDirection(QZDIRECTION direction)
{
    struct Turn {
        float scaleX, scaleY, radians;
    };
    // One entry for each direction, in the order of the enumeration. Entry 2 leaves the picture as
    // it is; entry 3 turns it by 0.5061 radians, about 29 degrees.
    constexpr Turn kTurns[kDirectionCount] = {{0.8f, 1.3f, -1.5708f}, {0.9f, 1.1f, -0.5061f}, {1, 1, 0},
                                              {0.9f, 1.1f, 0.5061f},  {0.8f, 1.3f, 1.5708f},  {0.9f, 1.1f, 2.631f},
                                              {1, 1, 3.1416f},        {0.9f, 1.1f, -2.631f}};
    // The remainder keeps a direction outside the table from reading past its end.
    const Turn& turn = kTurns[static_cast<unsigned>(direction) % kDirectionCount];
    // The stretch comes first and so follows the picture's own axes; after the turn it would
    // follow the screen's.
    return QZMATRIX3::scaling(turn.scaleX, turn.scaleY) * QZMATRIX3::rotation(turn.radians);
}

QZMATRIX3 facing(const XAni& ani, QZDIRECTION direction)
{
    if (ani.dirMode == DirModeTurned)
        return GetRotationScalingMartrixByDirection(direction);
    return QZMATRIX3::scaling(ani.isMirrored(direction) ? -1 : 1, 1);
}

} // namespace

XapEffect::~XapEffect()
{
    // The manager holds a plain pointer to this listener, so a load that ends later must not find
    // it registered.
    AniManager* animations = GetEngineBase()->GetAniManager();
    if (m_ani && animations)
        animations->RemoveLoadingNotify(m_ani.path(), this);
}

Readiness XapEffect::AssureResource(bool async)
{
    if (m_playState != QZEPS_NOT_LOADED)
        return Readiness::Ready;

    AniManager& animations = *GetEngineBase()->GetAniManager();
    // Both the caller and the engine's setting must allow a background read.
    async = async && GetEngineBase()->IsAsyncRead();
    m_ani = EffectAni(GetEngineBase(), m_name, async);
    // Any other answer than Loading goes on to the synchronous path below.
    if (async && animations.AsyncLoadAni(m_ani.path(), this) == Readiness::Loading)
        return Readiness::Loading;

    const XHardRef<XAni> ani = m_ani.peek();
    animations.SyncLoadAni(ani);
    // The play state is still "not loaded" here, so a later call tries again.
    if (ani->state == XAni::Failed)
        return Readiness::Unavailable;
    start(ani);
    return Readiness::Ready;
}

void XapEffect::OnLoadAniBaseReady(const std::wstring&)
{
    // Takes only the timing and the box; the effect isn't ready until OnLoadAniReady().
    ResetPlayOnceTimeAndRelBox();
}

void XapEffect::OnLoadAniReady(const std::wstring&)
{
    const XHardRef<XAni> ani = m_ani.peek();
    const bool loaded = ani && ani->state != XAni::Failed;
    if (loaded)
        start(ani);
    else
        m_playState = QZEPS_NOT_LOADED;
    // Told last, so that a listener finds the play state already settled.
    NotifyAsyncLoadResult(loaded);
}

void XapEffect::start(const XHardRef<XAni>& ani)
{
    // Must come before becomeReady(): with a pass length of 0, the first update would already see
    // a finished pass.
    ResetPlayOnceTimeAndRelBox();
    if (m_holding)
        m_held = ani;
    becomeReady();
}

void XapEffect::ResetPlayOnceTimeAndRelBox()
{
    const XHardRef<XAni> ani = m_ani.peek();
    if (!ani)
        return;
    // A frame time that is already set wins over the pack: 40 ms and 25 frames make a pass of 1000
    // ms. Otherwise the pack's 1000 ms over 25 frames give 40 ms each. The product is taken in 64
    // bits, as it can exceed an int.
    if (m_frameTime > 0) {
        m_playOnceTime = toInt(int64_t{m_frameTime} * ani->frameCount);
    } else {
        m_playOnceTime = std::max(ani->playOnceTime, 0);
        m_frameTime = ani->frameCount > 0 ? m_playOnceTime / ani->frameCount : 0;
    }
    m_relBox = ani->relBox;
}

void XapEffect::Release()
{
    if (m_playState != QZEPS_STOPPED)
        return;
    // Needs the path, so it comes before m_ani is cleared.
    GetEngineBase()->GetAniManager()->RemoveLoadingNotify(m_ani.path(), this);
    m_ani = {};
    m_held.reset();
    m_holding = false;
    m_playState = QZEPS_NOT_LOADED;
}

void XapEffect::HoldRes()
{
    // Before loading there is nothing to hold yet; the flag makes start() do it later.
    m_holding = true;
    m_held = loadedAni();
}

int XapEffect::LoadAttribute(const XMLIO::CINode& clip)
{
    SetFps(clip.GetFloatAttribute(L"fps"));
    loadPlayAttributes(clip);
    return 0;
}

void XapEffect::SetFps(float fps)
{
    // Written this way round, the test also turns away NaN.
    if (!(fps > 0))
        return;
    // Without a loaded animation the frame count is unknown; ResetPlayOnceTimeAndRelBox() then
    // works out the pass from m_frameTime. At 25 fps, 50 frames last 2000 ms.
    if (m_playState != QZEPS_NOT_LOADED)
        m_playOnceTime = toInt(m_ani.CheckHardAni()->frameCount * 1000.0f / fps);
    m_frameTime = toInt(1000 / fps);
}

bool XapEffect::Play()
{
    const bool started = Effect::Play();
    if (started)
        m_frame = 0;
    return started;
}

int XapEffect::Update(unsigned delta)
{
    if (m_playState != QZEPS_PLAYING)
        return 1;
    advance(delta);
    if (!endPassIfOver())
        return 0;
    // A listener has stopped, paused or restarted it.
    if (m_playState != QZEPS_PLAYING || m_elapsed == kNotStarted)
        return 1;

    const XHardRef<XAni> ani = m_ani.CheckHardAni();
    // Keeps the division below from dividing by zero.
    if (m_frameTime == 0) {
        Stop();
        return 0;
    }
    if (!ani->TestDir(GetDirection()))
        SetDirection(QZDIR_TOP);
    // The remainder matters when m_elapsed is longer than a pass, as in timed play or after a long
    // delta: 250 ms at 40 ms a frame is step 6, which in 5 frames is frame 1.
    if (ani->frameCount > 0)
        m_frame = m_elapsed / m_frameTime % ani->frameCount;
    return 1;
}

bool XapEffect::endPassIfOver()
{
    // m_playLength is a duration in timed play and a number of passes in looped play. Timed play
    // doesn't wrap m_elapsed at each pass, and NotifyEnd() comes once, at the end.
    const bool timed = m_playMode == PlayMode::Time;
    if (m_elapsed < (timed ? m_playLength : m_playOnceTime))
        return true;

    // Whatever a listener does, the last pass is the last: the owner waits for that answer to delete the effect.
    NotifyEnd();
    ++m_loopsDone;
    if (timed || (m_playMode == PlayMode::Loops && m_loopsDone >= m_playLength)) {
        Stop();
        return false;
    }
    // Tested again because a listener may have changed the time. Subtracting keeps the overshoot:
    // 1030 ms in a pass of 1000 go on at 30.
    if (m_elapsed >= m_playOnceTime)
        m_elapsed -= m_playOnceTime;
    return true;
}

bool XapEffect::Render(Canvas*)
{
    if (m_playState == QZEPS_STOPPED)
        return false;
    if (m_elapsed == kNotStarted)
        return true;

    EngineBase& engine = *GetEngineBase();
    const XHardRef<XAni> ani = m_ani.CheckHardAni();
    if (!ani)
        return false;
    // Counts as used even if the system level below keeps it from being drawn.
    ani->lastUsed = engine.GetTick();
    if (const ConfigManager* settings = engine.GetConfigManager();
        settings && settings->GetSystemLevel() < ani->requiredSystemLevel())
        return true;
    engine.GetAniManager()->SyncLoadAni(ani);

    const QZMATRIX3 matrix = placement(*ani);
    const QZCOLOR color = drawnColor();
    for (int layer = 0; const XAni::XPic* pic = ani->findPic(GetDirection(), m_frame, layer); ++layer) {
        // Skips just this layer; those above it are still drawn.
        if (pic->handle() == 0)
            continue;
        const FRECT rect = pic->rect;
        engine.GetRenderer()->LazyDrawPicture({.handle = pic->handle(),
                                               .pRect = &rect,
                                               .pMatrix = &matrix,
                                               .pColor = &color,
                                               .colorCount = 1,
                                               .blend = ani->blendMode(),
                                               .pSrcrect = &pic->uv});
    }
    return true;
}

// Screen effects ignore the camera. For others the zoom applies to size and position with
// QZEST_ALLSCALE, to neither with QZEST_NOSCALE, and otherwise to the position alone. With a zoom
// of 2 and the view at (100, 100), an origin of (150, 120) lands at (100, 40).
QZMATRIX3 XapEffect::placement(const XAni& ani) const
{
    const EngineBase& engine = *GetEngineBase();
    const float zoom = IsScreenCrood() ? 1 : engine.GetWorldScale();
    const CRECT view = IsScreenCrood() ? CRECT() : engine.GetViewport();
    const FPOINT scale = GetScale() * (GetScaleType() == QZEST_ALLSCALE ? zoom : 1);
    const FPOINT position = (origin() - CPOINT(view.left, view.top)) * (GetScaleType() == QZEST_NOSCALE ? 1 : zoom);
    // The translation comes last, so that scaling and rotation work around the effect's own
    // origin.
    return facing(ani, GetDirection()) * QZMATRIX3::scaling(scale.x, scale.y) *
           QZMATRIX3::rotation(GetRotationRadian()) * QZMATRIX3::translation(position.x, position.y);
}

XHardRef<XAni> XapEffect::loadedAni() const
{
    // m_ani is set before its loading ends, so the play state has to be asked first.
    return m_playState == QZEPS_NOT_LOADED ? nullptr : m_ani.peek();
}

void XapEffect::SetEffectBindType(QZEFFECT_BIND_TYPE type)
{
    // A type set before loading is dropped, not remembered.
    if (const XHardRef<XAni> ani = loadedAni())
        ani->bindType = type;
}

QZEFFECT_BIND_TYPE XapEffect::GetEffectBindType() const
{
    const XHardRef<XAni> ani = loadedAni();
    return ani ? static_cast<QZEFFECT_BIND_TYPE>(ani->bindType) : QZEBT_UNKNOWN;
}

bool XapEffect::GetBase(QZBase& base) const
{
    const XHardRef<XAni> ani = loadedAni();
    if (ani)
        base = ani->base;
    return ani != nullptr;
}

} // namespace Lorivane
