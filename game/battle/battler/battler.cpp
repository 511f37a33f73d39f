// How a battler is made from its record.

#include "game/battle/battler/battler.h"

#include "config/npc.h"
#include "config/pet.h"
#include "config/rules/looks.h"
#include "config/rules/text_fields.h"
#include "game/battle/battler/illusion.h"
#include "game/battle/battler/straight_way.h"
#include "game/battle/field/field.h"

#include <algorithm>

namespace {

constexpr int kDeadAtEntryBuff = 500033;
constexpr int kGhostAtEntryBuff = 500080;

/// Small numbers are roles' shapes, which have models of their own for battles.
int battleModelOf(int shape)
{
    // Shape 3 becomes 1010103 and 215 becomes 2010115; zero, negatives and anything from 300 up
    // pass unchanged.
    if (shape >= 1 && shape <= 10)
        return shape + 1010100;
    return shape >= 11 && shape <= 299 ? shape % 100 + 2010100 : shape;
}

// The order of the tests decides: a pet takes its grade's colour even with the flag set, and for
// the others the flag outranks the type.
uint32_t nameColourOf(const stBattlerData& data)
{
    constexpr int kMagentaFlag = 1;
    constexpr uint32_t kMagenta = 0xFFFF00FF, kOfCharacters = 0xFF00FF42, kOfMonsters = 0xFFF4B37B;

    if (data.eBattlerType == eBattlerPet)
        return rules::tintOf(GetPetColour(data.subtype));
    if (data.flags & kMagentaFlag)
        return kMagenta;
    if (data.eBattlerType == eBattlerCharacter)
        return kOfCharacters;
    return data.colorInx != 0 ? rules::tintOf(GetPetColour(data.colorInx)) : kOfMonsters;
}

} // namespace

uint32_t GetPetColour(int grade)
{
    const auto& row = kestal::gsp::pet::GetCPetXueMaiConfigTableInstance().getRecorder(grade);
    return row.id == XMLCONFIG::kNoId ? 0xFFFFFFFF : rules::colourIn(row.colourrgb);
}

CBattler::CBattler(BattleField& field) : CComponentsObject(eSceneBattler), m_field(field) {}

void CBattler::leaveField()
{
    endLife();
    m_gone = true;
    m_hasPlace = false;
    // These are held weakly, so an afterimage may have ended already.
    for (const auto& afterimage : m_afterimages)
        if (afterimage)
            afterimage->SetDisappear();
    m_listeners.clear();
    ResetBattleMagicInfo();
    ClearHpEffect();
    SetVisible(false);
    RemoveHpBar();
    ReleaseNameTexture();
    DeleteSpriteModel();
}

bool CBattler::SetAttribute(const stBattlerData& data)
{
    // Refused before anything changes, so a battler given a wrong type keeps its former record,
    // buffs and bar.
    if (data.eBattlerType < eBattlerCharacter || data.eBattlerType > eBattlerCreeps)
        return false;
    // The loop relies on RemoveBattleBuff taking the entry out of m_buffs; a call that left the
    // list as it was would repeat forever.
    while (!m_buffs.empty())
        RemoveBattleBuff(m_buffs.back().buffid);
    // Comes before makeModel, because SetCreeps may write the level onto the same bar.
    RemoveHpBar();

    m_data = data;
    m_data.iShapeID = battleModelOf(m_data.iShapeID);
    m_data.MaxHp = std::max(m_data.MaxHp, 0);
    // A monster's record carries its level in UpLimitHp, so it is read before the next statement
    // overwrites that field: UpLimitHp 30 with MaxHp 500 ends as level 30 and limit 500.
    if (m_data.eBattlerType == eBattlerCreeps)
        m_data.level = m_data.UpLimitHp;
    m_data.UpLimitHp = m_data.eBattlerType == eBattlerCharacter ? std::max(m_data.UpLimitHp, 0) : m_data.MaxHp;
    // Nobody is drawn fighting on a mount, and its rider would hover.
    if (!isWatcher())
        for (const char mount : {eSpriteHorse, eSpriteHorseColor})
            m_data.components.erase(mount);
    m_gone = m_vanishing = m_flownOut = m_ghost = m_dying = m_willRise = false;
    SetID(m_data.BattlerDataID);
    SetNameColour(nameColourOf(m_data));
    if (!makeModel())
        return false;

    UpdateSpriteComponent(m_data.components);
    dye();
    LoadMoreHitActionMap();
    // Follows makeModel, which may have set a name from the tables: a name in the record wins, and
    // an empty one leaves the other in place.
    if (!m_data.strName.empty())
        m_shownName = m_data.strName;
    m_badge = m_data.bGM != 0 ? CharacterPicture::named(L"/image/title/GM.tga") : CharacterPicture();
    UpdatNameTexture(true);
    UpdataTitleTexture();
    SetFootprint(m_data.footprint);

    // Read after makeModel, since SetCreeps scales the model by its body type and that scale has
    // to count as the normal one.
    m_baseScale = GetSprite() ? GetScale() : 1;
    ResetSpeed();
    SetMoveMask(eMoveMaskNull);
    if (GetSprite())
        GetSprite()->SetMouseTestMode(kTouchedWithinOutline);
    SetDefaultAction(isWatcher() ? eActionStand : eActionBattleStand);
    SetBattleLocation();
    SetBattleDirection();
    // A friendly battler gets a bar regardless. Others need showhpbar from the monster table, and
    // enemies go without one in a PVP battle.
    if (isFriendly() || (m_showsHpBar && !(isEnemy() && m_field.IsInPVPBattle())))
        AddHpBar();
    // Comes after the default stand is set, so that a battler dead at entry can replace it with
    // the dying pose.
    takeEntryBuffs();
    return true;
}

