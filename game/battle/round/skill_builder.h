#pragma once

#include "game/battle/round/skill.h"

struct lua_State;

/// How a demo is shown in the live battle. Those who are summoned join at once, and results may be moved to later
/// stage groups. Null for a demo that shows nothing: a failure has then been told, a round's end applied.
std::shared_ptr<CSkill> BuildSkill(const DemoPtr& demo);

/// For scripts: puts the skill of a copy of `demo`, or nil, on top of the stack, and answers its index.
int pushSkill(lua_State* state, const stBattleDemoScript& demo);

/// There, a blow, and back.
void BuildNormalAttackSkill(CSkill& skill, const DemoPtr& demo);

/// The stages that the tables give for the demo's skill.
void buildTableSkill(CSkill& skill, const DemoPtr& demo);
