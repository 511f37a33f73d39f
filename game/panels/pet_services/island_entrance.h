#pragma once

#include "gui/widgets/scrolling/scrollable_pane.h"
#include "ui/framework/dialog.h"

/// Chooses a pet island and pays for the visit. An island's id is the level that it asks for.
class CPetIslandEntranceDlg : public CSingletonDialog<CPetIslandEntranceDlg> {
public:
    CPetIslandEntranceDlg() : CSingletonDialog("PetEntrance.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE | CENTRED) {}
    void OnCreate() override;

    void Init(int64_t npcKey);
    /// Empty for a level without a picture.
    static gui::String GetLevelImagePath(int level);

private:
    static constexpr int kSlotCount = 8;

    void UpdatePageInfo();
    void OnMouseClickLevel(int slot);
    void SetIslandInfo(int island);
    void RefreshNeedMoney();

    void HandleEnterIsland();
    void PopConfirmEnterIsland();
    void HandleConfirmEnterIsland();

    Children<gui::Window, kSlotCount> m_buttons{this, "PetEntrance/Left/Item", 1, gui::Window::EventMouseClick,
                                                &CPetIslandEntranceDlg::OnMouseClickLevel};
    /// The id of each is that of its slot's island, or 0.
    Children<gui::Window, kSlotCount> m_lights{this, "PetEntrance/Left/Item#/Light", 1};
    Children<gui::Window, 12> m_petLines{this, "PetEntrance/Left/Pet", 1};
    Child<> m_priceLabel{this, "PetEntrance/Left/Money"};
    /// Its id is that of the island shown.
    Child<> m_islandLabel{this, "PetEntrance/Left/Page171/level"};
    Child<gui::ScrollablePane> m_pane{this, "PetEntrance/Left/diban"};
    Button m_enter{this, "PetEntrance/Left/Ok", &CPetIslandEntranceDlg::HandleEnterIsland};

    std::optional<int> m_selectedSlot;
    /// In yuanbao; 0 while no island is shown.
    int m_price = 0;
    int64_t m_npcKey = 0;
};
