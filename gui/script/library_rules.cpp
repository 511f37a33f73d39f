#include "gui/script/library_rules.h"

#include "gui/window/window_extras.h"
#include "script/objects.h"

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

/// The library keeps the addresses of windows that have died, such as a tip's target.
Identity identifyElement(const void* object)
{
    const auto* element = static_cast<const CEGUI::Element*>(object);
    Identity identity = ::script::identityOf(element);
    identity.life = isWindow(object) ? of(static_cast<const Window&>(*element)).life.token() : deadToken();
    return identity;
}

/// Our list and tree items know when their list has deleted them.
template <class Item>
Identity identifyItem(const void* object)
{
    Identity identity = withLibrary<Item>(object);
    if (const auto* life = dynamic_cast<const base::Life*>(static_cast<const Item*>(object)))
        identity.life = life->token();
    return identity;
}

constexpr Family kElements{.identify = identifyElement};
constexpr Family kEventArguments{.identify = withLibrary<EventArgs>};
constexpr Family kSingletons{.identify = withLibrary<void>};
constexpr Family kResources{.identify = withLibrary<void>, .mayBeNil = true};
constexpr Family kListItems{.identify = identifyItem<CEGUI::ListboxItem>, .mayBeNil = true};
constexpr Family kTreeItems{.identify = identifyItem<CEGUI::TreeItem>, .mayBeNil = true};
constexpr Family kValues{.isValue = true};

constexpr std::pair<const char*, const Family*> kFamilies[] = {
    {"CEGUI::Element", &kElements},
    {"CEGUI::Window", &kElements},
    {"CEGUI::EventArgs", &kEventArguments},
    {"CEGUI::System", &kSingletons},
    {"CEGUI::GUIContext", &kSingletons},
    {"CEGUI::WindowManager", &kSingletons},
    {"CEGUI::ImageManager", &kSingletons},
    {"CEGUI::FontManager", &kSingletons},
    {"CEGUI::Font", &kResources},
    {"CEGUI::Image", &kResources},
    {"CEGUI::ListboxItem", &kListItems},
    {"CEGUI::TreeItem", &kTreeItems},
    {"CEGUI::UDim", &kValues},
    {"CEGUI::UBox", &kValues},
    {"CEGUI::Vector2<float>", &kValues},
    {"CEGUI::Vector3<float>", &kValues},
    {"CEGUI::Size<float>", &kValues},
    {"CEGUI::Rect<float>", &kValues},
    {"CEGUI::Vector2<CEGUI::UDim>", &kValues},
    {"CEGUI::Size<CEGUI::UDim>", &kValues},
    {"CEGUI::Rect<CEGUI::UDim>", &kValues},
    {"CEGUI::Colour", &kValues},
    {"CEGUI::ColourRect", &kValues},
    {"CEGUI::GeometryBuffer", &kValues}, // a part of its window
};

} // namespace

void installLibraryRules(lua_State* state)
{
    for (const auto& [root, family] : kFamilies)
        ::script::setFamily(state, root, *family);
}

void endLibraryLife()
{
    libraryLife.endLife();
}

} // namespace gui
