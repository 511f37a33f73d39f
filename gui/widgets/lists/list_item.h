#pragma once

#include "gui/library.h"

#include "base/life.h"
#include "script/calls.h"

#include <cstdint>
#include <utility>

namespace gui {

/// A row of a list box or combo box, or a cell of a multi-column list. The list deletes it, unless told otherwise.
class ListboxTextItem : public CEGUI::ListboxTextItem, public base::Life {
public:
    enum HorizontalFormat { Left, Centred, ShiftedByOwnWidth };

    using CEGUI::ListboxTextItem::ListboxTextItem;
    ListboxTextItem(const ListboxTextItem&) = delete;
    ~ListboxTextItem() override { StopFlash(); }

    void SetTextHorFormat(int format) { m_format = format; }
    /// A key of the game's.
    int64_t getConnectID() const { return m_connectId; }
    void setConnectID(int64_t id) { m_connectId = id; }

    /// Says whether that is a change.
    bool SetMouseOn(bool on) { return std::exchange(m_mouseOn, on) != on; }
    bool isMouseOn() const { return m_mouseOn; }

    /// What a script has left with it.
    ::script::Value scriptData;
    /// It is its list's until a script asks for it again.
    bool wasKeptByScript = false;

    void StartFlash();
    void StopFlash();
    /// Lets time pass, and says whether the item flashes.
    bool Updata(float elapsed);
    float getFlashTime() const { return m_flashTime; }
    /// Spares the lists a walk through their items in every frame.
    static bool isAnyFlashing() { return s_flashingItems > 0; }

    Sizef getPixelSize() const override;
    void draw(CEGUI::GeometryBuffer& buffer, const Rectf& area, float alpha, const Rectf* clip) const override;
    /// Without the brush that marks a selected or touched item.
    void drawText(CEGUI::GeometryBuffer& buffer, const Rectf& area, float alpha, const Rectf* clip) const;

private:
    const CEGUI::RenderedString& renderedText() const;

    static inline int s_flashingItems = 0;

    int m_format = Left;
    int64_t m_connectId = 0;
    bool m_mouseOn = false;
    bool m_flashing = false;
    float m_flashTime = 0;
};

/// Whether a list box, a combo box or a multi-column list holds it.
bool isInList(const CEGUI::ListboxItem& item);

} // namespace gui
