/*
 * Runs the jigsaw from its intro through the swaps to the solved picture. A tap chooses a cell,
 * and a second one starts a flight that the window's update ends by swapping the two entries of
 * `m_pieces`. Drawing only reads this state, so a flight is merely shown until `EndFly` makes it
 * real. The intro and the flight share the clock `m_time`, which is why a tap restarts it. The
 * quest is committed when the player leaves, not when the picture becomes whole.
 */
#include "game/activities/jigsaw/jigsaw_dialog.h"

#include "config/texts.h"
#include "engine/core/engine.h"
#include "engine/render/renderer.h"
#include "game/npc/quests/quest_requests.h"
#include "gui/text/strings.h"
#include "ui/effects/overlay.h"

using Lorivane::FRECT;
using Lorivane::GetEngine;

namespace {

constexpr int kChosenEffect = 10092, kIntroEffect = 10093, kSolvedEffect = 10094;
constexpr int kDoneText = 30;
// In seconds, like the frame times that `HandleWindowUpdate` adds up.
constexpr float kIntroTime = 1, kSwapTime = 0.3f;
/// The picture is drawn at this size, whatever the window's is.
constexpr float kPictureSide = 320;
constexpr uint32_t kVeilColour = 0x50FFFFFF, kOutlineColour = 0xFF000000;

void drawAt(const ui::ScreenEffect& effect, float x, float y)
{
    if (effect) {
        effect->SetLocation({static_cast<int>(x), static_cast<int>(y)});
        effect.draw();
    }
}

} // namespace

CJigsawPuzzleForQuestDlg::~CJigsawPuzzleForQuestDlg()
{
    // The renderer may already be gone when the dialog is destroyed.
    if (Lorivane::Renderer* renderer = GetEngine()->GetRenderer()) {
        renderer->FreePicture(m_picture);
        renderer->FreePicture(m_veil);
    }
}

void CJigsawPuzzleForQuestDlg::OnCreate()
{
    m_introEffect.start(VARQ_UTILS::GetEffectPath(kIntroEffect));
    m_chosenEffect.start(VARQ_UTILS::GetEffectPath(kChosenEffect));
    m_solvedEffect.start(VARQ_UTILS::GetEffectPath(kSolvedEffect));
    m_picture = GetEngine()->GetRenderer()->LoadPicture(L"/image/jigsaw/morvessa.jpg");
    m_veil = GetEngine()->GetRenderer()->LoadPicture(L"/image/jigsaw/puzzle.tga");
    // Two pieces are chosen in quick succession.
    m_board->setWantsMultiClickEvents(false);
    ui::drawAfter(*m_board, *this, [this] { DrawImages(); });
    subscribe(*GetWindow(), gui::Window::EventUpdated, &CJigsawPuzzleForQuestDlg::HandleWindowUpdate);
}

bool CJigsawPuzzleForQuestDlg::HandleTap(const gui::MouseEventArgs& tap)
{
    // Other buttons count as handled and do nothing.
    if (tap.button != CEGUI::LeftButton)
        return true;
    const gui::Rectf& board = m_board->getUnclippedOuterRect().get();
    // While `m_second` is set two pieces are in flight, and a further tap would change the pair
    // that `EndFly` is about to swap.
    if (m_state != State::playing || m_second || !board.isPointInRect(tap.position))
        return false;
    // The share of the board's width, scaled to columns: on a board 300 wide, a tap 160 from its
    // left gives 160 * 2 / 300, which is cut to column 1.
    const auto column = static_cast<int>((tap.position.d_x - board.left()) * kColumns / board.getWidth());
    const auto row = static_cast<int>((tap.position.d_y - board.top()) * kRows / board.getHeight());
    const int cell = column * kRows + row;
    // A piece in its place can't be chosen again, so swaps never undo a finished cell unless...
    // the pair itself moves; the bound keeps `m_pieces` from being read past its end.
    if (cell >= kCellCount || isInPlace(cell))
        return false;

    // A second tap on the chosen cell lets it go, so the two cells of a pair always differ.
    if (m_first == cell)
        m_first.reset();
    else
        (m_first ? m_second : m_first) = cell;
    // The clock has run on since the last tap; without this a flight could end on the very next
    // frame.
    m_time = 0;
    return true;
}

void CJigsawPuzzleForQuestDlg::HandleWindowUpdate(const CEGUI::UpdateEventArgs& frame)
{
    m_time += frame.d_timeSinceLastFrame;
    if (m_state == State::intro && m_time >= kIntroTime)
        m_state = State::playing;
    else if (m_second && m_time > kSwapTime)
        EndFly();
}

