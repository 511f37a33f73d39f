/*
 * Shows one companion's attributes and previews what a practice would change. SetXiake chooses the
 * companion, and later refreshes for another id are ignored. While a result is pending,
 * RefreshXiake shows the practised values, coloured against a baseline kept in the data manager;
 * otherwise it shows the present ones and makes them the new baseline. settlePractice ends the
 * preview by telling the server whether to keep or drop it.
 */
#include "game/activities/companions/study_dialog.h"

#include "app/session/send.h"
#include "config/npc.h"
#include "game/activities/companions/companion_grid.h"
#include "gui/text/strings.h"
#include "protocol/attr_records.h"
#include "protocol/xiake.h"

#include <cmath>

namespace {

using Attr = kestal::gsp::attr::AttrType;

// Pairs a window, named below "QuackDirecterInfomation/", with the attribute it shows. The
// constructor makes the windows in table order, so one index serves both the table and its deque.
struct AttributeText {
    const char* window;
    int attribute;
};

constexpr AttributeText kBaseTexts[] = {{"Left/Base/Hp", Attr::CONS}, {"Defence", Attr::ENDU}, {"Attack", Attr::STR}};
constexpr AttributeText kDetailTexts[] = {
    {"Level", Attr::LEVEL},
    {"Left/Detail/Hp", Attr::MAX_HP},
    {"Left/Detail/Mp", Attr::MAX_MP},
    {"Left/Detail/Attack", Attr::ATTACK},
    {"Left/Detail/Defence", Attr::DEFEND},
    {"Left/Detail/Spend", Attr::MAGIC_ATTACK},
    {"Left/Detail/Wai", Attr::MAGIC_DEF},
    {"Left/Detail/Ming", Attr::HIT_RATE},
    {"Left/Detail/Duo", Attr::DODGE_RATE},
    {"Left/Detail/Speed", Attr::SPEED},
    {"Left/Detail/Level", Attr::PHY_CRITC_LEVEL},
    {"Left/Detail/WaiKang", Attr::ANTI_PHY_CRITC_LEVEL},
    {"Left/Detail/Bao", Attr::MAGIC_CRITC_LEVEL},
    {"Left/Detail/NeiBao", Attr::ANTI_MAGIC_CRITC_LEVEL},
    {"Left/Detail/Yin", Attr::SEAL_LEVEL},
    {"Left/Detail/Kang", Attr::ANTI_SEAL_LEVEL},
};

constexpr char kWhite[] = "[colrect='tl:FFFFFFFF tr:FFFFFFFF bl:FFFFFFFF br:FFFFFFFF']";
constexpr char kGreen[] = "[colrect='tl:FF00FF00 tr:FF00FF00 bl:FF00FF00 br:FF00FF00']";
constexpr char kRed[] = "[colrect='tl:FFFF0000 tr:FFFF0000 bl:FFFF0000 br:FFFF0000']";

int valueOf(const stXiakeInfo& record, int attribute)
{
    // A float outside the range of int must not be cast to it. Values of 1e9 and beyond count as
    // 0, and so does NaN, since its comparison is false. A missing attribute is 0 as well; 12.9
    // becomes 12.
    constexpr float kLimit = 1e9f;
    const auto found = record.datas.find(attribute);
    return found != record.datas.end() && std::abs(found->second) < kLimit ? static_cast<int>(found->second) : 0;
}

std::string GetPropString(int attribute, const stXiakeInfo& values, const stXiakeInfo& baseline)
{
    // Whole numbers are compared, so 120.9 against 120.2 gets no colour. 130 against 120 is green,
    // 110 against 120 red.
    const int value = valueOf(values, attribute), before = valueOf(baseline, attribute);
    return (value > before ? kGreen : value < before ? kRed : "") + std::to_string(value);
}

} // namespace

template <class Request>
void CDaxiaStudyDlg::settlePractice()
{
    m_firstButtons->hide();
    m_secondButtons->hide();
    // Cleared before the refresh below, which then shows the present values and takes them as the
    // baseline.
    m_isPracticePending = false;
    Send(Request(0));
    RefreshXiake(m_shown);
}

