/*
 * Turns the server's record of the player's role into the client's own form. mainCharacterOf
 * gathers the fields, looks up the school's name and the experience needed for the next level, and
 * converts the shape into a model id and a sex. The attributes go into a map by type, where those
 * sent as fractions are stored as whole hundredths.
 */
#include "game/role/data/main_character_data.h"

#include "config/role.h"
#include "game/role/data/attributes.h"
#include "protocol/common_records.h"

using namespace kestal::gsp;

namespace {

constexpr int kMale = 1;
constexpr int kFemale = 2;

int sexOf(int shape)
{
    // The last digit decides: 1 to 5 are male, 6 to 9 and 0 female. So 3 is male, while 17 and 10
    // are female.
    return shape % 10 >= 1 && shape % 10 <= 5 ? kMale : kFemale;
}

std::map<int, int> attributesOf(const RoleDetail& role)
{
    using A = attr::AttrType;
    // The four values that pass through hundredthsOf must be the same ones that travelsAsFraction
    // names for later updates, or an attribute would change its scale after the first refresh. A
    // fraction of 0.25 is stored as 25.
    return {
        {A::CONS, role.bfp.cons},
        {A::IQ, role.bfp.iq},
        {A::STR, role.bfp.str},
        {A::ENDU, role.bfp.endu},
        {A::AGI, role.bfp.agi},
        {A::HP, role.hp},
        {A::MP, role.mp},
        {A::ATTACK, role.attack},
        {A::DEFEND, role.defend},
        {A::HIT_RATE, role.hitrate},
        {A::DODGE_RATE, role.dodgerate},
        {A::SPEED, role.speed},
        {A::MAX_HP, role.maxhp},
        {A::MAX_MP, role.maxmp},
        {A::MAX_SP, role.maxsp},
        {A::SP, role.sp},
        {A::PHY_CRIT_PCT, hundredthsOf(role.phycritpct)},
        {A::ENERGY, role.energy},
        {A::PHFORCE, role.phforce},
        {A::LEVEL, soundLevel(role.level)},
        {A::POINT, role.point},
        {A::RENQI, role.renqi},
        {A::ENLIMIT, role.enlimit},
        {A::PFLIMIT, role.pflimit},
        {A::UP_LIMITED_HP, role.uplimitedhp},
        {A::REPUTATION, role.reputation},
        {A::MAGIC_ATTACK, role.magicattack},
        {A::MAGIC_DEF, role.magicdef},
        {A::SCHOOLFUND, role.schoolfund},
        {A::VIRTUE, role.virtue},
        {A::MAGIC_CRIT_PCT, hundredthsOf(role.magiccritpct)},
        {A::ACTIVITY, role.activity},
        {A::VIM, role.vim},
        {A::PET_XUEMAI, role.petxuemai},
        {A::SEAL_LEVEL, role.seallevel},
        {A::ANTI_SEAL_LEVEL, role.antiseallevel},
        {A::PHY_CRITC_LEVEL, role.phycritclevel},
        {A::MAGIC_CRITC_LEVEL, role.magiccritclevel},
        {A::ANTI_PHY_CRITC_LEVEL, role.antiphycritclevel},
        {A::ANTI_MAGIC_CRITC_LEVEL, role.antimagiccritclevel},
        {A::ACTIVENESS, role.activeness},
        {A::ACTIVESTAR, role.activestar},
        {A::QILIZHI, role.qilizhi},
        {A::QILIZHI_LIMIT, role.qilizhilimit},
        {A::HEAL_CRIT_PCT, hundredthsOf(role.healcritpct)},
        {A::HEAL_CRIT_LEVEL, role.healcritlevel},
        {A::ANTI_CRIT_LEVEL, role.anticritlevel},
        {A::ANTI_CRUELDEGREE, hundredthsOf(role.anticrueldegree)},
    };
}

} // namespace

int modelOfRoleShape(int shape)
{
    // Shape 3 becomes 1010103.
    if (shape <= 10)
        return shape + 1'010'100;
    // From 11 to 299 only the last two digits count, so 113 and 213 both become 2010113. From 300
    // on the shape is a model already and stays as it is.
    return shape > 299 ? shape : shape % 100 + 2'010'100;
}

int stMainCharacterData::GetValue(int attribute) const
{
    return valueOr(attributes, attribute);
}

stMainCharacterData mainCharacterOf(const RoleDetail& detail)
{
    // The initializers must keep the order in which the struct declares its fields. Race,
    // schoolSkill and EquipData aren't set here and keep their defaults.
    return {.roleid = detail.roleid,
            .strName = detail.rolename,
            .shape = modelOfRoleShape(detail.shape),
            .school = detail.school,
            .roleflag = detail.roleflag,
            .schoolName = role::GetSchoolInfoTableInstance().getRecorder(detail.school).name,
            .sex = sexOf(detail.shape),
            .attributes = attributesOf(detail),
            .TitleID = detail.titleid,
            .exp = detail.exp,
            .nexp = role::GetCResMoneyConfigTableInstance().getRecorder(detail.level).nextexp,
            .fightpet = detail.fightpet,
            .showpet = detail.showpet,
            .servantid = detail.servantid,
            .masterid = detail.masterid,
            .footprint = detail.footprint};
}
