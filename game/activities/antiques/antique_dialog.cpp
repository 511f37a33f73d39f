/*
 * Sends digs and plays their results. A click on a dig button or a card ends in dig, which sends
 * the request through antiqueDig in the main role's data; the answer comes back through
 * registerAntiques, which feeds each find to AddDigAntiqueResult. That turns a card, writes the
 * log and, for an antique, sends a picture flying to the strip, which is refilled when it lands.
 * UpdateMapCell runs with the window's updates, moves the cards on, and frees the buttons once
 * every card is face up and no request waits. The map names are drawn anew when the cards come to
 * rest.
 */
#include "game/activities/antiques/antique_dialog.h"

#include "app/session/send.h"
#include "base/random.h"
#include "config/item.h"
#include "config/npc.h"
#include "game/activities/antiques/antique_tip.h"
#include "game/activities/registration.h"
#include "game/handling.h"
#include "game/npc/shop/quick_buy.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_type.h"
#include "game/role/role.h"
#include "game/social/chat/chat.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "protocol/npc.h"
#include "ui/tips/markup.h"

namespace npc = kestal::gsp::npc;
using kestal::gsp::item::GetCItemAttrTableInstance;

namespace {

constexpr float kFindFlightTime = 1;
/// A strip cell's id holds the item and, in its last digit, the grade.
constexpr unsigned kGradeCount = 10;
constexpr float kStripCellMiddle = 38;

// The kinds come from the message as these numbers. The three antiques must stay side by side,
// because isAntiqueKind tests a range.
enum FindKind { kFirstReward = 1, kSecondReward, kAntique, kAntiqueWithName, kAntiqueWithPlace };

constexpr int kStillDiggingTip = 144768, kNoToolTip = 144786, kTooFewToolsTip = 144787;
constexpr int kAntiqueLine = 144769, kAntiqueWithNameLine = 144770, kAntiqueWithPlaceLine = 144771;
constexpr int kFoundItemLine = 144772, kFirstRewardLine = 144773, kSecondRewardLine = 144774;

} // namespace

void CAntiqueDlg::OnCreate()
{
    m_strip->EnableHorzScrollBar(true);
    m_strip->EnableAllChildDrag(&*m_strip);
    const int toolIcon = GetCItemAttrTableInstance().getRecorder(kDiggingSpade).icon;
    m_toolPicture->setProperty("Image", GetIconManager()->GetImagePathByID(toolIcon));
    for (int card = 0; card < kCardCount; ++card) {
        m_flyers[card]->hide();
        m_cards[card].reset();
        m_cards[card].window().setID(card);
        subscribe(m_cards[card].window(), CEGUI::PushButton::EventClicked, [this, card] { HandleClipMapCell(card); });
    }
    RefreshAllMapName();
    RefrehBaoChanNum();
    kestal::notifySet<CItemDelNotify>().InsertNotify(*this);
    subscribe(*GetWindow(), gui::Window::EventUpdated, &CAntiqueDlg::UpdateMapCell);
    // The answer fills the list of antiques and then the strip.
    Send(npc::CDigAntiqueHistory());
}

void CAntiqueDlg::DestroyDialog()
{
    CCbgantiquetips::OnExit();
    CSingletonDialog::DestroyDialog();
}

std::vector<int> CAntiqueDlg::RandomMapID()
{
    // Strikes rows out at random until five are left, so they keep their order: of 8 rows 3 go. A
    // shorter table comes back as it is, and RefreshAllMapName then clears m_hasCards.
    std::vector<int> rows;
    npc::GetCAntiquemapTableInstance().getAllID(rows);
    // The last row is never drawn, and so always stays.
    while (std::ssize(rows) > kCardCount)
        rows.erase(rows.begin() + base::randomBelow(static_cast<int>(rows.size()) - 1));
    return rows;
}

void CAntiqueDlg::RefreshAllMapName()
{
    const std::vector<int> rows = RandomMapID();
    m_hasCards = std::ssize(rows) == kCardCount;
    for (int card = 0; m_hasCards && card < kCardCount; ++card)
        m_cards[card].SetMapID(npc::GetCAntiquemapTableInstance().getRecorder(rows[card]).mapid);
}