bool CBattler::makeModel()
{
    // Cleared here because SetCharacter and SetPet leave them alone; a former monster's values
    // would otherwise survive a new record.
    m_showsHpBar = m_catchable = false;
    switch (m_data.eBattlerType) {
    case eBattlerPet: return SetPet(m_data.BattlerDataID, m_data.iShapeID);
    case eBattlerCreeps: return SetCreeps(m_data.BattlerDataID, m_data.iShapeID);
    default: return SetCharacter(m_data.BattlerDataID, m_data.iShapeID, m_data.components);
    }
}

void CBattler::dye()
{
    if (m_data.eBattlerType == eBattlerPet)
        return SetPetColor(m_data.petColorFlag == 1 ? rules::petTint(m_data.iShapeID) : rules::kNoDye);
    SetHairColor(rules::dyeTint(m_data.hairColor));
    SetClothesColor(rules::dyeTint(m_data.clothesColor));
    if (m_data.weaponColor != 0)
        SetWeaponColor(rules::tintOf(m_data.weaponColor));
}

void CBattler::takeEntryBuffs()
{
    for (const auto& [id, value] : m_data.buffdata)
        AddBattleBuff(id, value);
    // Read back from the buffs just added, so the loop must run first. Either state lays the
    // battler down, holding the last frame of dying.
    m_dying = IsSetBattleBuff(kDeadAtEntryBuff);
    m_ghost = IsSetBattleBuff(kGhostAtEntryBuff);
    if (m_dying || m_ghost)
        SetDefaultAction(eActionDying, true);
    if (!m_buffs.empty())
        m_field.EventBattlerBuffChange(GetBattleID());
}

bool CBattler::SetCharacter(int64_t, int shape, const ComponentMap&)
{
    // A model that exists already is kept, so the shape counts here only for a battler without
    // one.
    if (!GetSprite())
        NewSpriteModel(shape, false);
    return true;
}

bool CBattler::SetPet(int64_t id, int shape)
{
    const auto& row = kestal::gsp::pet::GetCPetAttrTableInstance().getRecorder(static_cast<int>(id));
    // An unknown pet still counts as success but gets no new model, so SetAttribute goes on and
    // has to test GetSprite() before using it.
    if (row.id == XMLCONFIG::kNoId)
        return true;
    DeleteSpriteModel();
    // Shape 0 stands for the table's model. The choice is written back, so that GetShapeID and the
    // tint chosen in dye() go by the model really shown.
    m_data.iShapeID = shape != 0 ? shape : row.modelid;
    NewSpriteModel(m_data.iShapeID, false);
    m_shownName = row.name;
    return true;
}

bool CBattler::SetCreeps(int64_t id, int shape)
{
    constexpr int kCompanion = 5, kLastGradeBeforeSoaring = 8;

    DeleteSpriteModel();
    const auto& row = kestal::gsp::npc::GetCMonsterConfigTableInstance().getRecorder(static_cast<int>(id));
    m_showsHpBar = row.showhpbar != 0;
    m_catchable = row.becatch != 0;
    m_shownName = row.name;
    m_data.iShapeID = shape != 0 ? shape : row.modelID;
    // From grade 9 on, a companion takes its soared name if the table has a row for it; otherwise
    // the monster's ordinary name stays. A name in the record still replaces either in
    // SetAttribute.
    if (m_data.subtype == kCompanion && m_data.colorInx > kLastGradeBeforeSoaring) {
        const auto& soared = kestal::gsp::npc::GetCXiakesoarNameConfigTableInstance().getRecorder(static_cast<int>(id));
        if (soared.id != XMLCONFIG::kNoId)
            m_shownName = soared.soarname;
    }
    NewSpriteModel(m_data.iShapeID, false);
    // The level is the one that SetAttribute moved out of UpLimitHp before it called makeModel.
    if (m_data.eBattlerType == eBattlerCreeps && m_showsHpBar && row.showlevel != 0)
        AddLevelText(m_data.level);
    SetScale(rules::bodyScale(row.bodytype));
    return true;
}

void CBattler::ChangeSpriteModel(int shape)
{
    CComponentsObject::ChangeSpriteModel(shape);
    // Loaded anew because the hit counts belong to the model's actions, as after makeModel in
    // SetAttribute.
    LoadMoreHitActionMap();
    // The new model begins in the peaceful stand.
    if (IsGeneralDie())
        SetDefaultAction(eActionDying, true);
    else if (!isWatcher())
        SetDefaultAction(eActionBattleStand);
}

CBattler* CBattler::pet() const
{
    // The battle index is turned into a pet's place only for a character on one of the two sides.
    // Whoever stands there is checked as well, since that place may be empty or hold a battler of
    // another type.
    const bool mayHaveOne = GetBattlerType() == eBattlerCharacter && (isFriendly() || isEnemy());
    CBattler* behind = mayHaveOne ? m_field.FindBattlerByID(battle_index::petOf(GetBattleID())) : nullptr;
    return behind && behind->GetBattlerType() == eBattlerPet ? behind : nullptr;
}

bool CBattler::isOwnCharacter() const
{
    return m_field.mainCharacter() == this;
}

bool CBattler::isOwnPet() const
{
    return m_field.mainPet() == this;
}

int CBattler::headHeight() const
{
    constexpr int kUsualHeight = 120;

    const int offset = GetSprite() ? GetSprite()->GetBubbleItemOffset() : 0;
    // An offset of 0 counts as not given, so such a model is treated like a missing one and gets
    // 120.
    return offset != 0 ? offset : kUsualHeight;
}
