#pragma once

#include "engine/base/geometry.h"
#include "ui/effects/screen_effect.h"
#include "ui/framework/dialog.h"

#include <optional>

/// A picture in four pieces, which the player swaps two at a time. Leaving it whole commits a scenario quest.
class CJigsawPuzzleForQuestDlg : public CSingletonDialog<CJigsawPuzzleForQuestDlg> {
public:
    CJigsawPuzzleForQuestDlg() : CSingletonDialog("GamePuzzle.layout", CLOSE_BEFORE_BATTLE) {}
    ~CJigsawPuzzleForQuestDlg() override;
    void OnCreate() override;

    /// The quest is committed without the NPC's key.
    void InitScenarioIdAndNpckey(int questId, int64_t) { m_questId = questId; }

private:
    // Cells and pieces are counted down the columns. A cell is in place when it shows the piece of its own number.
    static constexpr int kColumns = 2, kRows = 2;
    static constexpr int kCellCount = kColumns * kRows;

    enum class State { intro, playing, solved };

    bool HandleTap(const gui::MouseEventArgs& tap);
    void HandleWindowUpdate(const CEGUI::UpdateEventArgs& frame);
    void HandleExitGame();
    void EndFly();
    bool isInPlace(int cell) const { return m_pieces[cell] == cell; }

    Lorivane::FRECT areaOf(int cell) const;
    void DrawImages() const;
    void DrawFly(int from, int to) const;
    void drawPiece(int piece, const Lorivane::FRECT& area, bool veiled) const;

    Button m_exit{this, "GamePuzzle/Button", &CJigsawPuzzleForQuestDlg::HandleExitGame};
    Child<> m_board{this, "GamePuzzle/Image", gui::Window::EventMouseClick, &CJigsawPuzzleForQuestDlg::HandleTap};

    State m_state = State::intro;
    std::array<int, kCellCount> m_pieces{3, 2, 1, 0};
    /// With both chosen, their pieces are flying.
    std::optional<int> m_first, m_second;
    float m_time = 0; ///< of the intro, or of the swap
    int m_picture = 0, m_veil = 0;
    ui::ScreenEffect m_introEffect, m_chosenEffect, m_solvedEffect;
    int m_questId = 0;
};
