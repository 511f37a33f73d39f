/*
 * Keeps a selection exclusive by walking the parent's children when a button becomes selected, or
 * changes its group while selected. Each walk goes through selectedSibling, and a button without a
 * parent finds nobody. The colours of the states start from defaults, which initialiseComponents
 * replaces with those properties that the window has.
 */
#include "gui/widgets/group_button.h"

#include "gui/widgets/widget_property.h"

namespace gui {

GroupButton::GroupButton(const String& type, const String& name) : Button(type, name)
{
    static WidgetProperty<GroupButton> groupId(
        "GroupID", "0", &GroupButton::getGroupID, &GroupButton::setGroupID,
        "Property to get/set the radio button group ID.  Value is an unsigned integer number.");
    addProperty(&groupId);
    m_styles[Disabled].text = Colour(0xFF7F7F7F);
    setWantsMultiClickEvents(true);
}

GroupButton* GroupButton::from(Window* window)
{
    auto* button = dynamic_cast<GroupButton*>(window);
    return button && button->getType().find("GroupButton") != String::npos ? button : nullptr;
}

void GroupButton::initialiseComponents()
{
    // The order has to be that of enumGroupButtonState, because the index of a name is also the
    // index of its style.
    constexpr const char* stateNames[] = {"Normal", "Hover", "Pushed", "Disabled", "Selected"};
    for (size_t state = 0; state < m_styles.size(); ++state) {
        if (const String name = String(stateNames[state]) + "TextColour"; isPropertyPresent(name))
            m_styles[state].text = CEGUI::PropertyHelper<ColourRect>::fromString(getProperty(name));
        if (const String name = String(stateNames[state]) + "BorderColour"; isPropertyPresent(name))
            m_styles[state].outline = CEGUI::PropertyHelper<Colour>::fromString(getProperty(name));
    }
}

void GroupButton::setGroupID(unsigned id)
{
    m_groupId = id;
    // A selected button that joins a group wins over the one that was selected there.
    if (isSelected())
        deselectOtherButtonsInGroup();
}

GroupButton* GroupButton::selectedSibling(size_t index) const
{
    // The parent is not tested here, so callers have to make sure that there is one.
    GroupButton* sibling = from(getParent()->getChildAtIdx(index));
    return sibling && sibling->isSelected() && sibling->m_groupId == m_groupId ? sibling : nullptr;
}

GroupButton* GroupButton::getSelectedButtonInGroup() const
{
    for (size_t i = 0; getParent() && i < getParent()->getChildCount(); ++i)
        if (GroupButton* selected = selectedSibling(i))
            return selected;
    return nullptr;
}

void GroupButton::deselectOtherButtonsInGroup() const
{
    if (!from(const_cast<GroupButton*>(this)))
        return;
    for (size_t i = 0; getParent() && i < getParent()->getChildCount(); ++i)
        if (GroupButton* selected = selectedSibling(i); selected && selected != this)
            selected->setSelected(false);
}

void GroupButton::onSelectStateChange(WindowEventArgs& e)
{
    // Deselecting a sibling leads here too, and ends here; so the walk below doesn't start another
    // one.
    if (!isSelected())
        return;
    // Comes before the event, so that a handler that asks for the group's selected button gets
    // this one.
    deselectOtherButtonsInGroup();
    fireEvent(EventSelectStateChanged, e, EventNamespace);
}

void GroupButton::setStateTextColour(enumGroupButtonState state, const ColourRect& colours)
{
    // A negative state becomes a huge index in this test and is refused as well.
    if (isState(state))
        m_styles[state].text = colours;
    invalidate();
}

void GroupButton::setStateBordcerColour(enumGroupButtonState state, const Colour& colour)
{
    if (isState(state))
        m_styles[state].outline = colour;
    invalidate();
}

GroupButton::enumGroupButtonState GroupButton::currentState() const
{
    // The first that applies wins: a selected button under the pointer has the colours of Hover,
    // not of Selected.
    if (isEffectiveDisabled())
        return Disabled;
    if (isHovering())
        return Hover;
    if (isPushed())
        return Pushed;
    return isSelected() ? Selected : Normal;
}

} // namespace gui
