#pragma once

#include "game/role/data/attributes.h"
#include "game/role/data/pending_points.h"
#include "ui/framework/child.h"

/// The buttons with which a panel's points are spread. Their names begin with `root`, the pane that holds them, which
/// not every layout has.
class PointControls : public ui::WindowOwner {
public:
    struct Reactions {
        std::function<void(PendingPoints::Type type, bool add)> change;
        std::function<void()> confirm;
        std::function<void()> recommend = {}; ///< There is a button only if it is given.
    };

    PointControls(const std::string& root, const gui::String& layout, const Reactions& reactions);
    /// Without attributes all is empty. While the server has yet to take the points, nobody can change them.
    void show(const Attributes* attributes, const PendingPoints& points, bool areSent);
    bool showsSent() const { return m_showsSent; }

private:
    template <class T>
    using Row = ui::Children<T, PendingPoints::kTypeCount>;

    ui::Child<> m_free;
    Row<gui::Window> m_values;
    Row<CEGUI::PushButton> m_more;
    Row<CEGUI::PushButton> m_less;
    ui::Button m_confirm;
    std::optional<ui::Button> m_recommend;
    bool m_showsSent = false;
};