// Needs both cells chosen. The pair is cleared afterwards, which lets `HandleTap` accept taps
// again.
void CJigsawPuzzleForQuestDlg::EndFly()
{
    std::swap(m_pieces[*m_first], m_pieces[*m_second]);
    m_first = m_second = std::nullopt;
    // The pieces are the numbers 0 to 3, so sorted means that each lies in its own cell. From 3,
    // 2, 1, 0, swapping the outer two gives 0, 2, 1, 3, and swapping the inner two then solves it.
    if (std::ranges::is_sorted(m_pieces)) {
        m_state = State::solved;
        m_exit->setText(gui::fromWide(VARQ_UTILS::GETSTRING(kDoneText)));
    }
}

void CJigsawPuzzleForQuestDlg::HandleExitGame()
{
    // Taking the number out leaves 0, which stands for no quest, so a repeated click can't commit
    // it twice.
    if (const int quest = std::exchange(m_questId, 0); quest != 0 && m_state == State::solved)
        quests::commitQuest(quest, 0);
    OnClose();
}

FRECT CJigsawPuzzleForQuestDlg::areaOf(int cell) const
{
    const gui::Rectf& board = m_board->getUnclippedOuterRect().get();
    const float width = board.getWidth() / kColumns, height = board.getHeight() / kRows;
    // Cell 2 is 2 / 2 = column 1 and 2 % 2 = row 0, the top right.
    const float left = board.left() + width * (cell / kRows), top = board.top() + height * (cell % kRows);
    return {left, top, left + width, top + height};
}

// Later drawing covers earlier: first the pieces, then the outlines and the marks of the chosen
// cells, and the flying pieces on top.
void CJigsawPuzzleForQuestDlg::DrawImages() const
{
    for (int cell = 0; cell < kCellCount; ++cell)
        drawPiece(m_pieces[cell], areaOf(cell), !isInPlace(cell));

    // Outside play just one effect is drawn, at the board's centre.
    if (m_state != State::playing) {
        const gui::Rectf& board = m_board->getUnclippedOuterRect().get();
        return drawAt(m_state == State::intro ? m_introEffect : m_solvedEffect, (board.left() + board.right()) / 2,
                      (board.top() + board.bottom()) / 2);
    }
    for (int cell = 0; cell < kCellCount; ++cell)
        if (!isInPlace(cell))
            GetEngine()->GetRenderer()->DrawBox(areaOf(cell), kOutlineColour, Lorivane::QZFILL_WIREFRAME);
    for (const std::optional<int>& chosen : {m_first, m_second})
        if (chosen)
            drawAt(m_chosenEffect, areaOf(*chosen).left, areaOf(*chosen).top);
    if (m_second) {
        DrawFly(*m_first, *m_second);
        DrawFly(*m_second, *m_first);
    }
}

// Moves the piece of `from` in a straight line towards `to`; after 0.15 of the 0.3 seconds it is
// halfway. `m_pieces` is still unswapped, so the piece is also drawn in its old cell beneath.
void CJigsawPuzzleForQuestDlg::DrawFly(int from, int to) const
{
    const FRECT start = areaOf(from), end = areaOf(to);
    const float x = (end.left - start.left) * m_time / kSwapTime, y = (end.top - start.top) * m_time / kSwapTime;
    drawPiece(m_pieces[from], {start.left + x, start.top + y, start.right + x, start.bottom + y}, true);
}

void CJigsawPuzzleForQuestDlg::drawPiece(int piece, const FRECT& area, bool veiled) const
{
    // The part to cut out, as fractions of the picture. On a board 320 wide a cell is 160, hence
    // 0.5, and piece 3 starts at 0.5, 0.5.
    const float width = (area.right - area.left) / kPictureSide, height = (area.bottom - area.top) / kPictureSide;
    const float left = width * (piece / kRows), top = height * (piece % kRows);
    const FRECT part{left, top, left + width, top + height};
    Lorivane::Renderer& renderer = *GetEngine()->GetRenderer();
    renderer.DrawPicture({.handle = m_picture, .pRect = &area, .pSrcrect = &part});
    if (const Lorivane::QZCOLOR colour = kVeilColour; veiled)
        renderer.DrawPicture({.handle = m_veil, .pRect = &area, .pColor = &colour, .colorCount = 1});
}
