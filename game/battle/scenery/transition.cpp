/*
 * Covers a change of the battle ground with a picture of the world that fades while it is cut
 * away. Beginning a transition captures the picture, updates add up the time and end it once the
 * duration is over, and drawing turns the elapsed time into a progress for one of five cut-outs.
 * The object owns the picture and frees it when another handle, or 0, takes its place.
 */
#include "game/battle/scenery/transition.h"

#include "app/frame/application.h"
#include "config/texts.h"
#include "engine/base/matrix.h"
#include "engine/core/engine.h"
#include "engine/render/renderer.h"
#include "game/battle/field/field.h"
#include "game/battle/field/world_effects.h"

#include <cmath>
#include <numbers>

using namespace Lorivane;

namespace {

// The time in which a cut-out runs from 0 to 1. It is separate from the duration for which the
// snapshot is kept, so with a longer duration the cut-out is finished before the transition ends.
constexpr float kMovingTime = 1500;
constexpr int kFlashTime = 1000;
constexpr int kFlashEffect = 10430;
constexpr float kHalfTurn = std::numbers::pi_v<float>;

/// Rectangles are in fractions of the screen, and of the picture.
struct Snapshot {
    void draw(const FRECT& place, const FRECT& part, float opacity, const QZMATRIX3* transform = nullptr) const
    {
        const FRECT rect{place.left * width, place.top * height, place.right * width, place.bottom * height};
        // Needs an opacity from 0 to 1, as the cast to a byte doesn't clamp: 0.5 gives 127.
        const QZCOLOR color = QZCOLOR().withAlpha(static_cast<uint8_t>(opacity * 255));
        GetEngine()->GetRenderer()->DrawPicture({.handle = picture,
                                                 .pRect = &rect,
                                                 .pMatrix = transform,
                                                 .pColor = &color,
                                                 .colorCount = 1,
                                                 .pSrcrect = &part});
    }

    void drawInPlace(const FRECT& part, float opacity, const QZMATRIX3* transform = nullptr) const
    {
        draw(part, part, opacity, transform);
    }

    int picture;
    float width;
    float height;
};

void drawFourCorners(const Snapshot& snapshot, float progress)
{
    const float left = 1 - progress * progress;
    const float size = left / 2;
    for (const float y : {0.0f, 1 - size})
        for (const float x : {0.0f, 1 - size})
            snapshot.drawInPlace({x, y, x + size, y + size}, left);
}

void drawSlidingHalves(const Snapshot& snapshot, float progress)
{
    const float left = 1 - progress * progress;
    const float shift = left / 2;
    snapshot.draw({0.5f - shift, 0, 1 - shift, 1}, {0, 0, 0.5f, 1}, left);
    snapshot.draw({shift, 0, shift + 0.5f, 1}, {0.5f, 0, 1, 1}, left);
}

// The picture isn't scaled; its edges move in. At progress 0.5 the margin is 0.125 on each side
// and the opacity 0.75.
void drawZoom(const Snapshot& snapshot, float progress)
{
    const float gone = progress * progress;
    const float margin = gone / 2;
    snapshot.drawInPlace({margin, margin, 1 - margin, 1 - margin}, 1 - gone);
}

void drawBlinds(const Snapshot& snapshot, float progress)
{
    constexpr int kStrips = 10;
    const float left = 1 - std::sin(progress * kHalfTurn / 2);
    // At the end the tangent below would be 0 and the slant infinite.
    if (left <= 0)
        return;
    // The slant grows from about 0 as the strips fade: at progress 1/3, `left` is 0.5, the angle
    // 45 degrees and the slant 1.
    const float slant = 1 / std::tan(left * kHalfTurn / 2);
    for (int strip = 0; strip < kStrips; ++strip) {
        const float top = static_cast<float>(strip) / kStrips;
        const float bottom = static_cast<float>(strip + 1) / kStrips;
        // Shifts x by the slant times the distance from the strip's middle line, so each strip
        // tilts about its own middle.
        const QZMATRIX3 shear{1, 0, 0, slant, 1, 0, -slant * snapshot.height * (top + bottom) / 2, 0, 1};
        snapshot.drawInPlace({0, top, 1, bottom}, left, &shear);
    }
}

void drawSector(const Snapshot& snapshot, float progress)
{
    constexpr int kDegreesPerStep = 10;
    // Room for the centre and at most 37 points on the rim, from -270 to 90 degrees in steps of
    // 10. A progress below 0 or above 1 must not get here.
    std::array<TCT1VERTEX, 2 + 360 / kDegreesPerStep> fan;
    size_t count = 0;
    const auto add = [&](float fromCentreX, float fromCentreY) {
        TCT1VERTEX& vertex = fan[count++];
        vertex.x = snapshot.width / 2 + fromCentreX;
        vertex.y = snapshot.height / 2 + fromCentreY;
        // Texture coordinates follow the position, so the picture stays still while the fan
        // closes.
        vertex.u = vertex.x / snapshot.width;
        vertex.v = vertex.y / snapshot.height;
    };
    add(0, 0);
    const float radius = std::hypot(snapshot.width, snapshot.height) / 2;
    // The fan starts at the top and loses its far end: at progress 0.25 it stops at -90 degrees,
    // which leaves the left half of the screen.
    const float lastDegree = 90 - 360 * std::sqrt(progress);
    for (float degree = -270; degree <= lastDegree; degree += kDegreesPerStep)
        add(radius * std::cos(degree * kHalfTurn / 180), -radius * std::sin(degree * kHalfTurn / 180));
    GetEngine()->GetRenderer()->DrawTriangleFan(snapshot.picture, std::span(fan).first(count));
}

/// By `eBattelStartAniType`.
constexpr void (*kCutOuts[])(const Snapshot&, float) = {drawFourCorners, drawSlidingHalves, drawZoom, drawBlinds,
                                                        drawSector};

} // namespace

