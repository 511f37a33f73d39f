/*
 * Fills the help sections with consecutive tips and switches between two pages, leaving enabled
 * only the button that leads to the other one.
 */
#include "game/panels/pet/guide.h"

#include "ui/kit/rich_text.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kFirstSectionTip = 142810;

} // namespace

void CPetGuideDlg::OnCreate()
{
    for (int tip = kFirstSectionTip; const auto& section : m_sections) {
        section->setReadOnly(true);
        section->SetBackGroundEnable(false);
        ui::setRichText(*section, TipText(tip++));
    }
    OnChangPage(1);
}

void CPetGuideDlg::OnChangPage(int page)
{
    const bool isFirst = page == 1;
    m_preface->setVisible(isFirst);
    m_pages[0]->setVisible(isFirst);
    m_pages[1]->setVisible(!isFirst);
    m_previous->setEnabled(!isFirst);
    m_next->setEnabled(isFirst);
}
