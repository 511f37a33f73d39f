/*
 * Shows the star suit as a row of stars and a count of pieces, in a box that lies at a fixed
 * place.
 */
#include "game/ui/tooltips/star_suit_tips.h"

#include "game/role/items/item_type.h"
#include "game/ui/tooltips/tips_text.h"

CStarSuitTipsDlg::CStarSuitTipsDlg() : CSingletonDialog("StarSuitTipsDlg.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE)
{
    m_hideOnly = true;
}

void CStarSuitTipsDlg::OnCreate()
{
    GetWindow()->setAlwaysOnTop(true);
    makeTipsBox(*m_box);
}

// The type is held to 0 to 6, so 9 shows six stars and 0 an empty line.
void CStarSuitTipsDlg::ShowStarSuitTips(int type, int count, float, float)
{
    SetVisible(true);
    m_box->show();
    m_box->Clear();
    // The game's strings have no words for a suit, so it is told in signs.
    TipsText(*m_box)
        .line(std::wstring(std::clamp(type, 0, 6), L'★'), TipsText::kGold)
        .shortSeparator()
        .line(std::to_wstring(count) + L"/" + std::to_wstring(kMainEquipSlots));
    fitTipsBox(*m_box, 30);
    m_box->setTopLeftPosOnParent({170, 33});
}
