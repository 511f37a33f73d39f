#pragma once

#include "gui/widgets/cells/item_cell.h"
#include "gui/widgets/cells/skill_box.h"
#include "ui/framework/child.h"

class CRoleItem;

/// The skill panel's two talisman cells, and the markers of the skills that they guard; as a member. A placed
/// talisman is grey in the bag until it is taken out again or the panel ends.
class PetTalismans {
public:
    enum Grade { kLow, kHigh };

    explicit PetTalismans(ui::WindowOwner* owner);
    ~PetTalismans();
    void setUp();

    static std::optional<Grade> gradeOf(int baseId);
    bool has(Grade grade) const { return m_keys[grade] != 0; }
    /// Null takes the bag's first of that grade; another item is ignored. `isDragged`: it comes from the finger.
    void place(Grade grade, CRoleItem* item, bool isDragged);
    void takeOut(Grade grade);
    /// Takes out what has left the bag.
    void followBag();

    /// Each talisman guards one skill.
    void mark(const gui::SkillBox& box);
    void clearMarks();
    int markCount() const { return !isFree(0) + !isFree(1); }

private:
    void HandleClickedCell(int cell);
    bool isFree(int marker) const;

    ui::Children<gui::ItemCell, 2> m_cells;
    ui::Children<gui::Window, 2> m_markers;
    std::array<int, 2> m_keys{};
};
