// When a spell brings on its followers and its result.

#include "game/battle/demo/magic/normal_magic.h"

#include "config/texts.h"
#include "game/battle/battler/battler.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/demo/magic/staged_skills.h"
#include "game/battle/field/results.h"
#include "game/battle/field/world_effects.h"
#include "ui/tips/tips.h"

#include <utility>

void CBattleNormalMagic::Release()
{
    CBattleMagic::Release();
    battle_ground::remove(m_missile);
    for (const auto* illusions : {&m_swords, &m_shadows})
        for (const auto& illusion : *illusions)
            if (illusion)
                illusion->SetFadeOut();
}

void CBattleNormalMagic::SetMagicInfo(int magic)
{
    // An unknown id leaves the earlier info in place.
    if (const auto& row = magicRow(magic); row.id != XMLCONFIG::kNoId)
        m_info = {row.id,          row.basetype,      row.postype,    row.genemagictype,
                  row.genemagicid, row.genemagictime, row.geneeffect, row.geneeffecttime};
}

void CBattleNormalMagic::SetRelevantBattler()
{
    CBattleMagic::SetRelevantBattler();
    // A target that is to get a result waits for this magic. Otherwise its part is finished at
    // once, or the end of the demo would wait for it.
    if (m_target && m_info.bGenerateResult)
        m_target->setWaitingMagic(this);
    else
        SetTargetFinishResult();
    const bool isCast = operation() == eSkillOperate || operation() == eItemOperate || operation() == eEnvironmentDemo;
    // An ordinal chain with a single result has nobody left to pass on to, so the demo's flag is
    // raised now.
    if (isCast && m_info.eMagicGeneType == eMagicGeneOrdinal && m_results.size() == 1)
        GetBattleMagicControl()->SetFinished(true);
}

void CBattleNormalMagic::Execute()
{
    // Execute may come late, after a prelude of the caster. Only the first call counts, and Run
    // does nothing before it.
    if (std::exchange(m_started, true))
        return;
    setCountdowns();
    if (m_info.eMagicBaseType == eMagicBaseBegin && m_sender)
        begin();
    if (m_sender)
        stageSkill();
    showEffects();
}

// Sets the waits for the result and for the followers. The magic that opens the demo uses fixed
// waits chosen by skill. Others take the time from their row, except that a process magic whose
// skill strikes by illusions brings its followers on at once.
void CBattleNormalMagic::setCountdowns()
{
    constexpr int kCastingTime = 800;

    const int skill = GetMagicOperateID();
    m_resultIn = m_info.iGenerateResultTime;
    const bool opensDemo = GetBattleMagicControl()->GetMainBattleMagic() == this && m_casting &&
                           operation() != eRunawayOperate && operation() != eEnvironmentDemo;
    if (!opensDemo) {
        const bool atOnce = m_info.eMagicBaseType == eMagicBaseProcess && staged::strikesByIllusions(skill);
        m_followersIn = atOnce ? 0 : m_info.iGenerateMagicTime;
        return;
    }
    switch (skill) {
    case staged::kFromTheMiddle:
    case staged::kSwordSwarm:
    // No time is set for these: Run ends the wait when the caster stops acting or is gone.
    case staged::kSwordRounds: m_waitsForCaster = true; break;
    case staged::kLeapAcross: m_followersIn = 600; break;
    case staged::kCirclingSwords: m_followersIn = 3000; break;
    case staged::kCrossingShadows: m_followersIn = kCastingTime; break;
    default: m_followersIn = m_sender ? kCastingTime : skill == staged::kLeapingShadows ? 500 : 2000;
    }
}

void CBattleNormalMagic::begin()
{
    constexpr int kSwordAuraMagic = 17014;

    const int skill = GetMagicOperateID();
    if (operation() == eRunawayOperate)
        return m_sender->ActionRunaway();
    if (skill == staged::kCirclingSwords || skill == staged::kCrossingShadows || skill == staged::kLeapAcross)
        return;
    m_sender->PlayAction(eActionMagic1, 1, operation() == eSkillOperate);
    if (skill == 170101 || skill == 500026 || skill == 500105)
        m_sender->Play3DEffect(magicRow(kSwordAuraMagic).effectname);
}

void CBattleNormalMagic::Run(int, int delta)
{
    if (!m_started)
        return;
    fly(delta);
    // Negative means run out. A wait of 800 with a delta of 16 reaches 0 after 50 frames, drops to
    // -16 on the next and then stays there.
    if (m_followersIn >= 0)
        m_followersIn -= delta;
    if (m_resultIn >= 0)
        m_resultIn -= delta;
    if (m_waitsForCaster && !(m_sender && m_sender->isActing()))
        m_followersIn = -1;

    if (ReadyGenerateMagic())
        GenerateMagic();
    if (ReadyGeneResult())
        GenerateResult();
    // A target lost along the way can no longer finish by itself, so it counts as finished.
    if (!m_target)
        m_targetFinished = true;
}