CDaxiaStudyDlg::CDaxiaStudyDlg()
    : CSingletonDialog("QuackDirecterInfomation.layout"),
      m_practiceTab(this, named("GroupButton1"), gui::Window::EventMouseClick, [this] { showPractice(true); }),
      m_teachingTab(this, named("GroupButton11"), gui::Window::EventMouseClick, [this] { showPractice(false); }),
      m_keep(this, named("Right/ButtonBack/Sure"),
             &CDaxiaStudyDlg::settlePractice<kestal::gsp::xiake::CSendConfirmXiakePractice>),
      m_drop(this, named("Right/ButtonBack/Cansel"),
             &CDaxiaStudyDlg::settlePractice<kestal::gsp::xiake::CSendCancelXiakePractice>)
{
    // A deque never moves its elements when it grows at the end, so a Child stays where it was
    // built.
    for (const AttributeText& text : kBaseTexts)
        m_baseTexts.emplace_back(this, named(text.window));
    for (const AttributeText& text : kDetailTexts)
        m_detailTexts.emplace_back(this, named(text.window));
}

void CDaxiaStudyDlg::OnCreate()
{
    // The ids run from 1 to 5, like the practice types.
    for (int index = 0; index < m_types.size(); ++index)
        m_types[index]->setID(index + 1);
    showPractice(true);
    m_firstButtons->hide();
    m_secondButtons->hide();
    m_preview->hide();
}

void CDaxiaStudyDlg::SetXiake(int id)
{
    // Has to come before RefreshXiake, which returns at once for any id but m_shown.
    m_shown = id;
    // A result pending for the previous companion must not colour this one.
    m_isPracticePending = false;
    RefreshXiake(id);
}

void CDaxiaStudyDlg::RefreshXiakeXiuxing(int id)
{
    // Fetched only to learn whether there is a result; RefreshXiake reads it again for itself.
    stXiakeInfo result;
    if (id == m_shown && GetXiaKeDataManager()->GetXiuxingResult(id, result))
        m_isPracticePending = true;
    RefreshXiake(id);
}

void CDaxiaStudyDlg::RefreshXiake(int id)
{
    if (id != m_shown)
        return;
    CXiaKeDataManager& data = *GetXiaKeDataManager();
    stXiakeInfo present;
    const bool isKnown = data.GetXiaKeInfo(id, present);
    // Starts as a copy of the present record, so without a pending result every gain below is 0.
    stXiakeInfo practised = present;
    if (m_isPracticePending)
        data.GetXiuxingResult(id, practised);
    for (size_t index = 0; index < m_baseTexts.size(); ++index) {
        const int attribute = kBaseTexts[index].attribute, value = valueOf(present, attribute);
        // A result may lack an attribute, which then counts as unchanged. With 100 now and 112 in
        // the result, the text is "100 + 12".
        const int gain = practised.datas.contains(attribute) ? valueOf(practised, attribute) - value : 0;
        ui::setText(*m_baseTexts[index], kWhite + std::to_string(value) + kGreen + " + " + std::to_string(gain));
    }
    // The base texts are already written here, but an unknown companion must not replace the
    // baseline, the portrait or the details.
    if (!isKnown)
        return;

    // Frozen while a result is pending; otherwise the colours would compare against a record that
    // may have changed meanwhile.
    if (!m_isPracticePending)
        data.baseline = present;
    companions::show(id, companions::Portrait::own, *m_portrait, *m_name);
    ui::setText(*m_kind, gui::fromWide(kestal::gsp::npc::GetCXiakexinxiTableInstance().getRecorder(id).kinddes));
    for (size_t index = 0; index < m_detailTexts.size(); ++index) {
        const int attribute = kDetailTexts[index].attribute;
        const bool isPractised = practised.datas.contains(attribute);
        ui::setText(*m_detailTexts[index], GetPropString(attribute, isPractised ? practised : present, data.baseline));
    }
}

void CDaxiaStudyDlg::showPractice(bool shown)
{
    m_practicePage->setVisible(shown);
    m_teachingPage->setVisible(!shown);
}

void CDaxiaStudyDlg::HandleSelectXXType(int index)
{
    // The first button has index 0 and stands for type 1, which leaves 0 for "none chosen".
    m_practiceType = index + 1;
    m_firstButtons->show();
}

void CDaxiaStudyDlg::HandleXiuXingBtnClick()
{
    m_firstButtons->hide();
    m_secondButtons->show();
}
