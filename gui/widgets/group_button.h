#pragma once

#include "gui/widgets/buttons.h"

#include <array>

namespace gui {

/// Of the buttons that share a parent and a group id, selecting one deselects the others. Only being selected fires
/// EventSelectStateChanged. It takes the name of its window type, which has to contain "GroupButton", to join in.
class GroupButton : public Button<CEGUI::ToggleButton> {
public:
    static inline const String WidgetTypeName{"CEGUI/GroupButton"}, EventNamespace{"GroupButton"};

    enum enumGroupButtonState : int { Normal, Hover, Pushed, Disabled, Selected };

    GroupButton(const String& type, const String& name);

    /// Null for a window that is none, or whose type is not named like one.
    static GroupButton* from(Window* window);

    void setGroupID(unsigned id);
    unsigned getGroupID() const { return m_groupId; }
    /// It may be this one. Null when there is none.
    GroupButton* getSelectedButtonInGroup() const;

    // The caption's colours. A setter ignores an unknown state, a getter takes it for Normal.
    void setStateTextColour(enumGroupButtonState state, const ColourRect& colours);
    void setStateBordcerColour(enumGroupButtonState state, const Colour& colour);
    const ColourRect& GetStateColour(enumGroupButtonState state) const { return styleOf(state).text; }
    const Colour& GetStateBorderColour(enumGroupButtonState state) const { return styleOf(state).outline; }
    const ColourRect& GetStateColour() const { return GetStateColour(currentState()); }
    const Colour& GetStateBorderColour() const { return GetStateBorderColour(currentState()); }

    void initialiseComponents() override;

protected:
    bool getPostClickSelectState() const override { return true; }
    void onSelectStateChange(WindowEventArgs& e) override;
    void deselectOtherButtonsInGroup() const;

private:
    struct Style {
        ColourRect text{Colour(0xFFFFFFFF)};
        Colour outline{0xFF000000};
    };

    enumGroupButtonState currentState() const;
    bool isState(enumGroupButtonState state) const { return static_cast<size_t>(state) < m_styles.size(); }
    const Style& styleOf(enumGroupButtonState state) const { return m_styles[isState(state) ? state : Normal]; }
    /// The sibling of that index, if it is a selected button of this group.
    GroupButton* selectedSibling(size_t index) const;

    unsigned m_groupId = 0;
    std::array<Style, 5> m_styles;
};

} // namespace gui
