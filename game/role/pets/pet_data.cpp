/*
 * Builds and updates the record of one pet from protocol data. The constructor and Refresh share
 * takeChanging; the constructor adds the fields that a refresh leaves alone and derives the look,
 * while Refresh adds values that it takes directly from the message. RefreshAttribute changes a
 * single value and keeps the fields outside the attribute map in step with it.
 */
#include "game/role/pets/pet_data.h"

#include "config/pet.h"
#include "config/rules/pets.h"

using namespace kestal::gsp;

namespace {

Attributes attributesOf(const Pet& pet)
{
    using A = AttrType;
    return {{A::LEVEL, pet.level},
            {A::HP, pet.hp},
            {A::MAX_HP, pet.maxhp},
            {A::MP, pet.mp},
            {A::MAX_MP, pet.maxmp},
            {A::ATTACK, pet.attack},
            {A::DEFEND, pet.defend},
            {A::SPEED, pet.speed},
            {A::MAGIC_ATTACK, pet.magicattack},
            {A::MAGIC_DEF, pet.magicdef},
            {A::CONS, pet.bfp.cons},
            {A::IQ, pet.bfp.iq},
            {A::STR, pet.bfp.str},
            {A::ENDU, pet.bfp.endu},
            {A::AGI, pet.bfp.agi},
            {A::POINT, pet.point},
            {A::PET_ATTACK_APT, pet.attackapt},
            {A::PET_DEFEND_APT, pet.defendapt},
            {A::PET_PHYFORCE_APT, pet.phyforceapt},
            {A::PET_MAGIC_APT, pet.magicapt},
            {A::PET_SPEED_APT, pet.speedapt},
            {A::PET_DODGE_APT, pet.dodgeapt},
            {A::PET_LIFE, pet.life},
            {A::PET_XUEMAI, pet.xuemai},
            {A::PET_GENGU, pet.gengu}};
}

int64_t experienceToLeave(int level)
{
    return pet::GetCPetNextExpTableInstance().getRecorder(level).exp;
}

/// The panels compute whole numbers from it.
float soundRate(float rate)
{
    constexpr float kLargest = 1e6f;
    // NaN is caught first because std::clamp would let it through: its comparisons with both
    // bounds are false. An infinite rate ends at the bound.
    return std::isnan(rate) ? 0 : std::clamp(rate, -kLargest, kLargest);
}

} // namespace

stMainPetData::stMainPetData(const Pet& pet)
    : viceid(pet.vicepetid), vicenum(pet.vicenum), scale(pet.scale), nextexp(experienceToLeave(pet.level)),
      bLock(pet.flag & Pet::FLAG_LOCK), bBind(pet.flag & Pet::FLAG_BIND), flag(pet.flag), timeout(pet.timeout),
      ownerid(pet.ownerid), ownername(pet.ownername), rank(pet.rank), skill_grid(pet.skill_grids), score(pet.petscore)
{
    takeChanging(pet);
    // The shape depends on viceid or baseid, and baseid is set only in takeChanging, so this call
    // must follow it.
    RefreshShape();
    SetPetColor(viceid, pet.petcolor);
}

void stMainPetData::takeChanging(const Pet& pet)
{
    key = pet.key;
    baseid = pet.id;
    name = pet.name;
    // Values are written one by one instead of replacing the map, so attributes that aren't in the
    // list, such as the PET_FIGHT_LEVEL that Refresh writes, survive.
    for (const auto& [attribute, value] : attributesOf(pet))
        attributes[attribute] = value;
    curexp = pet.exp;
    growrate = soundRate(pet.growrate);
    kind = static_cast<int8_t>(pet.kind);
    // This also sets the colour from the star's table row, not from the message.
    SetStar(pet.starid);
    practiseTimes = pet.practisetimes;
    zizhi = pet.zizhi;
    genguadd = pet.changegengu;
    skills = pet.skills;
    skillexpires = pet.skillexpires;
    footprint = pet.petfootid;
    awakestage = pet.awakestage;
    awakeskills = pet.awakeskills;
    fulldegree = pet.fulldegree;
    instable = pet.instable;
}

void stMainPetData::Refresh(const Pet& pet)
{
    takeChanging(pet);
    // These two aren't in attributesOf, so a pet that was only constructed doesn't have them in
    // its map yet.
    attributes[AttrType::PET_FIGHT_LEVEL] = pet.uselevel;
    attributes[AttrType::PET_FULLDEGREE] = pet.fulldegree;
    nextexp = pet.nexp;
    // The message's colour must come after takeChanging, where SetStar has just written the colour
    // of the star's row.
    colour = pet.colour;
}

void stMainPetData::RefreshAttribute(int attribute, float value)
{
    // The cases that return live only in their own field. LEVEL and PET_FULLDEGREE break instead,
    // so they reach the map as well: a LEVEL of 30 loads nextexp from row 30 and then stores 30 as
    // the attribute.
    switch (attribute) {
    case AttrType::EXP: curexp = truncated<int64_t>(value); return;
    case AttrType::PET_GROW_RATE: growrate = soundRate(value); return;
    case AttrType::PET_SCALE: scale = truncated<int8_t>(value); return;
    case AttrType::LEVEL: nextexp = experienceToLeave(truncated(value)); break;
    case AttrType::PET_FULLDEGREE: fulldegree = truncated(value); break;
    }
    attributes[attribute] = truncated(value);
}

void stMainPetData::SetStar(int star)
{
    starId = star;
    colour = pet::GetCPetstarsTableInstance().getRecorder(star).color;
}

void stMainPetData::RefreshShape()
{
    // An id without a row keeps the earlier shape.
    if (const auto& row = pet::GetCPetAttrTableInstance().getRecorder(GetShownID()); row.id != XMLCONFIG::kNoId)
        shape = row.modelid;
}

void stMainPetData::SetPetColor(int viceId, int flag)
{
    // A pet that isn't transformed loses its dye whatever the flag. A transformed one with another
    // flag than 1, or with an unknown row, keeps the tint it has.
    if (viceId == 0)
        petcolor = rules::kNoDye;
    else if (flag == 1 && pet::GetCPetAttrTableInstance().getRecorder(viceId).id != XMLCONFIG::kNoId)
        petcolor = rules::petTint(viceId);
}

std::wstring stMainPetData::GetPetNameTextColour() const
{
    return rules::petNameMarkup(colour);
}
