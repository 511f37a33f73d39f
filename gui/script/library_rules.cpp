#include "gui/script/library_rules.h"

#include "gui/widgets/lists/list_item.h"
#include "gui/widgets/lists/tree.h"
#include "gui/window/window_extras.h"
#include "script/binding_support.h"
#include "script/forgetting.h"

#include <lua.hpp>

namespace gui {
namespace {

using ::script::Family;
using ::script::Identity;

base::Life libraryLife;

template <class T>
Identity withLibrary(const void* object)
{
    Identity identity = ::script::identityOf(static_cast<const T*>(object));
    identity.life = libraryLife.token();
    return identity;
}

base::LifeToken deadToken()
{
    const base::Life life;
    return life.token();
}

/// Scripts may make some, which they have to delete even after the library's end.
Identity identifyEventArguments(const void* object)
{
    return ::script::identityOf(static_cast<const EventArgs*>(object));
}

/// The library keeps the addresses of windows that have died, such as a tip's target.
Identity identifyElement(const void* object)
{
    const auto* element = static_cast<const CEGUI::Element*>(object);
    Identity identity = ::script::identityOf(element);
    identity.life = isWindow(object) ? of(static_cast<const Window&>(*element)).life.token() : deadToken();
    return identity;
}

/// Animations hand out those of windows, and the parts of rich texts are some too.
Identity identifyEventSet(const void* object)
{
    Identity identity = withLibrary<CEGUI::EventSet>(object);
    const auto* events = static_cast<const CEGUI::EventSet*>(object);
    if (const auto* window = dynamic_cast<const Window*>(events))
        identity.life = of(*window).life.token();
    else if (const auto* life = dynamic_cast<const base::Life*>(events))
        identity.life = life->token();
    return identity;
}

/// Ours end when their window does, or gets another.
Identity identifyEffect(const void* object)
{
    Identity identity = withLibrary<CEGUI::RenderEffect>(object);
    if (const auto* life = dynamic_cast<const base::Life*>(static_cast<const CEGUI::RenderEffect*>(object)))
        identity.life = life->token();
    return identity;
}

template <class Item, class Ours>
Ours* ourItem(const void* object)
{
    return dynamic_cast<Ours*>(const_cast<Item*>(static_cast<const Item*>(object)));
}

/// Our list and tree items know when their list has deleted them.
template <class Item, class Ours>
Identity identifyItem(const void* object)
{
    Identity identity = withLibrary<Item>(object);
    if (Ours* item = ourItem<Item, Ours>(object)) {
        identity.life = item->token();
        if (std::exchange(item->wasKeptByScript, false))
            item->setAutoDeleted(false);
    }
    return identity;
}

/// Then an item belongs to its list alone, even if a script had kept that from deleting it.
template <class Item, class Ours>
void leaveToList(void* object)
{
    Ours* item = ourItem<Item, Ours>(object);
    if (item && !isInList(*item)) {
        delete item;
    } else if (item && !item->isAutoDeleted()) {
        item->wasKeptByScript = true;
        item->setAutoDeleted(true);
    }
}

constexpr Family kElements{.identify = identifyElement};
constexpr Family kEventSets{.identify = identifyEventSet};
constexpr Family kEffects{.identify = identifyEffect};
constexpr Family kEventArguments{.identify = identifyEventArguments};
constexpr Family kSingletons{.identify = withLibrary<void>};
constexpr Family kFonts{.identify = withLibrary<CEGUI::Font>, .mayBeNil = true};
constexpr Family kImages{.identify = withLibrary<CEGUI::Image>, .mayBeNil = true};
constexpr Family kListItems{.identify = identifyItem<CEGUI::ListboxItem, ListboxTextItem>, .mayBeNil = true};
constexpr Family kTreeItems{.identify = identifyItem<CEGUI::TreeItem, TreeItem>, .mayBeNil = true};
template <class T>
constexpr Family kValues{.pushCopy = [](lua_State* state, const void* value, const char* type) {
    ::script::pushCopy(state, *static_cast<const T*>(value), type);
}};

constexpr std::pair<const char*, const Family*> kFamilies[] = {
    {"CEGUI::Element", &kElements},
    {"CEGUI::Window", &kElements},
    {"CEGUI::EventArgs", &kEventArguments},
    {"CEGUI::System", &kSingletons},
    {"CEGUI::GUIContext", &kSingletons},
    {"CEGUI::Renderer", &kSingletons},
    {"CEGUI::Logger", &kSingletons},
    {"CEGUI::WindowManager", &kSingletons},
    {"CEGUI::WindowFactoryManager", &kSingletons},
    {"CEGUI::WidgetLookManager", &kSingletons},
    {"CEGUI::SchemeManager", &kSingletons},
    {"CEGUI::ImageManager", &kSingletons},
    {"CEGUI::FontManager", &kSingletons},
    {"CEGUI::AnimationManager", &kSingletons},
    {"CEGUI::Interpolator", &kSingletons},
    {"CEGUI::EventSet", &kEventSets},
    {"CEGUI::RenderEffect", &kEffects},
    {"CEGUI::Font", &kFonts},
    {"CEGUI::Image", &kImages},
    {"CEGUI::ListboxItem", &kListItems},
    {"CEGUI::TreeItem", &kTreeItems},
    {"CEGUI::UDim", &kValues<CEGUI::UDim>},
    {"CEGUI::UBox", &kValues<CEGUI::UBox>},
    {"CEGUI::UVector2", &kValues<CEGUI::UVector2>},
    {"CEGUI::USize", &kValues<CEGUI::USize>},
    {"CEGUI::URect", &kValues<CEGUI::URect>},
    {"CEGUI::Vector2<float>", &kValues<Vector2f>},
    {"CEGUI::Vector3<float>", &kValues<CEGUI::Vector3f>},
    {"CEGUI::Size<float>", &kValues<CEGUI::Sizef>},
    {"CEGUI::Rect<float>", &kValues<Rectf>},
    {"CEGUI::Quaternion", &kValues<CEGUI::Quaternion>},
    {"CEGUI::Colour", &kValues<Colour>},
    {"CEGUI::ColourRect", &kValues<CEGUI::ColourRect>},
};

} // namespace

void installLibraryRules(lua_State* state)
{
    for (const auto& [root, family] : kFamilies)
        ::script::setFamily(state, root, *family);
    ::script::whenForgotten(kListItems, leaveToList<CEGUI::ListboxItem, ListboxTextItem>);
    ::script::whenForgotten(kTreeItems, leaveToList<CEGUI::TreeItem, TreeItem>);
}

void endLibraryLife()
{
    libraryLife.endLife();
}

} // namespace gui
