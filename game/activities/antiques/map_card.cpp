/*
 * Plays a card's turn by a small clock. TurnToBack sets the time to 0 and puts the find's picture
 * in place; Update adds the frame's seconds and picks the state from the total, and SetState
 * brings the windows in step with it. A card at rest ignores Update until the next turn.
 */
#include "game/activities/antiques/map_card.h"

#include "config/item.h"
#include "config/map.h"
#include "game/ui/icons/icon_manager.h"

namespace {

constexpr float kTurnTime = 0.4f;
// The find shows from 0.4 to 1.7 seconds, and the card is face up again after 2.1.
constexpr float kTurnsBackAt = 1.7f;
constexpr float kHalfTurn = 180;

} // namespace

stMapCell::stMapCell(ui::WindowOwner* owner, int index)
    : m_card(owner, ui::numberedName("CBGDialog/top/map", index + 1)),
      m_name(owner, ui::numberedName("CBGDialog/top/map/name", index + 1)),
      m_find(owner, ui::numberedName("CBGDialog/normalget", index + 1))
{
}

void stMapCell::SetMapID(int mapId)
{
    m_mapId = mapId;
    // A map without a name leaves the old one on the card.
    if (const std::wstring name = mapName(); !name.empty())
        ui::setPlainText(*m_name, name);
}

std::wstring stMapCell::mapName() const
{
    return m_mapId > 0 ? kestal::gsp::map::GetCMapConfigTableInstance().getRecorder(m_mapId).mapName : L"";
}

void stMapCell::TurnToBack(int itemId)
{
    m_state = State::turning;
    m_time = 0;
    m_find->SetImage(iconOfFind(itemId));
}

void stMapCell::Update(float seconds)
{
    if (isFaceUp())
        return;
    m_time += seconds;
    if (m_time <= kTurnTime)
        rotate(kHalfTurn * m_time / kTurnTime);
    else if (m_time <= kTurnsBackAt)
        SetState(State::showingFind);
    else if (m_time <= kTurnsBackAt + kTurnTime)
        SetState(State::turningBack);
    else
        SetState(State::faceUp);
}

void stMapCell::SetState(State state)
{
    const State before = std::exchange(m_state, state);
    m_find->setVisible(state == State::showingFind);
    // Update calls this in each frame of a state, so the exact half turn is set just on entry; the
    // last turning frame may have stopped short of it.
    if (state == State::showingFind && before != state) {
        rotate(kHalfTurn);
    } else if (state == State::turningBack) {
        rotate(-kHalfTurn * (m_time - kTurnsBackAt) / kTurnTime);
    } else if (state == State::faceUp) {
        m_find->SetImage(nullptr);
        rotate(0);
        // Turning gave it a surface of its own, which would stay.
        m_card->setUsingAutoRenderingSurface(false);
    }
}

void stMapCell::rotate(float degrees)
{
    m_card->setRotation(CEGUI::Quaternion::eulerAnglesDegrees(0, degrees, 0));
}

const CEGUI::Image* iconOfFind(int itemId)
{
    const auto& item = kestal::gsp::item::GetCItemAttrTableInstance().getRecorder(itemId);
    return item.id == XMLCONFIG::kNoId ? nullptr : GetIconManager()->GetItemIconByID(item.icon);
}
