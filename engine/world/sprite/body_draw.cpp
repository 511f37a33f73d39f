/*
 * Draws a posed body layer by layer and tests points against it. draw() may first swap the pose
 * for one whose pictures are there, then takes the filled layers in the action's order: a glow
 * behind the body comes before the other layers, one in front after them. Each layer's animation
 * is looked up through its slot, which remembers the last one, and its pieces go to
 * drawAniFrame(). isHit() uses the same order and frame numbers, so that a hit matches what is
 * drawn.
 */
#include "engine/world/sprite/body.h"

#include "engine/anim/ani_manager.h"
#include "engine/core/engine_base.h"
#include "engine/render/renderer.h"
#include "engine/world/sprite/ani_frame.h"

namespace Lorivane {
namespace {

constexpr float kGlowScale = 2;

bool showsAnything(const Pose& pose)
{
    // The later steps dereference the action without asking, so both public methods come through
    // here first. An action with no frames shows nothing.
    return pose.action && pose.frame < pose.action->second.GetFrameCount() &&
           pose.action->second.TestDir(pose.direction);
}

/// The frame's number within its animation.
int packFrame(const Pose& pose)
{
    const Action& action = pose.action->second;
    return action.IsInd() ? action.GetLineFrame(pose.frame) : pose.frame;
}

bool lacksPieces(const XAni& ani, const Pose& pose)
{
    // Ends at the first piece that doesn't exist, so a frame with no pieces at all lacks nothing.
    for (int piece = 0; const XAni::XPic* pic = ani.findPic(pose.direction, packFrame(pose), piece); ++piece)
        if (pic->handle() == 0)
            return true;
    return false;
}

/// Swells and fades.
float glowStrength(int now)
{
    constexpr float kFaintest = 0.1f, kStrongest = 0.5f;
    constexpr unsigned kPeriod = 800;

    // Unsigned, so a negative tick still gives a phase from 0 to 799. The strength climbs from 0.1
    // at phase 0 through 0.3 at 200 to 0.5 at 400, and is back at 0.3 at 600.
    const unsigned phase = static_cast<unsigned>(now) % kPeriod;
    return kFaintest + (kStrongest - kFaintest) * std::min(phase, kPeriod - phase) / (kPeriod / 2);
}

bool isGlowBehindBody(QZDIRECTION direction)
{
    // Depends on the numbering of the directions: those after QZDIR_BOTTOM count as turned away,
    // as does the top.
    return direction == QZDIR_TOP || direction > QZDIR_BOTTOM;
}

} // namespace

SpriteBody::Order SpriteBody::orderOf(const Pose& pose) const
{
    const Action& action = pose.action->second;
    // Keeps GetFrameOrder() within the fixed array when a model has more layers than that.
    const int places = std::min<int>(m_slots.size(), Action::kMostLayers);
    Order order;
    action.GetFrameOrder(pose.frame, pose.direction, order.layers.data(), places);
    // Packs the array in place, which works because the count never overtakes the place being
    // read. An order of 3, 1, 4 with layer 1 empty becomes 3, 4 and a count of 2.
    for (int place = 0; place < places; ++place)
        if (const int layer = order.layers[place]; isFilled(layer) && action.TestEquip(layer))
            order.layers[order.count++] = layer;
    return order;
}

ComponentAnimation& SpriteBody::animationOn(int layer, const Pose& pose)
{
    Slot& slot = m_slots[layer];
    const std::wstring& name = animationName(*pose.action, pose.frame);
    // The remembered animation is good only for the same name, which changes with the action and
    // may change with the frame.
    if (!slot.shown || slot.shown->name() != name)
        slot.shown = &slot.component->animation(name);
    return *slot.shown;
}

Pose SpriteBody::poseWhileLoading(const Pose& pose)
{
    bool waiting = false, incomplete = false;
    for (const int layer : orderOf(pose)) {
        const XHardRef<XAni> ani = animationOn(layer, pose).GetAni(true);
        waiting |= ani->state == XAni::PackLoading || ani->state == XAni::PackLoaded;
        incomplete |= ani->state == XAni::FirstPictureReady && lacksPieces(*ani, pose);
    }
    // Asked for in every such frame: the collector takes the pictures of a sprite that is long out of sight.
    if (waiting)
        prefetch(pose.action);
    // While a pack is still on its way the pose stays, and drawLayer() leaves out what isn't
    // ready. Only when all packs are there but pieces of this frame are missing do all layers
    // change together, so they can't show different frames.
    if (waiting || !incomplete)
        return pose;
    // The one picture that is sure to be there.
    return {pose.action, 0, static_cast<QZDIRECTION>(std::countr_zero(pose.action->second.GetDirMask())), true};
}

void SpriteBody::draw(Pose pose, CPOINT location, uint8_t alpha, Canvas* canvas)
{
    if (!showsAnything(pose))
        return;
    // Decided by the direction asked for, before the pose may be exchanged for another.
    const bool glowsBehind = isGlowBehindBody(pose.direction);
    if (pose.async)
        pose = poseWhileLoading(pose);

    // Worked out from the final pose, as the order depends on frame and direction.
    const Order order = orderOf(pose);
    std::optional<int> glowInFront;
    for (const int layer : order) {
        if (!m_model->layers[layer].effectEnabled)
            continue;
        if (glowsBehind)
            drawLayer(layer, pose, location, alpha, canvas);
        else
            glowInFront = layer;
    }
    for (const int layer : order)
        if (!m_model->layers[layer].effectEnabled)
            drawLayer(layer, pose, location, alpha, canvas);
    if (glowInFront)
        drawLayer(*glowInFront, pose, location, alpha, canvas);
}

void SpriteBody::drawLayer(int layer, const Pose& pose, CPOINT location, uint8_t alpha, Canvas* canvas)
{
    EngineBase& engine = *m_sprite.GetEngineBase();
    const XHardRef<XAni> ani = animationOn(layer, pose).GetAni(pose.async);
    if (!pose.async)
        engine.GetAniManager()->SyncLoadAni(ani);
    // Relies on the order of the states: any before this one has no picture to draw yet.
    if (ani->state < XAni::FirstPictureReady)
        return;

    const Slot& slot = m_slots[layer];
    const ModelLayer& kind = m_model->layers[layer];
    const float scale = m_sprite.GetScale();
    // Cut to a whole number, so a full 255 swings between 25 and 127.
    if (kind.effectEnabled)
        alpha = static_cast<uint8_t>(alpha * glowStrength(engine.GetTick()));
    // Layers with rideEnabled stay at the location while the others are raised by the horse's
    // height. That height is scaled here because the lift is in screen pixels.
    drawAniFrame(m_sprite, *ani,
                 {.direction = pose.direction,
                  .frame = packFrame(pose),
                  .location = location,
                  .onScreen = m_sprite.GetScreenCoord(),
                  .scale = kind.effectEnabled ? kGlowScale * scale : scale,
                  .lift = kind.rideEnabled ? 0 : m_sprite.GetHorseHeight() * scale,
                  .blend = kind.effectEnabled ? BLEND_ADD_ALPHA : BLEND_NORMAL,
                  .color = QZCOLOR().withAlpha(alpha),
                  .lastPieceColor = slot.dyed ? slot.color : slot.color.withAlpha(alpha),
                  .dyed = slot.dyed},
                 canvas);
}

bool SpriteBody::isHit(const Pose& pose, CPOINT point, int tolerance, float alpha)
{
    return showsAnything(pose) && std::ranges::any_of(orderOf(pose), [&](int layer) {
               // The glow is no part of the body and can't be hit.
               if (m_model->layers[layer].effectEnabled)
                   return false;
               const XHardRef<XAni> ani = animationOn(layer, pose).GetAni(false);
               // Undoes the raising instead of moving the picture: with a height of 40, a point at
               // y -60 is tested at y -20. No scale is needed, since the point is already in the
               // pictures' pixels.
               const CPOINT lift(0, m_model->layers[layer].rideEnabled ? 0 : m_sprite.GetHorseHeight());
               return ani->state >= XAni::FirstPictureReady &&
                      ani->TestPoint(pose.direction, packFrame(pose), point + lift, m_sprite.GetMouseTestMode(),
                                     m_sprite.GetEngineBase()->GetRenderer(), tolerance, alpha);
           });
}

} // namespace Lorivane
