/*
 * Gives the library its window classes and renderers, builds windows from them, and finds window
 * types that lead back to themselves. registerAll fills the library's managers with factories that
 * WindowTypes owns; mappings may then join a class, a renderer and a look under further type
 * names. createWindow asks canCreateWindow, makes the bare class and then dresses it. For the
 * search, makings turns mappings, aliases and looks into one graph for EndlessSearch to walk:
 * wouldBeEndless tries out a type before it is registered, and dropEndlessTypes clears out those
 * that already are.
 */
#include "gui/system/window_types.h"

#include "gui/richtext/box_renderer.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/buttons.h"
#include "gui/widgets/cells/game_box.h"
#include "gui/widgets/cells/item_table.h"
#include "gui/widgets/cells/skill_box.h"
#include "gui/widgets/columns/group_button_tree.h"
#include "gui/widgets/columns/panelbox.h"
#include "gui/widgets/columns/special_tree.h"
#include "gui/widgets/editbox.h"
#include "gui/widgets/group_button.h"
#include "gui/widgets/lists/listbox.h"
#include "gui/widgets/lists/multi_column_list.h"
#include "gui/widgets/lists/tree.h"
#include "gui/widgets/menus.h"
#include "gui/widgets/progress_bars.h"
#include "gui/widgets/renderers/editbox_renderers.h"
#include "gui/widgets/renderers/standard_renderers.h"
#include "gui/widgets/renderers/static_text.h"
#include "gui/widgets/scrolling/scrollable_pane.h"
#include "gui/widgets/special/animation_button.h"
#include "gui/widgets/special/irregular.h"
#include "gui/widgets/special/link_text.h"
#include "gui/widgets/special/moving_texts.h"
#include "gui/widgets/special/switch.h"
#include "gui/widgets/standard.h"
#include "gui/widgets/tab_control.h"
#include "gui/widgets/tips/component_tip.h"
#include "gui/widgets/tips/message_tip.h"
#include "gui/widgets/tips/tooltip.h"
#include "gui/window/internals.h"

#include <CEGUI/WindowRendererSets/Core/Button.h>
#include <CEGUI/WindowRendererSets/Core/Default.h>
#include <CEGUI/WindowRendererSets/Core/FrameWindow.h>
#include <CEGUI/WindowRendererSets/Core/ItemEntry.h>
#include <CEGUI/WindowRendererSets/Core/ItemListbox.h>
#include <CEGUI/WindowRendererSets/Core/ListHeader.h>
#include <CEGUI/WindowRendererSets/Core/ListHeaderSegment.h>
#include <CEGUI/WindowRendererSets/Core/Listbox.h>
#include <CEGUI/WindowRendererSets/Core/MenuItem.h>
#include <CEGUI/WindowRendererSets/Core/Menubar.h>
#include <CEGUI/WindowRendererSets/Core/PopupMenu.h>
#include <CEGUI/WindowRendererSets/Core/ScrollablePane.h>
#include <CEGUI/WindowRendererSets/Core/Scrollbar.h>
#include <CEGUI/WindowRendererSets/Core/Slider.h>
#include <CEGUI/WindowRendererSets/Core/Static.h>
#include <CEGUI/WindowRendererSets/Core/TabControl.h>
#include <CEGUI/WindowRendererSets/Core/Titlebar.h>
#include <CEGUI/WindowRendererSets/Core/Tooltip.h>
#include <CEGUI/WindowRendererSets/Core/Tree.h>

namespace gui {
namespace {

// Makes renderers of one class. Each is given the factory's name, so one class can serve several
// names, as FalagardButton does for Falagard/Button and Falagard/SystemButton.
template <class Renderer>
class RendererFactory : public CEGUI::WindowRendererFactory {
public:
    using WindowRendererFactory::WindowRendererFactory;