void BattleTransition::BeginStartBattleAni(eBattelStartAniType type)
{
    // Frees the former snapshot, since a new one is captured only when none is held. In the
    // background the old one stays and nothing is captured.
    EndStartBattleAni();
    m_running = true;
    m_flashed = false;
    m_elapsed = 0;
    m_type = type;
    if (!m_picture && !IsInBackground())
        m_picture = GetEngine()->CaptureWorld();
}

void BattleTransition::EndStartBattleAni()
{
    // `m_running` stays set, so the next update past the duration tries again.
    if (IsInBackground())
        return;
    m_running = false;
    SetWorldBufferPicHandle(0);
}

void BattleTransition::UpdataStartBattleAni(int delta)
{
    if (!m_running)
        return;
    m_elapsed += delta;
    // Plays at most once per transition. One long step from before the first second to past the
    // duration skips it.
    if (m_hasFlash && !m_flashed && m_elapsed > kFlashTime && m_elapsed < m_duration) {
        m_flashed = true;
        battle_ground::playOnce(VARQ_UTILS::GetEffectPath(kFlashEffect), QZEL_BATTLE_HEIGHT,
                                BattleField::GetBattleCenter(), true);
    }
    if (m_elapsed > m_duration)
        EndStartBattleAni();
}

void BattleTransition::DrawStartBattleAniType(eBattelStartAniType type) const
{
    // Squared for a slow start: after 750 milliseconds the progress is 0.25.
    const float time = static_cast<float>(m_elapsed) / kMovingTime;
    drawCutOut(type, m_picture, time * time);
}

void BattleTransition::drawCutOut(eBattelStartAniType type, int picture, float progress) const
{
    if (!m_running || !picture || IsInBackground() || type < 0 || type >= std::ssize(kCutOuts))
        return;
    const Snapshot snapshot{picture, static_cast<float>(GetEngine()->GetScreenWidth()),
                            static_cast<float>(GetEngine()->GetScreenHeight())};
    // The cut-outs rely on this range, above all the sector with its square root and fixed array.
    kCutOuts[type](snapshot, progress > 0 ? std::min(progress, 1.0f) : 0);
}

void BattleTransition::SetWorldBufferPicHandle(int picture)
{
    // Setting the handle that is already held must not free it.
    if (Renderer* renderer = GetEngine()->GetRenderer(); renderer && m_picture && m_picture != picture)
        renderer->FreeRenderTarget(m_picture);
    m_picture = picture;
}
