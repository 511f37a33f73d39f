/*
 * Helpers through which the UI creates, refers to, moves and labels windows. They allow for a skin
 * that lacks a type and for windows that are destroyed by others, so a caller gets a plain window
 * or null to deal with.
 */
#include "ui/framework/windows.h"

#include "gui/system/window_types.h"
#include "gui/text/strings.h"
#include "gui/window/property_access.h"
#include "gui/window/window_extras.h"

namespace ui {
namespace {

/// A widget only gets its parts from a look, so a type of the skin serves better than the bare class.
gui::String typeOfClass(const gui::String& className)
{
    if (className == CEGUI::DefaultWindow::WidgetTypeName)
        return className;
    const auto& factories = CEGUI::WindowFactoryManager::getSingleton();
    for (auto mappings = factories.getFalagardMappingIterator(); !mappings.isAtEnd(); ++mappings) {
        const gui::String type = mappings.getCurrentKey();
        // The mapping's base type may be an alias, so it is resolved before the comparison. The
        // first type that fits and can be created wins.
        if (factories.getDereferencedAliasType(factories.getFalagardMappingForType(type).d_baseType) == className &&
            gui::canCreateWindow(type))
            return type;
    }
    return className;
}

} // namespace

WindowRef::WindowRef(gui::Window* window) : m_window(window)
{
    if (window)
        m_life = gui::of(window).life.token();
}

gui::Window* WindowRef::get() const
{
    // The order matters: isDying reads the window itself, so the life token must first show that
    // it still exists.
    return m_window && m_life.alive() && !gui::isDying(*m_window) ? m_window : nullptr;
}

void destroyWindow(gui::Window* window)
{
    if (window && !gui::isDying(*window))
        CEGUI::WindowManager::getSingleton().destroyWindow(window);
}

gui::Window& createWindow(std::initializer_list<const char*> types, const gui::String& name)
{
    const auto type = std::ranges::find_if(types, gui::canCreateWindow);
    return *CEGUI::WindowManager::getSingleton().createWindow(type != types.end() ? *type : "DefaultWindow", name);
}

gui::Window& createStandIn(const gui::String& className)
{
    gui::Window* window = CEGUI::WindowManager::getSingleton().createWindow(typeOfClass(className));
    // Code written for the real window may ask for properties that this type lacks.
    gui::standInForMissingProperties(*window);
    if (auto* list = dynamic_cast<CEGUI::MultiColumnList*>(window))
        list->addColumn({}, 0, {1, 0}); // without one it takes no rows
    window->hide();
    return *window;
}

void moveTo(gui::Window& window, gui::Vector2f onScreen)
{
    // Only the pixel offsets change, the relative parts stay. A window at (100, 50) that is to be
    // at (130, 40) gets 30 added to x and 10 taken from y, whatever its parent's position.
    const gui::Vector2f way = onScreen - window.getPixelPosition();
    window.setPosition(window.getPosition() + CEGUI::UVector2({0, way.d_x}, {0, way.d_y}));
}

void setText(gui::Window& window, const gui::String& markup)
{
    if (window.getText() != markup)
        window.setText(markup);
}

void setPlainText(gui::Window& window, std::wstring_view text)
{
    const gui::String plain = gui::fromWide(text);
    // Escaped only where tags are parsed; elsewhere the escape signs themselves would show.
    setText(window, window.isTextParsingEnabled() ? gui::escapeMarkup(plain) : plain);
}

} // namespace ui