    CEGUI::WindowRenderer* create() override { return new Renderer(getName()); }
    void destroy(CEGUI::WindowRenderer* renderer) override { delete renderer; }
};

/// They look for the parts or the renderer that a look gives them whenever they are resized.
constexpr const char* kTypesThatNeedALook[] = {
    "CEGUI/Combobox", "CEGUI/ComboDropList",   "CEGUI/FrameWindow",      "CEGUI/GroupBox",   "CEGUI/ItemListbox",
    "CEGUI/Listbox",  "CEGUI/Menubar",         "CEGUI/MessageTip",       "CEGUI/PopupMenu",  "CEGUI/ScrollablePane",
    "CEGUI/Spinner",  "CEGUI/MultiColumnList", "CEGUI/MultiLineEditbox", "CEGUI/TabControl", "CEGUI/Tree",
};

/// What each window type and each look leads to: the type that it stands for, its look, and the parts of that.
using Makings = std::map<String, std::vector<String>, CEGUI::StringFastLessCompare>;

// Types and looks share one map and may have the same name. The prefix keeps their keys apart, and
// tells dropEndlessTypes which entries are looks.
constexpr char kLookKey[] = "look ";

String lookKey(const String& look)
{
    return kLookKey + look;
}

// If type T has the look L, and L has a part of type T, then T leads to "look L" and that back to
// T. So a window that would contain itself shows up as a circle, just like an alias of itself.
Makings makings()
{
    const auto& types = CEGUI::WindowFactoryManager::getSingleton();
    Makings makings;
    for (auto mappings = types.getFalagardMappingIterator(); !mappings.isAtEnd(); ++mappings) {
        const auto& mapping = mappings.getCurrentValue();
        // The type stands first, here and in an alias's entry, and dropEndlessTypes takes it from
        // there.
        makings[mappings.getCurrentKey()] = {mapping.d_baseType, lookKey(mapping.d_lookName)};
    }
    for (auto aliases = types.getAliasIterator(); !aliases.isAtEnd(); ++aliases)
        makings[aliases.getCurrentKey()] = {aliases.getCurrentValue().getActiveTarget()};
    for (const auto& [name, look] : CEGUI::WidgetLookManager::getSingleton().getWidgetLookPointerMap()) {
        std::vector<String>& parts = makings[lookKey(name)];
        parts.push_back(lookKey(look->getInheritedWidgetLookName()));
        // A part is entered both by its type and by its look, as a circle may close through
        // either.
        for (const auto& [partName, part] : look->getWidgetComponentMap()) {
            parts.push_back(part->getBaseWidgetType());
            parts.push_back(lookKey(part->getWidgetLookName()));
        }
    }
    return makings;
}

/// Whether following them from there would never end.
class EndlessSearch {
public:
    explicit EndlessSearch(Makings makings) : m_makings(std::move(makings)) {}

