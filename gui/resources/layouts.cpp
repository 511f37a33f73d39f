/*
 * Builds CEGUI windows from layout XML. Files and texts alike end up in make, which checks the
 * root, drops faulty elements and starts with the first window or import it finds. From there the
 * work is recursive: makeWindow creates a window and fills it, and fill hands each part to take,
 * which may make, import or fill further windows. A Source goes down with the calls and carries
 * the file, the collected name prefix and the chain of importing files.
 */
#include "gui/resources/layouts.h"

#include "gui/resources/element_rules.h"
#include "gui/script/subscriptions.h"
#include "gui/system/error_place.h"
#include "gui/system/errors.h"
#include "gui/system/window_types.h"
#include "gui/window/property_access.h"
#include "gui/window/window_extras.h"

#include <CEGUI/GUILayout_xmlHandler.h>

#include <set>

namespace gui {
namespace {

// `*Parts` stands for the list in kLayoutGroups, so a Window and an AutoWindow may hold the same
// things. A new kind of part needs a rule here, a word in that list and a branch in take, which
// passes over names it doesn't know.
constexpr ElementRule kLayoutElements[] = {
    {"GUILayout", "version", "Window LayoutImport", 0, 1},
    {"Window", "type name", "*Parts"},
    {"AutoWindow", "namePath!", "*Parts"},
    {"LayoutImport", "filename! resourceGroup prefix", ""},
    {"Property", "name! value", ""},
    {"UserString", "name! value", ""},
    {"Event", "name! function!", ""},
};

constexpr WordGroup kLayoutGroups[] = {{"Parts", "Window AutoWindow LayoutImport Property UserString Event"}};

/// A fault costs only the step that it lies in. But what doesn't fit into memory may be had later, and so the whole
/// layout goes.
template <class Step>
bool attempt(Step step)
{
    try {
        step();
        return true;
    } catch (const std::bad_alloc&) {
        // This handler has to stand before the general one, which would otherwise swallow the lack
        // of memory and go on with half a layout.
        throw;
    } catch (...) {
        base::reportFailure("a layout's element");
        return false;
    }
}

// Lets a unique_ptr hold a window, which has to go back to the window manager and must not be
// deleted directly.
struct Destroy {
    void operator()(Window* window) const { CEGUI::WindowManager::getSingleton().destroyWindow(window); }
};

/// A file whose windows are being made.
struct Source {
    String file;
    String namePrefix;
    // Null for the outermost file. It points to a Source on the stack of a caller, which is still
    // running while the imported file is read.
    const Source* importer = nullptr;
};

Window* load(const Source& source, const String& resourceGroup, Window* parent);
void fill(Window& window, const XmlElement& element, const Source& source);

Window* createOrReplace(const String& type, const String& name)
{
    Window* window = nullptr;
    // The replacement keeps the name, so that later parts and scripts still find a window under
    // it. Its own creation isn't guarded: if that fails too, the exception goes to the caller.
    if (!attempt([&] { window = &createWindow(type, name); }))
        window = &createWindow(CEGUI::DefaultWindow::WidgetTypeName, name);
    return window;
}

/// For the windows, which outlast the reading.
const String* kept(const String& file)
{
    // A set never moves its entries, so the pointers stay valid as more files come in. Each name
    // is stored once, however many windows share it, and none is ever removed.
    static std::set<String> files;
    return &*files.insert(file).first;
}

Window* makeWindow(const XmlElement& element, const Source& source, Window* parent)
{
    const String name = element.attribute("name");
    const ErrorPlace place("window", name);
    // With the prefix "Shop_" a window "Buy" becomes "Shop_Buy". A window without a name stays
    // without one, or several would be called just "Shop_". Until release, any exception destroys
    // the window.
    std::unique_ptr<Window, Destroy> window(
        createOrReplace(element.attribute("type"), name.empty() ? name : source.namePrefix + name));
    // Joined to the parent before it is filled. If the parent refuses it, the window is destroyed
    // on return and none of its contents are made.
    if (parent && !attempt([&] { parent->addChild(window.get()); }))
        return nullptr;
    of(*window).layoutFile = kept(source.file);
    window->beginInitialisation();
    fill(*window, element, source);
    window->endInitialisation();
    return window.release();
}

Window* import(const XmlElement& element, const Source& importer, Window* parent)
{
    // Prefixes add up from the outside in: "A_" from the importer and "B_" from the element give
    // "A_B_" for the windows of the imported file.
    const Source source{element.attribute("filename"), importer.namePrefix + element.attribute("prefix"), &importer};
    // The walk starts with the importer itself, so a file that names itself directly is caught as
    // well. If a imports b and b imports a, the chain is b, a, and the second step matches. Below
    // a window the exception costs only this import; at the root it reaches whoever loads the
    // layout.
    for (const Source* outer = &importer; outer; outer = outer->importer)
        if (outer->file == source.file)
            throw CEGUI::InvalidRequestException("The layout '" + source.file + "' imports itself.");
    return load(source, element.attribute("resourceGroup"), parent);
}

/// A long value stands between the tags.
String valueOf(const XmlElement& element)
{
    String value = element.attribute("value");
    // An attribute that is there wins even when it is empty. Otherwise the pieces of text are
    // joined in order; child elements add nothing, as their own text is empty.
    if (!element.attributes.exists("value"))
        for (const XmlElement& child : element.children)
            value += child.text;
    return value;
}

// The windows that makeWindow and import return can be ignored here, since they already hang on
// `window`. An AutoWindow creates nothing: it fills a child that must exist by now, and getChild
// throws when there is none.
void take(const XmlElement& part, Window& window, const Source& source)
{
    if (part.name == "Window")
        makeWindow(part, source, &window);
    else if (part.name == "LayoutImport")
        import(part, source, &window);
    else if (part.name == "AutoWindow")
        fill(*window.getChild(part.attribute("namePath")), part, source);
    else if (part.name == "Property")
        setProperty(window, part.attribute("name"), valueOf(part));
    else if (part.name == "UserString")
        window.setUserString(part.attribute("name"), valueOf(part));
    else if (part.name == "Event")
        scriptHandler(part.attribute("function")).subscribeTo(window, part.attribute("name"));
}

void fill(Window& window, const XmlElement& element, const Source& source)
{
    // Parts are taken in the document's order, each under its own guard. A fault deep in a child
    // window is caught by the fill of that child, and so doesn't cost the outer window.
    for (const XmlElement& part : element.children)
        attempt([&] { take(part, window, source); });
}

// Takes the layout by value because removeFaults changes it. Only the first Window or LayoutImport
// at the top is used.
Window* make(XmlElement layout, const Source& source, Window* parent)
{
    using Handler = CEGUI::GUILayout_xmlHandler;
    if (layout.name != Handler::GUILayoutElement || layout.attribute("version") != Handler::NativeVersion)
        throw CEGUI::InvalidRequestException("This is no layout of version " + Handler::NativeVersion + ".");
    removeFaults(layout, {kLayoutElements, kLayoutGroups});
    for (const XmlElement& root : layout.children) {
        if (root.name == "Window")
            return makeWindow(root, source, parent);
        if (root.name == "LayoutImport")
            return import(root, source, parent);
    }
    return nullptr;
}

Window* load(const Source& source, const String& resourceGroup, Window* parent)
{
    const ErrorPlace place("file", source.file);
    const String& group = resourceGroup.empty() ? CEGUI::WindowManager::getDefaultResourceGroup() : resourceGroup;
    return make(readXmlFile(source.file, group), source, parent);
}

} // namespace

Window* loadLayout(const String& file, const String& namePrefix, const String& resourceGroup)
{
    return load({file, namePrefix}, resourceGroup, nullptr);
}

Window* loadLayoutText(const String& layout)
{
    // Without a file there is no prefix and no importer, hence the empty Source.
    const std::optional<XmlElement> root = readXmlText(layout);
    return root ? make(*root, {}, nullptr) : nullptr;
}

} // namespace gui
