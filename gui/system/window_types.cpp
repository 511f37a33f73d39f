#include "gui/system/window_types.h"

#include "gui/resources/xml_document.h"
#include "gui/richtext/box_renderer.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/buttons.h"
#include "gui/widgets/cells/game_box.h"
#include "gui/widgets/cells/item_table.h"
#include "gui/widgets/cells/skill_box.h"
#include "gui/widgets/columns/group_button_tree.h"
#include "gui/widgets/columns/panelbox.h"
#include "gui/widgets/columns/special_tree.h"
#include "gui/widgets/component_tip.h"
#include "gui/widgets/editbox.h"
#include "gui/widgets/group_button.h"
#include "gui/widgets/lists/listbox.h"
#include "gui/widgets/lists/multi_column_list.h"
#include "gui/widgets/lists/tree.h"
#include "gui/widgets/message_tip.h"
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

template <class Renderer>
class RendererFactory : public CEGUI::WindowRendererFactory {
public:
    using WindowRendererFactory::WindowRendererFactory;

    CEGUI::WindowRenderer* create() override { return new Renderer(getName()); }
    void destroy(CEGUI::WindowRenderer* renderer) override { delete renderer; }
};

using TypeTargets = std::map<String, String, CEGUI::StringFastLessCompare>;

/// What each alias and each mapped type stands for.
TypeTargets typeTargets()
{
    const auto& types = CEGUI::WindowFactoryManager::getSingleton();
    TypeTargets targets;
    for (auto mappings = types.getFalagardMappingIterator(); !mappings.isAtEnd(); ++mappings)
        targets[mappings.getCurrentKey()] = mappings.getCurrentValue().d_baseType;
    for (auto aliases = types.getAliasIterator(); !aliases.isAtEnd(); ++aliases)
        targets[aliases.getCurrentKey()] = aliases.getCurrentValue().getActiveTarget();
    return targets;
}

/// The window type that an entry of a scheme makes, and what that stands for. Empty for other entries.
std::pair<String, String> typeIn(const XmlElement& entry)
{
    if (entry.name == "WindowAlias")
        return {entry.attribute("alias"), entry.attribute("target")};
    if (entry.name == "FalagardMapping")
        return {entry.attribute("windowType"), entry.attribute("targetType")};
    return {};
}

bool leadsBack(const TypeTargets& targets, const String& type, const String& target)
{
    const String* next = &target;
    for (size_t steps = 0; steps <= targets.size(); ++steps) {
        if (*next == type)
            return true;
        const auto entry = targets.find(*next);
        if (entry == targets.end())
            break;
        next = &entry->second;
    }
    return false;
}

} // namespace

template <class... Windows>
void WindowTypes::addWindows()
{
    const auto add = [this](std::unique_ptr<CEGUI::WindowFactory> factory) {
        auto& manager = CEGUI::WindowFactoryManager::getSingleton();
        manager.removeFactory(factory->getTypeName());
        manager.addFactory(m_windows.emplace_back(std::move(factory)).get());
    };
    (add(std::make_unique<CEGUI::TplWindowFactory<Windows>>()), ...);
}

template <class... LibraryWindows>
void WindowTypes::extendWindows()
{
    addWindows<Extended<LibraryWindows>...>();
}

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
               FrameWindow, Titlebar, GridLayoutContainer, ItemListbox, ScrollablePane, Spinner, TabControl, Tooltip,
               ScrolledContainer, Scrollbar, Listbox, MultiColumnList, Tree, ProgressBar, Menubar, PopupMenu, MenuItem,
               HorizontalLayoutContainer, VerticalLayoutContainer>();
    addWindows<ItemTable, ItemCell, ItemCellGeneral, SkillBox, GameBox, GroupButton, ProgressBarTwoValue>();
    addWindows<SpecialTree, GroupBtnTree, Panelbox, IrregularFigure, AnimationButton, IrregularButton, AnimateText,
               Switch, AutoScrollStaticText>();

    // The library's classes that need nothing but what all windows get.
    using namespace CEGUI;
    extendWindows<DragContainer, ClippedContainer, Combobox, ItemEntry, ListHeader, ListHeaderSegment, Slider, GroupBox,
                  LayoutCell>();

    // Rich text, and the windows that go with it.
    addWindows<RichEditbox, MessageTip, CompnentTip, LinkText>();
    addRenderer<FalagardRichEditbox>("Falagard/RichEditbox");
    addRenderer<FalagardCompnenttip>("Falagard/CompnentTip");
    addRenderer<FalagardLinkText>("Falagard/LinkText");

    auto& manager = WindowFactoryManager::getSingleton();
    manager.addWindowTypeAlias("DefaultGUISheet", GUISheet::WidgetTypeName);
    manager.addWindowTypeAlias("CEGUI/Checkbox", Checkbox::WidgetTypeName);

    addRenderer<FalagardButton>("Falagard/Button");
    addRenderer<FalagardDefault>("Falagard/Default");
    addRenderer<gui::FalagardEditbox>("Falagard/Editbox");
    addRenderer<FalagardFrameWindow>("Falagard/FrameWindow");
    addRenderer<FalagardItemEntry>("Falagard/ItemEntry");
    addRenderer<FalagardListHeader>("Falagard/ListHeader");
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
    addRenderer<FalagardTabControl>("Falagard/TabControl");
    addRenderer<FalagardTitlebar>("Falagard/Titlebar");
    addRenderer<gui::FalagardToggleButton>("Falagard/ToggleButton");
    addRenderer<FalagardTooltip>("Falagard/Tooltip");
    addRenderer<FalagardItemListbox>("Falagard/ItemListbox");
    addRenderer<FalagardTree>("Falagard/Tree");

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

bool canCreateWindow(const String& type)
{
    const auto& factories = CEGUI::WindowFactoryManager::getSingleton();
    if (!factories.isFalagardMappedType(type))
        return factories.isFactoryPresent(type);
    const auto& mapping = factories.getFalagardMappingForType(type);
    return factories.isFactoryPresent(mapping.d_baseType) &&
           CEGUI::WindowRendererManager::getSingleton().isFactoryPresent(mapping.d_rendererType) &&
           CEGUI::WidgetLookManager::getSingleton().isWidgetLookAvailable(mapping.d_lookName);
}

bool wouldStandForItself(const String& type, const String& target)
{
    return leadsBack(typeTargets(), type, target);
}

void dropEndlessTypes(XmlElement& scheme)
{
    TypeTargets targets = typeTargets();
    for (const XmlElement& entry : scheme.children)
        if (const auto [type, target] = typeIn(entry); !type.empty())
            targets[type] = target;
    std::erase_if(scheme.children, [&](const XmlElement& entry) {
        const auto [type, target] = typeIn(entry);
        const bool isEndless = !type.empty() && leadsBack(targets, type, target);
        if (isEndless)
            logError("The window type '" + type + "' stands for itself.");
        return isEndless;
    });
}

} // namespace gui