    // Walks in depth and remembers each answer. If A stands for B and B for A, then A is noted as
    // true, B is looked at, A is met again and says true, and so both are endless. A type C that
    // stands for A is endless too, though no circle runs through it. A plain class leads nowhere
    // and is not.
    bool isEndless(const String& start)
    {
        const auto [known, isNew] = m_answers.emplace(start, true); // which holds if it is met again below itself
        if (!isNew)
            return known->second;
        // The calls below add entries to both maps while this list is being read; m_makings[start]
        // even makes an empty one for a name that has none. That works because a std::map keeps
        // iterators and references valid on insertion, so another container can't simply take its
        // place.
        return known->second =
                   std::ranges::any_of(m_makings[start], [this](const String& next) { return isEndless(next); });
    }

private:
    Makings m_makings;
    std::map<String, bool, CEGUI::StringFastLessCompare> m_answers;
};

// The renderer has to come before the look, as the library refuses a look for a window without a
// renderer.
void dress(Window& window, const String& type, const CEGUI::WindowFactoryManager::FalagardWindowMapping& mapping)
{
    // The member is protected in the library. Naming it through Opened gives a pointer to member
    // that can be applied to any window.
    window.*& internals::Opened::d_falagardType = type;
    window.setWindowRenderer(mapping.d_rendererType);
    window.setLookNFeel(mapping.d_lookName);
}

} // namespace

// Registers the classes from left to right. A factory that already has the type name, such as the
// library's own, is taken out first, because the manager accepts a name only once. So a later
// class replaces an earlier one with the same type name.
template <class... Windows>
void WindowTypes::addWindows()
{
    const auto add = [this](std::unique_ptr<CEGUI::WindowFactory> factory) {
        auto& manager = CEGUI::WindowFactoryManager::getSingleton();
        manager.removeFactory(factory->getTypeName());
        // The manager gets a bare pointer. When the vector grows it moves its unique_ptrs, but the
        // factories stay where they are.
        manager.addFactory(m_windows.emplace_back(std::move(factory)).get());
    };
    (add(std::make_unique<CEGUI::TplWindowFactory<Windows>>()), ...);
}

// Registers each library class wrapped in Extended, in place of the bare class.
template <class... LibraryWindows>
void WindowTypes::extendWindows()
{
    addWindows<Extended<LibraryWindows>...>();
}

// Unlike addWindows this removes nothing first, and the library refuses a renderer name that it
// already has. So a name may be given only once, and registerAll run only once.
template <class Renderer>
void WindowTypes::addRenderer(const String& name)
{
    m_renderers.push_back(std::make_unique<RendererFactory<Renderer>>(name));
    CEGUI::WindowRendererManager::getSingleton().addFactory(m_renderers.back().get());
}

void WindowTypes::registerAll()
{
    // Our own classes, each under its WidgetTypeName. A new widget goes here, and its renderer at the end.
    addWindows<GUISheet, Checkbox, PushButton, RadioButton, TabButton, Thumb, Editbox, MultiLineEditbox, ComboDropList,
               FrameWindow, Titlebar, ListHeaderSegment, GridLayoutContainer, ItemListbox, ScrollablePane, Slider,
               Spinner, TabControl, Tooltip, ScrolledContainer, Scrollbar, Combobox, Listbox, MultiColumnList, Tree,
               ProgressBar, Menubar, PopupMenu, MenuItem, HorizontalLayoutContainer, VerticalLayoutContainer>();
    addWindows<ItemTable, ItemCell, ItemCellGeneral, SkillBox, GameBox, GroupButton, ProgressBarTwoValue>();
    addWindows<SpecialTree, GroupBtnTree, Panelbox, IrregularFigure, AnimationButton, IrregularButton, AnimateText,
               Switch, AutoScrollStaticText>();

    // The library's classes that need nothing but what all windows get.
    using namespace CEGUI;
    // From here on CEGUI's names are visible too, but those of namespace gui go before them: a
    // name that both have means ours, even without gui:: in front.
    extendWindows<DragContainer, ClippedContainer, ItemEntry, ListHeader, GroupBox, LayoutCell>();

    // Rich text, and the windows that go with it.
    addWindows<RichEditbox, MessageTip, CompnentTip, LinkText>();
    addRenderer<FalagardRichEditbox>("Falagard/RichEditbox");
    addRenderer<FalagardCompnenttip>("Falagard/CompnentTip");
    addRenderer<FalagardLinkText>("Falagard/LinkText");

    auto& manager = WindowFactoryManager::getSingleton();
    // The aliases lead to classes registered above, so those have to stay registered under their
    // WidgetTypeName.
    manager.addWindowTypeAlias("DefaultGUISheet", GUISheet::WidgetTypeName);
    manager.addWindowTypeAlias("CEGUI/Checkbox", Checkbox::WidgetTypeName);

    addRenderer<FalagardButton>("Falagard/Button");
    addRenderer<FalagardDefault>("Falagard/Default");
    addRenderer<gui::FalagardEditbox>("Falagard/Editbox");
    addRenderer<FalagardFrameWindow>("Falagard/FrameWindow");
    addRenderer<FalagardItemEntry>("Falagard/ItemEntry");
    addRenderer<gui::FalagardListHeader>("Falagard/ListHeader");
    addRenderer<FalagardListHeaderSegment>("Falagard/ListHeaderSegment");
    addRenderer<FalagardListbox>("Falagard/Listbox");
    addRenderer<FalagardMenubar>("Falagard/Menubar");
    addRenderer<FalagardMenuItem>("Falagard/MenuItem");
    addRenderer<gui::FalagardMultiColumnList>("Falagard/MultiColumnList");
    addRenderer<gui::FalagardMultiLineEditbox>("Falagard/MultiLineEditbox");
    addRenderer<FalagardPopupMenu>("Falagard/PopupMenu");
    addRenderer<gui::FalagardProgressBar>("Falagard/ProgressBar");
    addRenderer<FalagardScrollablePane>("Falagard/ScrollablePane");
    addRenderer<FalagardScrollbar>("Falagard/Scrollbar");
    addRenderer<FalagardSlider>("Falagard/Slider");
    addRenderer<FalagardStatic>("Falagard/Static");
    addRenderer<gui::FalagardStaticImage>("Falagard/StaticImage");
    addRenderer<gui::FalagardStaticText>("Falagard/StaticText");
    addRenderer<FalagardButton>("Falagard/SystemButton");
    addRenderer<gui::FalagardTabButton>("Falagard/TabButton");
    addRenderer<gui::FalagardTabControl>("Falagard/TabControl");
    addRenderer<FalagardTitlebar>("Falagard/Titlebar");
    addRenderer<gui::FalagardToggleButton>("Falagard/ToggleButton");
    addRenderer<FalagardTooltip>("Falagard/Tooltip");
    addRenderer<FalagardItemListbox>("Falagard/ItemListbox");
    addRenderer<FalagardTree>("Falagard/Tree");

    // These names are what a mapping gives as its d_rendererType. If one is changed here alone,
    // canCreateWindow refuses the types that still ask for the old one.
    addRenderer<WidgetRenderer<ItemTable>>("Falagard/ItemTable");
    addRenderer<WidgetRenderer<ItemCell>>("Falagard/ItemCell");
    addRenderer<WidgetRenderer<ItemCellGeneral>>("Falagard/ItemCellGeneral");
    addRenderer<WidgetRenderer<SkillBox>>("Falagard/SkillBox");
    addRenderer<WidgetRenderer<ProgressBarTwoValue>>("Falagard/ProgressBarTwoValue");
    addRenderer<WidgetRenderer<GameBox>>("Falagard/GameBox");
    addRenderer<WidgetRenderer<SpecialTree>>("Falagard/SpecialTree");
    addRenderer<WidgetRenderer<Column>>("Falagard/GroupBtnTree");
    addRenderer<WidgetRenderer<IrregularFigure>>("Falagard/IrregularFigure");
    addRenderer<WidgetRenderer<AnimationButton>>("Falagard/AnimationButton");
    addRenderer<WidgetRenderer<IrregularButton>>("Falagard/IrregularButton");
    addRenderer<WidgetRenderer<Switch>>("Falagard/Switch");
    addRenderer<FalagardAnimateText>("Falagard/AnimateText");
    addRenderer<FalagardAutoScrollStaticText>("Falagard/AutoScrollStaticText");
}

// A class such as CEGUI/Listbox is refused under its own name and under an alias of it, but
// accepted as the base of a mapping, since that brings a look.
bool canCreateWindow(const String& type)
{
    const auto& factories = CEGUI::WindowFactoryManager::getSingleton();
    if (!factories.isFalagardMappedType(type))
        return factories.isFactoryPresent(type) &&
               std::ranges::find(kTypesThatNeedALook, factories.getDereferencedAliasType(type)) ==
                   std::end(kTypesThatNeedALook);
    const auto& mapping = factories.getFalagardMappingForType(type);
    // A mapping can be registered while something that it names is not, so all three are looked
    // up.
    return factories.isFactoryPresent(mapping.d_baseType) &&
           CEGUI::WindowRendererManager::getSingleton().isFactoryPresent(mapping.d_rendererType) &&
           CEGUI::WidgetLookManager::getSingleton().isWidgetLookAvailable(mapping.d_lookName);
}

// Follows the mappings down, so a type mapped to another mapped type counts as the class at the
// bottom. The loop ends only where the mappings do, so a circle among them has to be removed by
// dropEndlessTypes first.
bool isTypeOf(const String& type, const String& className)
{
    const auto& factories = CEGUI::WindowFactoryManager::getSingleton();
    String base = type;
    while (factories.isFalagardMappedType(base))
        base = factories.getFalagardMappingForType(base).d_baseType;
    // Aliases are resolved for the type but not for className, which has to be the class's own
    // type name.
    return factories.getDereferencedAliasType(base) == className && canCreateWindow(type);
}

Window& createWindow(const String& type, const String& name)
{
    if (!canCreateWindow(type))
        throw CEGUI::UnknownObjectException("The window type '" + type + "' is unknown, or lacks its look.");
    const auto& types = CEGUI::WindowFactoryManager::getSingleton();
    auto& windows = CEGUI::WindowManager::getSingleton();
    const bool hasLook = types.isFalagardMappedType(type);
    // A mapped type is made as its base type and dressed here rather than by the library. So the
    // window is already at hand, and can be destroyed, if dressing it fails.
    Window& window = *windows.createWindow(hasLook ? types.getFalagardMappingForType(type).d_baseType : type, name);
    try {
        if (hasLook)
            dress(window, type, types.getFalagardMappingForType(type));
    } catch (...) {
        windows.destroyWindow(&window);
        throw;
    }
    return window;
}

// Tries the change on a copy of the graph and leaves the library as it is. If B already stands for
// A, asking whether A may stand for B follows A, B and A again, and answers true.
bool wouldBeEndless(const String& type, const String& target, const String& look)
{
    Makings changed = makings();
    changed[type] = {target, lookKey(look)};
    return EndlessSearch(std::move(changed)).isEndless(type);
}

void dropEndlessTypes()
{
    auto& types = CEGUI::WindowFactoryManager::getSingleton();
    // Taken once, so types can be removed from the library during the loop. The answers stay those
    // of the start: if A and B stand for each other and C for A, all three go, whichever comes
    // first.
    const Makings all = makings();
    EndlessSearch search(all);
    for (const auto& [type, target] : all) {
        if (type.find(kLookKey) == 0 || !search.isEndless(type))
            continue;
        logError("The window type '" + type + "' stands for itself, or has itself inside.");
        // The entry doesn't tell an alias from a mapping, so both are removed, and the library
        // passes over the one that isn't there. front() exists, as makings gives each type at
        // least its target.
        types.removeWindowTypeAlias(type, target.front());
        types.removeFalagardWindowMapping(type);
    }
}

} // namespace gui
