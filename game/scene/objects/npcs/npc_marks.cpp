// What shows over and under an NPC.

#include "config/rules/looks.h"
#include "config/rules/text_fields.h"
#include "config/texts.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/objects/surroundings.h"

using namespace Lorivane;

namespace {

/// From `eNpcFirstQuestMark` on.
constexpr int kQuestMarks[] = {10149, 10147, 10148, 10151, 10150};
constexpr int kVisitEffect = 10300;
constexpr int kFireEffect = 10035;
// How much higher a quest mark sits when there is a head title below it.
constexpr int kHeadTitleHeight = 30;

/// For the few whose models are unusually tall or low.
int questMarkDrop(int baseId)
{
    // Negative lifts the mark, positive lowers it.
    if (baseId == 10565)
        return -30;
    return baseId >= 10858 && baseId <= 10860 ? 60 : 0;
}

LabelColours coloursIn(const std::wstring& text, const std::wstring& shadow)
{
    return {rules::tintOf(rules::colourIn(text)), rules::tintOf(rules::colourIn(shadow))};
}

} // namespace

void CNpc::SetQuestState(enumNpcQuestState state, bool hides)
{
    // Kept even when the state shows nothing and the method returns early.
    m_data.dQuestState = state;
    // Must precede the new mark: once m_questMark is overwritten, the old effect could no longer
    // be removed.
    detachEffect(m_questMark);
    // With `hide` 1 an NPC without a quest is hidden in any case, with a higher value only if the
    // caller asks for it, and with 0 not at all.
    if (state == eNpcNoQuest && (m_config.hide == 1 || (m_config.hide > 1 && hides)))
        setHidden(HiddenBy::Quest, true);
    // Keeps states outside the known range away from the table index below.
    if (state <= eNpcNoQuest || state > eNpcLastQuestMark)
        return;
    setHidden(HiddenBy::Quest, false);
    if (state == eNpcQuestWithoutMark)
        return;

    // The first mark state takes index 0 and so effect 10149, the next one 10147.
    const std::wstring& mark = VARQ_UTILS::GetEffectPath(kQuestMarks[state - eNpcFirstQuestMark]);
    // The test for an empty title is needed because find() of an empty string succeeds at 0, which
    // would suppress all marks.
    const bool isItsHeadTitle = !m_config.headtitle.empty() && mark.find(m_config.headtitle) != std::wstring::npos;
    // The same picture isn't shown twice over one head. Otherwise the offsets add up: NPC 10859
    // gets 60, or 60 - 30 = 30 above a head title.
    if (!isItsHeadTitle)
        m_questMark = attachEffect(mark, EffectLoadsInBackground,
                                   {0, questMarkDrop(m_config.id) - (m_headTitle ? kHeadTitleHeight : 0)});
}

void CNpc::SetHeadTitle(const std::wstring& name)
{
    detachEffect(m_headTitle);
    // SetQuestState reads this name and m_headTitle, but only when it is called. A title set later
    // doesn't move a mark that already hangs there.
    m_config.headtitle = name;
    // An empty name just takes the old title away.
    if (!name.empty())
        m_headTitle = attachEffect(L"geffect/sprite/npc/" + name, EffectLoadsInBackground);
}

void CNpc::InitNameAndTitleColor()
{
    const auto& row = kestal::gsp::npc::GetCNpcnamecolorTableInstance().getRecorder(m_data.NpcBaseID);
    // Without a row the colours stay as they were.
    if (row.id == XMLCONFIG::kNoId)
        return;
    m_nameColours = coloursIn(row.namecolor, row.nameshadowcolor);
    m_hoverColours = coloursIn(row.mouseslipnamecolor, row.mouseslipnameshadowcolor);
    m_titleColours = coloursIn(row.appellationcolor, row.appellationshadowcolor);
    m_titleHoverColours = coloursIn(row.mouseslipappellationcolor, row.mouseslipappellationshadowcolor);
}

void CNpc::AddVisitEffect()
{
    // The handle tells whether the effect is already there, so repeated calls don't stack it.
    if (!m_visitEffect)
        m_visitEffect = attachEffect(kVisitEffect, kUnderFoot);
}

void CNpc::AddFactionBattleFireEffect()
{
    if (!m_fireEffect)
        m_fireEffect = attachEffect(kFireEffect, EffectLoadsInBackground);
}

void CNpc::writeFootTitle()
{
    // Only a kTitledWhenNamed NPC without a name goes without its foot title; releasing it also
    // keeps Draw from drawing it.
    if (m_config.npctype != kTitledWhenNamed || !m_data.strName.empty())
        m_footTitle.set(m_config.foottitle);
    else
        m_footTitle.release();
}

void CNpc::ReleaseNameTexture()
{
    CSceneObject::ReleaseNameTexture();
    // The foot title is a texture of its own beside the base class's name, so both must be
    // released and later reloaded together.
    m_footTitle.release();
}

void CNpc::ReloadNameTexture()
{
    CSceneObject::ReloadNameTexture();
    writeFootTitle();
}

void CNpc::Draw(int now)
{
    // Without a foot title no line is taken. m_nameLine has to be raised before the base class
    // draws, not after.
    if (IsVisiable() && m_footTitle) {
        m_footTitle.drawCentred(GetScreenPosition() + CPOINT(0, kNameDistance),
                                surroundings::isTouched(*this) ? m_titleHoverColours : m_titleColours);
        ++m_nameLine;
    }
    CSceneObject::Draw(now);
}