void CAntiqueDlg::HandleClipMapCell(int card)
{
    if (!m_isIdle || GetMainRoleDataManager()->antiqueDig.isWaiting())
        return ChatTip(kStillDiggingTip);
    // m_isIdle is as old as the last frame, so the card itself is asked too.
    if (m_hasCards && m_cards[card].isFaceUp())
        dig(1, card);
}

void CAntiqueDlg::HandleClickBaoChanCell()
{
    CGreenChannel::Offer(kDiggingSpade, this);
}

// The card is noted only when the request goes out. The buttons pass none, which also wipes the
// card of an earlier click, so that GetNormalStateMapCellIdx picks at random.
void CAntiqueDlg::dig(int times, std::optional<int> card)
{
    if (bagItemCount(kDiggingSpade) < times)
        ChatTip(times == 1 ? kNoToolTip : kTooFewToolsTip);
    else if (GetMainRoleDataManager()->antiqueDig.sendWith(&npc::CDigAntique::num, times))
        m_chosenCard = card;
}

bool CAntiqueDlg::isAntiqueKind(int kind)
{
    return kind >= kAntique && kind <= kAntiqueWithPlace;
}

void CAntiqueDlg::AddDigAntiqueResult(int kind, int grade, int item, int place)
{
    GetMainRoleDataManager()->antiqueDig.answered();
    // The wait is over, but the buttons stay off until UpdateMapCell sees the cards face up again.
    EnbaleBeginAntiqueButton(false);
    // After a quick dig the finds of one answer spread over the cards: a turned card is no longer
    // face up, so the next pick passes it by.
    const int card = GetNormalStateMapCellIdx();
    if (m_hasCards)
        m_cards[card].TurnToBack(isAntiqueKind(kind) ? item : 0);
    AddAntiqueResultToBox(kind, item, m_cards[card].mapName());
    if (!isAntiqueKind(kind))
        return;

    GetMainRoleDataManager()->AddAntique(item, grade);
    // With a flight the strip isn't refreshed here; OnAntiqueFlyToTarget does that on landing.
    if (m_hasCards)
        FlyAntique(card, item, std::clamp(place, 0, kRecentCount - 1));
    else
        RefreshRecentAntiqueCell();
}

int CAntiqueDlg::GetNormalStateMapCellIdx() const
{
    if (m_chosenCard)
        return *m_chosenCard;
    std::vector<int> faceUp;
    for (int card = 0; card < kCardCount; ++card)
        if (m_cards[card].isFaceUp())
            faceUp.push_back(card);
    return faceUp.empty() ? 0 : faceUp[base::randomBelow(static_cast<int>(faceUp.size()))];
}

void CAntiqueDlg::AddAntiqueResultToBox(int kind, int item, const std::wstring& mapName)
{
    const auto write = [this](int line, ui::TextParameters parameters) {
        m_log->AppendParseText(gui::fromWide(ui::markupOf(TipText(line, parameters))));
        m_log->AppendBreak();
    };
    switch (kind) {
    case kFirstReward: write(kFirstRewardLine, {item}); break;
    case kSecondReward: write(kSecondRewardLine, {item}); break;
    case kAntique: write(kAntiqueLine, {mapName}); break;
    case kAntiqueWithName: write(kAntiqueWithNameLine, {mapName, L""}); break;
    case kAntiqueWithPlace: write(kAntiqueWithPlaceLine, {mapName, L"(0,0)"}); break;
    }
    if (isAntiqueKind(kind))
        write(kFoundItemLine, {GetCItemAttrTableInstance().getRecorder(item).name});
    m_log->Refresh();
    m_log->HandleEnd();
}

