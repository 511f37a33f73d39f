/*
 * Sets up a character from the server's data and its configuration row, and tells what a player
 * may do with it. SetAttribute can run again on the same object, so it also undoes a departure
 * that had begun. It settles name, model, direction and place in that order, then starts any walk.
 * Later changes of shape write to m_data, from which GetShapeID and GetName read, with the row as
 * their fallback.
 */
#include "game/scene/objects/npcs/npc.h"

#include "base/random.h"
#include "config/rules/looks.h"
#include "engine/base/milliseconds.h"
#include "game/scene/game_scene.h"
#include "game/scene/objects/npcs/habits.h"
#include "game/scene/scene.h"

#include <algorithm>

using namespace Lorivane;

namespace {

constexpr int kVisitedTypes[] = {1, 2, 3, 4, 7, 8, 12, 16};
constexpr int kTriggerTypes[] = {19, 23, 24};
constexpr int kNpcsThatKeepTheCursor[] = {10880, 10893};
constexpr int kNpcWithoutHighlight = 10893;
/// The `dir` of a shape that has only one.
constexpr int kOneDirection = 1;
constexpr float kProcessionSpeed = 0.07f;

bool isAmong(int value, const auto& values)
{
    return std::ranges::find(values, value) != std::end(values);
}

} // namespace

CNpc::CNpc() : CComponentsObject(eSceneNpc), m_lastRemark(GetMilliSeconds()) {}

// Takes back what this NPC brought to the scene: the procession's effect, which SetAttribute
// added, or the bonfire's effect on characters. The scene may already be gone.
CNpc::~CNpc()
{
    const auto scene = GetScene();
    if (scene && isInProcession())
        scene->RemoveHuaJiaoXunYouEffect();
    if (scene && m_data.NpcBaseID == kBonfire)
        scene->RemoveCharacterGouHuoEffect();
}

bool CNpc::SetAttribute(const stNpcData* data)
{
    if (!data)
        return false;
    // Has to be read before m_data and m_config are overwritten, because GetName draws on both.
    const std::wstring nameBefore = GetName();
    m_data = *data;
    m_config = kestal::gsp::npc::GetCNPCConfigTableInstance().getRecorder(m_data.NpcBaseID);
    SetID(m_data.NpcID);
    if (m_config.id == XMLCONFIG::kNoId)
        return false;
    UpdatNameTexture(GetName() != nameBefore);
    InitNameAndTitleColor();
    writeFootTitle();
    m_remarks = remarksOf(m_data.NpcBaseID);

    // One that was leaving has come back.
    m_leaveCountdown = -1;
    if (std::exchange(m_isFading, false))
        SetAlpha(255);
    SetInHighLevel(m_data.bHighlevel);
    ChangeSpriteModel(GetShapeID());
    // Comes after the change of model, since chooseDirection asks the sprite whether it has only
    // four directions.
    SetDirection(chooseDirection());
    // CanBeTriggered gives -1 for all but the trigger types, so those aren't highlighted.
    SetHighlightEnable(m_data.NpcBaseID != kNpcWithoutHighlight && CanBeTriggered() < 0);
    SetScale(rules::bodyScale(m_config.bodytype));
    SetLogicLocation(m_data.ptPos);
    if (isInProcession()) {
        setMoveSpeed(kProcessionSpeed);
        SetDirection(QZDIR_BOTTOMRIGHT);
        GetScene()->AddHuaJiaoXunYouEffect();
    }
    if (m_data.ptTargetPos != CPOINT()) {
        // A speed from the server replaces the procession's. It is given per second and set per
        // millisecond: 70 becomes 0.07.
        if (m_data.moveSpeed > 0)
            setMoveSpeed(m_data.moveSpeed / 1000.0f);
        MoveTo(m_data.ptTargetPos);
    }
    SetHeadTitle(m_config.headtitle);
    return true;
}

