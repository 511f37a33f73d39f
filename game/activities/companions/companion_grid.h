#pragma once

#include "ui/framework/child.h"

#include <optional>
#include <span>

namespace companions {

/// A companion has two: the head of its model, and a picture of its own.
enum class Portrait { ofModel, own };

gui::String portraitOf(int id, Portrait kind);
/// The name goes in the colour of its grade.
void show(int id, Portrait kind, gui::Window& icon, gui::Window& name);

/// Companions in rows, each of which is a layout "<name>.layout" with the cells "<name>/Member1" and so on.
/// A cell's windows have the companion's id as theirs.
class Grid {
public:
    struct Form {
        const char* name;
        int columns;
        int rowHeight;
        Portrait portrait;
        int firstPrefix = 0;
        int firstY = 0;
        bool hasMarks = false;
    };
    /// Told of a tap on a companion's icon or name.
    using OnTap = std::function<void(int id, gui::Window& icon, const gui::MouseEventArgs&)>;

    Grid(const Form& form, OnTap onTap) : m_form(form), m_onTap(std::move(onTap)) {}

    /// Adds the rows that are missing, and hides the cells that are left over.
    void fill(gui::Window& pane, std::span<const int> ids);
    /// Told of the icon of each cell that is made from now on.
    std::function<void(gui::Window&)> onNewIcon;

private:
    struct Cell : ui::WindowOwner {
        Cell(const Grid& grid, const std::string& window);

        int id = 0;
        ui::Child<> icon, name;
        std::optional<ui::Child<>> mark;
    };

    bool addRow(gui::Window& pane);

    const Form m_form;
    const OnTap m_onTap;
    std::deque<Cell> m_cells;
};

} // namespace companions
