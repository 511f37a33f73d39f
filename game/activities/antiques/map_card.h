#pragma once

#include "gui/widgets/cells/item_cell.h"
#include "ui/framework/child.h"

/// A card that names a map. When it is dug it turns over, shows what was found, and turns back.
class stMapCell {
public:
    /// `index` counts from 0. The windows are members of `owner`.
    stMapCell(ui::WindowOwner* owner, int index);

    /// Face up, with nothing found.
    void reset() { SetState(State::faceUp); }
    void SetMapID(int mapId);
    /// Empty without a known map.
    std::wstring mapName() const;

    /// Starts the turn anew, with that item behind the card; none for 0.
    void TurnToBack(int itemId);
    void Update(float seconds);
    bool isFaceUp() const { return m_state == State::faceUp; }
    gui::Window& window() const { return *m_card; }

private:
    enum class State { faceUp, turning, showingFind, turningBack };

    void SetState(State state);
    void rotate(float degrees);

    ui::Button m_card;
    ui::Child<> m_name;
    ui::Child<gui::ItemCell> m_find;
    int m_mapId = 0;
    State m_state = State::faceUp;
    float m_time = 0; ///< since the turn began
};

/// Null for an item that the table lacks.
const CEGUI::Image* iconOfFind(int itemId);