// Goes from the strictest case to the loosest: a shape with one direction, a sprite that isn't
// limited to four, then the diagonals, where the server's direction comes before the configured
// one and chance comes last.
QZDIRECTION CNpc::chooseDirection()
{
    if (kestal::gsp::npc::GetCNpcShapeTableInstance().getRecorder(GetShapeID()).dir == kOneDirection)
        return QZDIR_BOTTOM;
    if (!GetSprite() || !GetSprite()->IsOnly4Dir()) {
        if (m_data.dir == 0)
            m_data.dir = QZDIR_BOTTOM;
        return static_cast<QZDIRECTION>(m_data.dir);
    }

    // Straight down is no diagonal, so the nearest one to the right stands in for it.
    if (alwaysFacesRight(GetShapeID()) || m_data.dir == QZDIR_BOTTOM)
        return QZDIR_BOTTOMRIGHT;
    if (m_data.dir != 0)
        return static_cast<QZDIRECTION>(m_data.dir);
    const int configured = GetScene()->GetClientConfigNpcDirByBaseID(m_data.NpcBaseID);
    // Only odd directions are taken from the configuration. A negative number fails as well, since
    // its remainder is never 1.
    if (configured % 2 == 1 && configured < kDirectionCount)
        return static_cast<QZDIRECTION>(configured);
    return base::randomBelow(2) ? QZDIR_BOTTOMRIGHT : QZDIR_BOTTOMLEFT;
}

void CNpc::SetInHighLevel(bool highLevel)
{
    m_data.bHighlevel = highLevel;
    CSceneObject::SetInHighLevel(highLevel);
}

// For shape 0 the name is emptied, which makes GetName fall back to the row's. The name changes
// even when the shape has no row or there is no sprite yet.
void CNpc::ChangeCharacterModle(int shape, const std::wstring& name, int, int, int)
{
    m_data.ShapeID = shape != 0 ? shape : m_config.modelID;
    m_data.strName = shape != 0 ? name : std::wstring();
    UpdatNameTexture(true);
    writeFootTitle();

    const auto& row = kestal::gsp::npc::GetCNpcShapeTableInstance().getRecorder(m_data.ShapeID);
    if (row.id == XMLCONFIG::kNoId || !GetSprite())
        return;
    // The sprite gets its new model directly, without ChangeSpriteModel, so m_modelId has to be
    // set by hand to stay in step with it.
    m_modelId = m_data.ShapeID;
    GetSprite()->SetModel(row.shape);
    GetSprite()->SetOnly4Dir(row.dir == looks::kFourDirections);
    SetComponent(looks::kBody, looks::kBaseComponents[looks::kBody]);
    SetDefaultAction(eActionStand);
}

void CNpc::SetShouXiNewShapeAndName(int shape, const std::wstring& name, const ComponentMap& components)
{
    // -1 stands for a vacant place: the NPC returns to the model and name of its row.
    const bool isVacant = shape == -1;
    m_data.ShapeID = isVacant ? m_config.modelID : shape;
    // The order matters. ShapeID is set already because ChangeSpriteModel compares the new model
    // with GetShapeID, and it may put on again all that is recorded. Undressing first keeps the
    // predecessor's equipment off the new figure.
    ClearShouXiSpriteComponent();
    ChangeSpriteModel(m_data.ShapeID);
    UpdateSpriteComponent(components);
    SetDefaultAction(eActionStand);

    if (const std::wstring& newName = isVacant ? m_config.name : name; newName != m_data.strName) {
        m_data.strName = newName;
        UpdatNameTexture(true);
        writeFootTitle();
    }
}

// Looks 1 to 3 away from where it stands, so that several visitors don't all head for one spot.
CPOINT CNpc::GetRandomVisitPosition() const
{
    return CGameScene::GetNearByPosPreferY(GetLogicLocation(), 1 + base::randomBelow(3), IsInHighLevel());
}

bool CNpc::CanBeVisited() const
{
    return !IsLeaving() && m_data.NpcBaseID != kBonfire && isAmong(m_config.npctype, kVisitedTypes);
}

bool CNpc::CanBeAttack() const
{
    return !IsLeaving() && (m_config.npctype == kMonster || m_config.npctype == kTalkingMonster);
}

// One that kneels can be picked up only while it stands, and one that fades only until the fading
// begins. A gathering point decides for itself through CanFossick, which is false in this class.
bool CNpc::CanPickedUp() const
{
    switch (m_config.npctype) {
    case kKneelingPickUp: return m_action == eActionStand;
    case kGathered: return CanFossick();
    case kFadingPickUp: return !m_isFading;
    default: return false;
    }
}

// Gives the type itself, 19, 23 or 24, so a caller can tell the kinds of trigger apart; -1 means
// none.
int CNpc::CanBeTriggered() const
{
    return isAmong(m_config.npctype, kTriggerTypes) ? m_config.npctype : -1;
}

bool CNpc::OnSetCursor()
{
    return CSceneObject::OnSetCursor() || isAmong(m_data.NpcBaseID, kNpcsThatKeepTheCursor);
}
