/*
 * Translates the battle messages into the structures that the field and the script player use.
 * Battler indices are turned by the field into the client's numbering on the way, and attributes
 * that come as fractions become whole numbers. The functions build new values and leave the battle
 * itself unchanged, so a caller can decode first and then decide what to do with the result.
 */
#include "game/battle/round/decoding.h"

#include "game/battle/field/field.h"
#include "game/role/data/attributes.h"

using namespace kestal::gsp::battle;

namespace {

using Result = stBattleDemoResult;

/// By kind, from 1.
constexpr int Result::*kResultFields[] = {
    &Result::HPChange,        &Result::MPChange,         &Result::SPChange,         &Result::MaxHPChange,
    &Result::eTargetResult,   &Result::ReturnHurtEffect, &Result::AttackBackEffect, &Result::StealHPEffect,
    &Result::eAttackerResult, &Result::ProtecterID,      &Result::ProtectHPChange,  &Result::eProtecterResult,
    &Result::AssisterID,      &Result::StealMPEffect,    &Result::ReturnHurtMaxHP,  &Result::ProtectMaxHPChange};
// Counted from 1 as well. The position of an entry is its kind, so a new one belongs at the end.
constexpr int Result::*kExtraFields[] = {&Result::effectKey, &Result::stageGroup};

// Kind 1 sets the first field of the table. With the 16 result fields, kind 16 sets the last, and
// 0 or 17 is ignored, so an unknown kind does no harm to its neighbours.
void setField(Result& result, std::span<int Result::*const> fields, int kind, int value)
{
    if (kind >= 1 && kind <= std::ssize(fields))
        result.*fields[kind - 1] = value;
}

std::list<stBattleBuffResult> buffsOf(const auto& sent, const BattleField& field)
{
    std::list<stBattleBuffResult> buffs;
    for (const DemoBuff& buff : sent)
        buffs.push_back({field.turned(buff.battleid), buff.buffid, buff.buffdata});
    return buffs;
}

Result resultOf(const NewDemoResult& sent, const BattleField& field)
{
    Result result;
    // Stored as sent for now and turned together with the other indices at the end.
    result.TargetID = sent.targetid;
    for (const auto& [kind, value] : sent.resultmap)
        setField(result, kResultFields, kind, value);
    for (const auto& [kind, extra] : sent.extraresults)
        setField(result, kExtraFields, kind, extra.data);
    result.listBuff = buffsOf(sent.buffs, field);
    // Must follow the loop over resultmap, which can set the protector and the assister. Turned
    // earlier, these two would be overwritten with indices in the sent numbering.
    for (int* index : {&result.TargetID, &result.ProtecterID, &result.AssisterID})
        field.SCBattleIDChange(*index);
    return result;
}

} // namespace

stBattlerData fighterOf(const FighterInfo& sent, const BattleField& field)
{
    // Takes the five attributes by position, so their order must match the message.
    const auto& [maxHp, hpLimit, hp, shape, colourAndSubtype] = sent.fighterattrs;
    stBattlerData data;
    data.iBattleID = field.turned(sent.battleid);
    data.eBattlerType = sent.fightertype;
    data.BattlerDataID = sent.dataid;
    data.strName = sent.name;
    data.strTitle = sent.title;
    data.TitleID = sent.titleid;
    data.flags = sent.nameflag;
    data.bGM = sent.isgm;
    data.MaxHp = maxHp;
    data.UpLimitHp = hpLimit;
    data.Hp = hp;
    data.iShapeID = shape;
    // Two values share one number: the lower 16 bits hold the subtype, the upper 16 the colour.
    // For 0x00030007 the subtype is 7 and the colour index 3.
    data.subtype = static_cast<uint16_t>(colourAndSubtype);
    data.colorInx = static_cast<uint16_t>(colourAndSubtype >> 16);
    data.components.insert(sent.components.begin(), sent.components.end());
    data.buffdata = sent.buffs;
    data.footprint = sent.footprint;
    data.hairColor = sent.haircolor;
    data.clothesColor = sent.clothescolor;
    data.weaponColor = static_cast<uint32_t>(sent.weaponcolor);
    data.petColorFlag = sent.petcolor;
    return data;
}

stBattleDemoScript demoOf(const NewResultItem& sent, const BattleField& field)
{
    const DemoExecute& casting = sent.execute;
    stBattleDemoScript demo;
    // Only the attacker and the battlers in the buffs are indices and get turned. The costs and
    // ids pass through as sent.
    demo.stMagicCasting = {.AttackerID = field.turned(casting.attackerid),
                           .HPConsume = casting.hpconsume,
                           .MPConsume = casting.mpconsume,
                           .SPConsume = casting.spconsume,
                           .eBattleOperate = casting.operatetype,
                           .OperatorID = casting.operateid,
                           .msgid = casting.msgid,
                           .listBuff = buffsOf(casting.buffs, field)};
    for (const NewDemoResult& result : sent.demoresults)
        demo.listResult.push_back(resultOf(result, field));
    // Fighters that join through this result are decoded like those of SSendAddFighters, but they
    // travel with the script and are not queued here.
    for (const FighterInfo& fighter : sent.newfighters)
        demo.listBattler.push_back(fighterOf(fighter, field));
    demo.roleAttributes = wholeAttributes(sent.roleattrs);
    demo.petAttributes = wholeAttributes(sent.petattrs);
    return demo;
}

stBattleAIAction aiActionOf(const AIAction& sent, const BattleField& field)
{
    return {sent.demoindex, field.turned(sent.executetime), field.turned(sent.battlerid), sent.aiactionid};
}

std::map<int, int> aiActionsOf(const std::map<int, int>& sent, const BattleField& field)
{
    std::map<int, int> actions;
    // Only the key is a battler's index. The action's id stays as it is.
    for (const auto& [index, action] : sent)
        actions[field.turned(index)] = action;
    return actions;
}

std::map<int, int> wholeAttributes(const std::map<int, float>& sent)
{
    Attributes attributes;
    // The values arrive as floats, while the client keeps whole numbers. Attributes that were not
    // sent are absent from the result, not zero.
    for (const auto& [attribute, value] : sent)
        attributes[attribute] = truncated(value);
    return attributes;
}