// Each card has a flyer of its own, so several antiques can be on their way at once.
void CAntiqueDlg::FlyAntique(int card, int item, int place)
{
    gui::ItemCell& flyer = *m_flyers[card];
    flyer.SetImage(iconOfFind(item));
    flyer.show();
    gui::of(flyer).FlyFromPointToWndCenter(gui::of(m_cards[card].window()).GetScreenPosOfCenter(), &*m_recent[place],
                                           kFindFlightTime);
}

void CAntiqueDlg::OnAntiqueFlyToTarget(int card)
{
    m_flyers[card]->hide();
    RefreshRecentAntiqueCell();
}

void CAntiqueDlg::UpdateMapCell(const CEGUI::UpdateEventArgs& frame)
{
    for (stMapCell& card : m_cards)
        card.Update(frame.d_timeSinceLastFrame);
    // Compares with the frame before, so that new names are drawn once, when the last card has
    // turned back, and not in every idle frame.
    const bool wasIdle = std::exchange(m_isIdle, std::ranges::all_of(m_cards, &stMapCell::isFaceUp));
    EnbaleBeginAntiqueButton(m_isIdle && !GetMainRoleDataManager()->antiqueDig.isWaiting());
    if (m_isIdle && !wasIdle)
        RefreshAllMapName();
}

void CAntiqueDlg::EnbaleBeginAntiqueButton(bool enabled)
{
    m_digOne->setEnabled(enabled);
    m_digFive->setEnabled(enabled);
}

void CAntiqueDlg::RefreshRecentAntiqueCell()
{
    const auto& finds = GetMainRoleDataManager()->antiques;
    for (int place = 0; place < kRecentCount; ++place) {
        const bool isFilled = place < std::ssize(finds);
        // Read from the back, so cell 0 shows the last entry of the list.
        const auto [grade, item] = isFilled ? finds.rbegin()[place] : CMainRoleDataManager::Antique{};
        // Item 1234 of grade 3 becomes 12343, which HandleClickAntiqueCell takes apart again. A
        // grade of 10 or more would spill into the item.
        m_recent[place]->setID(item * kGradeCount + grade);
        m_recent[place]->SetImage(iconOfFind(item));
    }
}

void CAntiqueDlg::HandleClickAntiqueCell(int place)
{
    const unsigned id = m_recent[place]->getID();
    if (id == 0)
        return;
    const auto tip = CCbgantiquetips::GetSingletonDialogAndShowIt();
    const gui::Vector2f cell = gui::of(*m_recent[place]).GetScreenPos();
    const gui::Sizef size = tip->GetWindow()->getPixelSize();
    // Centred above the cell: for a cell at x 100, a tip 200 wide starts at 100 + 38 - 100 = 38.
    tip->SetPositon(cell.d_x + kStripCellMiddle - size.d_width / 2, cell.d_y - size.d_height);
    tip->SetAntiqueInf(static_cast<int>(id / kGradeCount), static_cast<int>(id % kGradeCount));
}

void CAntiqueDlg::RefrehBaoChanNum()
{
    ui::setText(*m_toolCount, std::to_string(bagItemCount(kDiggingSpade)));
}

void CAntiqueDlg::OnItemNumChangeNotify(const ItemIDParameter& item)
{
    if (item.baseid == kDiggingSpade)
        RefrehBaoChanNum();
}

void game::registerAntiques()
{
    onMessages(
        [](CAntiqueDlg& dialog, const npc::SDigAntique& message) {
            // Counts the antiques alone: for reward, antique, reward, antique the places run -1,
            // 0, 0, 1.
            for (int place = -1; const npc::DigResult& find : message.results) {
                place += CAntiqueDlg::isAntiqueKind(find.kind);
                dialog.AddDigAntiqueResult(find.kind, find.grade, find.itemid, place);
            }
        },
        [](CAntiqueDlg& dialog, const npc::SDigAntiqueHistory& message) {
            // The history replaces the list, or a second answer would add its antiques twice.
            GetMainRoleDataManager()->antiques.clear();
            for (const npc::AntiqueInfo& antique : message.antiques)
                GetMainRoleDataManager()->AddAntique(antique.itemid, antique.grade);
            dialog.RefreshRecentAntiqueCell();
        });
}