void CBattleNormalMagic::fly(int delta)
{
    constexpr int kFlightTime = 1000;

    if (!m_missile)
        return;
    m_flown += delta;
    if (m_flown >= kFlightTime)
        return battle_ground::remove(m_missile);
    // The path is linear: at 250 of the 1000 the missile is a quarter of the way.
    const Lorivane::FPOINT at = Lorivane::Lerpf(m_missileFrom, m_missileTo, static_cast<float>(m_flown) / kFlightTime);
    m_missile->SetLocation({static_cast<int>(at.x), static_cast<int>(at.y)});
}

bool CBattleNormalMagic::hasFollowers() const
{
    return !m_hasSpawned && m_info.iGenerateMagicID != 0 && m_info.eMagicPosType >= eMagicPosStatic &&
           m_info.eMagicPosType <= eMagicPosMiddle;
}

bool CBattleNormalMagic::isSpent() const
{
    return m_started && !hasFollowers() && !hasResult() && m_targetFinished;
}

void CBattleNormalMagic::GenerateMagic()
{
    // Rows that name one another would go on for ever.
    constexpr int kMostMagics = 256;

    CBattleMagicControl& control = *GetBattleMagicControl();
    // Marked before launching, so a call that comes back in while a follower starts spawns nothing
    // more.
    if (std::exchange(m_hasSpawned, true))
        return;
    ActShenMuCi();
    const auto spawn = [&](std::span<const Results::value_type> results, size_t specialIndex) {
        // Launching a follower can end the demo. Release then drops the casting, and this check
        // stops the remaining spawns. The list size that bounds the chain counts spent magics as
        // well.
        if (!m_casting || control.GetBattleMagicListSize() >= kMostMagics)
            return;
        auto& next = control.make<CBattleNormalMagic>();
        // Results and info must be in place before launch, whose SetRelevantBattler and Execute
        // read them.
        handOn(next, results);
        next.SetMagicInfo(m_info.iGenerateMagicID);
        next.m_specialIndex = static_cast<uint8_t>(specialIndex);
        launch(next);
    };

    // A copy, because Release would empty m_results under the spans.
    const Results results = m_results;
    // With results A, B and C, the normal type gives one follower all three. The ordinal type
    // gives it B and C, and an ordinal follower then passes on C alone. The parallel type makes
    // three followers with one result each, numbered 1 to 3 if the skill strikes by illusions and
    // 0 otherwise.
    if (m_info.eMagicGeneType == eMagicGeneNormal)
        spawn(results, 0);
    else if (m_info.eMagicGeneType == eMagicGeneOrdinal && results.size() >= 2)
        spawn(std::span(results).subspan(1), 0);
    else if (m_info.eMagicGeneType == eMagicGeneParal)
        for (size_t place = 0; place < results.size(); ++place)
            spawn(std::span(results).subspan(place, 1),
                  staged::strikesByIllusions(GetMagicOperateID()) ? place + 1 : 0);
}

void CBattleNormalMagic::GenerateResult()
{
    constexpr int kHpText = 675, kMpText = 676;

    if (std::exchange(m_resultApplied, true))
        return;
    if (m_sender && GetMagicOperateID() == staged::kFromTheMiddle)
        m_sender->RunBack();
    // The shared pointer keeps the result alive if applying it releases this magic. A result
    // already marked through another magic that shares it is not applied again.
    const auto result = m_results.empty() ? nullptr : m_results.front();
    if (!result || result->bgeneresult)
        return SetTargetFinishResult();

    // A result of this kind only shows its HP and MP changes and applies its buffs. It is marked
    // here because it does not go through applyResult.
    if (result->eTargetResult & eBattleResultShowInfo) {
        result->bgeneresult = true;
        SetTargetFinishResult();
        ShowMessage(VARQ_UTILS::GETSTRING(kHpText) + std::to_wstring(result->HPChange) +
                    VARQ_UTILS::GETSTRING(kMpText) + std::to_wstring(result->MPChange));
        return applyBuffs(result->listBuff);
    }
    // Another magic may have come between since it was linked.
    m_target = firstTarget();
    m_targetFinished = !m_target;
    if (m_target)
        m_target->setWaitingMagic(this);
    explainMissedItem(*result);
    // A protector, a strike back or a returned hurt switches the aftermath from byCaller to
    // atOnce.
    const bool onlyTarget = result->ProtecterID == 0 && result->AttackBackEffect == 0 && result->ReturnHurtEffect == 0;
    applyResult(*result, attackerIndex(), onlyTarget ? Aftermath::byCaller : Aftermath::atOnce);
}
