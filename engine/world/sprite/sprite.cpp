/*
 * Joins the parts of a sprite: m_body holds the model and is drawn in the pose that m_actions
 * gives, m_mover walks, and m_effects are drawn behind and in front. Components, mounts and
 * heights come from the model, so SetModel has to precede them. A tick advances a teleport first,
 * then the walk, then the rest, and drawing and picking use the place and pose that result.
 */
#include "engine/world/sprite/sprite.h"

#include "base/log.h"
#include "base/utf8.h"
#include "engine/base/bounded.h"
#include "engine/base/milliseconds.h"
#include "engine/core/config_manager.h"
#include "engine/core/engine_base.h"
#include "engine/world/sprite/sprite_manager.h"

#include <utility>

namespace Lorivane {

Sprite::Sprite(EngineBase* engine, const std::wstring& modelName) : ISprite(engine)
{
    Sprite::SetModel(modelName);
}

Sprite::~Sprite()
{
    // While all else is still there: the listeners of dying effects may call the sprite.
    endLife();
    m_effects.clear();
}

// Looks

bool Sprite::SetModel(const std::wstring& name, bool)
{
    if (name == m_modelName)
        return true;
    // Only a sprite coming from no model gets its shadow switched on, so a later choice survives a
    // change from one model to another.
    if (m_modelName.empty())
        EnableShadow(true);
    m_modelName = name;
    m_actions.clear();
    SetRideName({}); // the mount was one of the components
    SpriteManager* models = GetEngineBase()->GetSpriteManager();
    XModel* model = models ? models->findModel(m_modelName) : nullptr;
    // A model that isn't found is logged, but the call still answers true. The body then has none,
    // which the methods below test for.
    if (!model && !m_modelName.empty())
        base::log(base::LogPriority::Warning, "main", "There is no sprite model " + base::toUtf8(m_modelName) + ".");
    m_body.setModel(model);
    return true;
}

bool Sprite::SetComponent(int layer, const std::wstring& name, QZCOLOR tint)
{
    if (!m_body.setComponent(layer, name, tint))
        return false;
    m_actions.prefetch();
    // Relies on setComponent having accepted the layer. On a mount layer an empty name takes the
    // mount away.
    if (m_body.model()->layers[layer].rideEnabled)
        SetRideName(name);
    return true;
}

void Sprite::SetRideName(const std::wstring& mount)
{
    if (mount.empty())
        m_mountHeight.reset();
    else
        m_mountHeight = m_body.model() ? m_body.model()->horseHeights(*GetEngineBase())[mount] : 0;
}

int Sprite::titleHeightAboveGround() const
{
    return (m_body.model() ? m_body.model()->titlePos : 0) + GetHorseHeight();
}

int Sprite::GetBubbleItemOffset() const
{
    // With a title position of 80, a mount of 30 and a title 12 high, this is 122 for a title
    // above and 110 for one below.
    return titleHeightAboveGround() + (isTitleAbove() ? GetTitleHeight() : 0);
}

CPOINT Sprite::GetEffectPos() const
{
    constexpr int kSaddleHeight = 25;

    if (!m_body.model())
        return {};
    // On a mount 40 high the effects sit 65 higher: 40 and the saddle's 25.
    return m_body.model()->effectPos - CPOINT(0, IsRiding() ? GetHorseHeight() + kSaddleHeight : 0);
}

// Actions

uint16_t Sprite::GetCurrentActionType() const
{
    const SpriteManager* models = GetEngineBase()->GetSpriteManager();
    return models ? models->actionTypes().GetActionType(m_actions.runningName()) : 0;
}

// Leaves `seconds` untouched when there is no such action. A time of 2500 gives 2.5.
bool Sprite::GetActionTimeByName(const std::wstring& name, float& seconds) const
{
    const NamedAction* action = m_body.findAction(name);
    if (action)
        seconds = action->second.GetTime() / 1000.0f;
    return action;
}

void Sprite::DumpAllActionNames(std::vector<std::wstring>& names) const
{
    names.clear();
    // The model came from the manager in SetModel, so the manager isn't tested again.
    if (m_body.model())
        names = GetEngineBase()->GetSpriteManager()->DumpAction(m_modelName);
}

// Moving

void Sprite::tick(int now, int delta)
{
    if (m_teleport)
        advanceTeleport(now);
    m_mover.tick(now, delta);
    // After the move: a runner's shadow would trail behind it.
    Update(delta);
}

void Sprite::TeleportWithBlur(const CPOINT& target, int duration, int fade)
{
    StopMove();
    m_trail.clear();
    m_teleport = {GetLocation(), target, GetEngineBase()->GetTick(), duration, fade};
}

void Sprite::advanceTeleport(int now)
{
    const Teleport teleport = *m_teleport;
    // In 64 bits, so that distance times time fits below. A start that lies ahead of `now` counts
    // as 0.
    const int64_t elapsed = std::max(elapsedBetween(teleport.start, now), 0);
    // From 100 to 300 with a duration of 400, the sprite is at 150 after 100. A duration of 0
    // never gets in here, so nothing is divided by it.
    if (elapsed < teleport.duration) {
        const auto between = [&](int from, int64_t to) {
            return toInt(from + (to - from) * elapsed / teleport.duration);
        };
        SetLocation({between(teleport.origin.x, teleport.target.x), between(teleport.origin.y, teleport.target.y)});
        return;
    }
    SetLocation(teleport.target);
    // The sprite waits at the target while its trail fades: with a duration of 400 and a fade of
    // 200, the end comes at the first tick past 600.
    if (elapsed - teleport.duration <= teleport.fade)
        return;
    // Reset before the app is told, so that a teleport it starts in reply isn't wiped out.
    m_teleport.reset();
    m_trail.clear();
    if (IApp* app = GetEngineBase()->GetApp())
        app->OnUpdateSpriteAction(this, QZUSAT_TELEPORTEND);
}

// Drawing and picking

void Sprite::RenderBeforeMid()
{
    if (IsVisiable() && m_alpha != 0)
        m_effects.drawBack();
}

void Sprite::RenderEntity(Canvas* canvas)
{
    if (m_alpha == 0)
        return;
    if (!m_onScreen && !m_modelName.empty())
        checkLocation();
    // Drawn ahead of the body, so that the trail lies beneath it.
    if (m_teleport && GetEngineBase()->GetConfigManager()->IsBlurForTeleport())
        drawTeleportTrail();
    m_body.draw(m_actions.pose(), GetLocation(), m_alpha, canvas);
    m_effects.drawFront();
}

void Sprite::drawTeleportTrail()
{
    constexpr float kStrength = 0.8f;

    const int now = GetEngineBase()->GetTick(), fade = m_teleport->fade;
    // Marks as old as the fade go first. With a fade of 0 that removes them all, so the division
    // below isn't reached.
    std::erase_if(m_trail, [&](const TrailMark& mark) { return elapsedBetween(mark.time, now) >= fade; });
    for (const TrailMark& mark : m_trail) {
        // The cube makes marks fade quickly: at half the fade and full alpha 255, 0.125 times 0.8
        // leaves 25.
        const float left = 1 - static_cast<float>(elapsedBetween(mark.time, now)) / fade;
        m_body.draw(m_actions.pose(), mark.location, static_cast<uint8_t>(m_alpha * left * left * left * kStrength),
                    nullptr);
    }
    // Added after the loop, as the body itself is about to be drawn at this place.
    m_trail.push_back({GetLocation(), now});
}

void Sprite::RenderSpriteOnly()
{
    // Kept within 0 and 1, since a larger share could carry the product past what eight bits hold.
    const float share = NormalizeParam(0.0f, GetEngineBase()->GetConfigManager()->GetMaskAlpha(), 1.0f);
    if (IsVisiable() && IsEntityVisible())
        m_body.draw(m_actions.pose(), GetLocation(), static_cast<uint8_t>(m_alpha * share), nullptr);
}

void Sprite::checkLocation()
{
    unsigned depth = 0;
    // The exchange stores the new state and returns the old one, so the app hears once when the
    // sprite leaves the map and not on each check.
    const bool wasOff = std::exchange(m_offTheMap, !GetEngineBase()->GetWaterDepth(GetLocation(), depth));
    if (IApp* app = m_offTheMap && !wasOff ? GetEngineBase()->GetApp() : nullptr)
        app->OnSpriteLocationError(this);
}

bool Sprite::TestPoint(CPOINT point, int tolerance, float alpha)
{
    // The title comes first and counts in either mouse test mode.
    if (TestTitleAlpha(point, tolerance))
        return true;
    if (isHitEverywhere())
        return !m_modelName.empty();
    // Turns the distance from the sprite into picture pixels: at world scale 1 and sprite scale 2,
    // a point 10 away is 5 away in the picture.
    const FPOINT inPicture = FPOINT(point - GetLocation()) * (GetEngineBase()->GetWorldScale() / m_scale);
    return m_body.isHit(m_actions.pose(), {toInt(inPicture.x), toInt(inPicture.y)}, tolerance, alpha);
}

bool Sprite::TestViewport(const CRECT& view) const
{
    if (view.PtInRect(GetLocation()))
        return true;
    const Pose pose = m_actions.pose();
    // Without an action there is no bounding box, and then the title isn't tried either.
    return pose.action && (IsRectCross(pose.action->second.GetBoundingBox(pose.direction) + GetLocation(), view) ||
                           IsRectCross(titleRect(), view));
}

} // namespace Lorivane
