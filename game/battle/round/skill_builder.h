#pragma once

#include "game/battle/round/skill.h"

/// How a demo is shown in the live battle. Those who are summoned join at once, and results may be moved to later
/// stage groups. Null for a demo that shows nothing: a failure has then been told, a round's end applied.
std::shared_ptr<CSkill> BuildSkill(const DemoPtr& demo);

/// For scripts; a demo that shows nothing gives a skill without stages.
CSkill buildSkillOfCopy(const stBattleDemoScript& demo);

/// There, a blow, and back.
void BuildNormalAttackSkill(CSkill& skill, const DemoPtr& demo);

/// The stages that the tables give for the demo's skill.
void buildTableSkill(CSkill& skill, const DemoPtr& demo);
