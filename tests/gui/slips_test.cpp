// Layouts and looks are written by hand. Whatever is mistyped there costs the window it stands in, and is told.

#include "gui/resources/xml_document.h"
#include "gui/system/window_types.h"
#include "tests/gui/gui_fixture.h"

#include <cstdlib>

namespace test {
namespace {

using namespace gui;
using testing::HasSubstr;

/// With EVERY_SLIP in the environment, which takes some minutes.
const bool kTryAll = std::getenv("EVERY_SLIP");

// A slip is listed from one copy of the document and made on another, so it holds a way to change
// things and no pointer to the element.
struct Slip {
    std::string name;
    /// It always has to be told.
    bool isPlain;
    std::function<void(XmlElement& root, XmlElement& parent, size_t index)> make;
};

// Lists the slips for one element: five on the element itself and ten for each attribute, namely
// dropped, misspelt and eight wild values. An element with two attributes gives 5 + 2 * 10 = 25.
// The last wild value is valueOfAnother.
std::vector<Slip> slipsOf(const XmlElement& element, const String& valueOfAnother)
{
    std::vector<Slip> slips = {
        {"dropped", false, [](auto&, auto& parent, size_t at) { parent.children.erase(parent.children.begin() + at); }},
        {"misspelt", true, [](auto&, auto& parent, size_t at) { parent.children[at].name += "e"; }},
        {"doubled", false, [](auto&, auto& parent, size_t at) { parent.children.push_back(parent.children[at]); }},
        {"put at the top", false,
         [](auto& root, auto& parent, size_t at) { root.children.push_back(parent.children[at]); }},
        {"put into itself", false,
         [](auto&, auto& parent, size_t at) {
             // The copy is taken first, so what is put in is the element as it was, and not one
             // that is growing while it is copied.
             const XmlElement copy = parent.children[at];
             parent.children[at].children.push_back(copy);
         }},
    };
    for (size_t index = 0; index < element.attributes.getCount(); ++index) {
        const String name = element.attributes.getName(index), value = element.attributes.getValue(index);
        // Builds a slip that takes the attribute out and then lets change put something back.
        // Putting nothing back is the dropped one; Name='root' misspelt comes back as
        // Namee='root'.
        const auto with = [&](const std::string& slip, bool isPlain, auto change) {
            // The inner function captures by value, because name and change are gone by the time
            // the slip is made.
            slips.push_back({toUtf8(name) + slip, isPlain, [=](auto&, auto& parent, size_t at) {
                                 parent.children[at].attributes.remove(name);
                                 change(parent.children[at].attributes);
                             }});
        };
        with(" dropped", false, [](auto&) {});
        with(" misspelt", true, [=](auto& attributes) { attributes.add(name + "e", value); });
        for (const String& wild : {String(), String("-1"), String("99999999999"), String("nan"), String("{{0,0"),
                                   String("TaharezLook/Button"), String("TaharezLook/Listbox"), valueOfAnother})
            with("=" + toUtf8(wild), false, [=](auto& attributes) { attributes.add(name, wild); });
    }
    return slips;
}

using Place = std::pair<XmlElement*, size_t>; // an element's parent, and where in it

// Lists a parent before its children, so equal documents give lists of equal order, and an index
// into one fits the other. The pointers hold as long as no children are added or removed further
// up.
void findPlaces(XmlElement& parent, std::vector<Place>& places)
{
    for (size_t index = 0; index < parent.children.size(); ++index) {
        if (parent.children[index].name.empty())
            continue;
        places.emplace_back(&parent, index);
        findPlaces(parent.children[index], places);
    }
}

// Calls itself for the children, after the element's own text, so that text comes out before them
// wherever it stood.
std::string written(const XmlElement& element)
{
    std::string text = "<" + toUtf8(element.name);
    for (size_t index = 0; index < element.attributes.getCount(); ++index)
        text +=
            " " + toUtf8(element.attributes.getName(index)) + "='" + toUtf8(element.attributes.getValue(index)) + "'";
    text += ">" + toUtf8(element.text);
    for (const XmlElement& child : element.children)
        text += written(child);
    return text + "</" + toUtf8(element.name) + ">";
}

/// As it stands in the file: the older form isn't brought up to date.
XmlElement parsed(const std::string& document)
{
    // Needs a document with an XML declaration, since the text is cut behind its ?>; a declaration
    // can't stand inside the wrapper. The wrapper is read as the root, and its first child is the
    // document's own.
    return readXmlText(fromUtf8("<as-it-is>" + document.substr(document.find("?>") + 2) + "</as-it-is>"))->children[0];
}

class Slips : public GuiTest {
protected:
    Slips()
    {
        ui().loadScheme("TaharezLook.scheme");
        takeLog();
    }

    // Calls tryIt with the text of a damaged document for one slip in stride, or for each if
    // kTryAll is set. From a fresh count, a stride of 3 takes slips 0, 3, 6 and so on. It stops at
    // the first failure.
    template <class Try>
    void forEachSlip(const XmlElement& document, size_t stride, Try tryIt)
    {
        // This copy stays whole: places points into it, and its elements say which slips there
        // are.
        XmlElement sound = document;
        std::vector<Place> places;
        findPlaces(sound, places);
        String valueOfAnother = "other";
        for (size_t place = 0; place < places.size(); ++place) {
            const XmlElement& element = places[place].first->children[places[place].second];
            for (const Slip& slip : slipsOf(element, valueOfAnother)) {
                if (m_slips++ % (kTryAll ? 1 : stride) != 0)
                    continue;
                // A fresh copy for each slip keeps the damage from adding up. The same index finds
                // the same element there, because both lists come from equal documents.
                XmlElement damaged = document;
                std::vector<Place> damagedPlaces;
                findPlaces(damaged, damagedPlaces);
                slip.make(damaged, *damagedPlaces[place].first, damagedPlaces[place].second);
                SCOPED_TRACE(toUtf8(element.name + " '" + element.attribute("name") + "' ") + slip.name);
                tryIt(written(damaged), slip.isPlain);
                if (HasFailure())
                    return;
            }
            // The elements that follow try the first value of the last one that had attributes.
            if (element.attributes.getCount() > 0)
                valueOfAnother = element.attributes.getValue(0);
        }
    }

    /// Draws, taps, resizes and destroys it.
    void use(Window& window)
    {
        auto& windows = CEGUI::WindowManager::getSingleton();
        sheet->addChild(&window);
        ui().renderGUI();
        for (const Vector2f& point : {Vector2f(10, 10), Vector2f(100, 50), Vector2f(190, 90)}) {
            press(point.d_x, point.d_y);
            ui().injectTimePulse(0.3f);
            moveBy(3, 9);
            release();
            ui().injectTimePulse(0.3f);
        }
        // A touch may have destroyed the window, so the manager is asked by address before the
        // reference is used again.
        if (windows.isAlive(&window))
            window.setSize({{0, 333}, {0, 222}});
        ui().renderGUI();
        if (windows.isAlive(&window))
            destroy(window);
        ui().renderGUI();
    }

private:
    // Goes on counting from one forEachSlip() call to the next, so the looks, which are passed in
    // one by one, don't each begin with the same slip.
    size_t m_slips = 0;
};

// The test counts label, frame, tabs and first/row. The last comes from the imported row.layout,
// whose window "row" gets the prefix "first/".
constexpr char kLayout[] = R"(<?xml version="1.0"?><GUILayout><Window Type="DefaultWindow" Name="root">
  <Property Name="UnifiedAreaRect" Value="{{0,0},{0,0},{0,400},{0,300}}"/>
  <Window Type="TaharezLook/StaticText" Name="label">
    <Property Name="UnifiedAreaRect" Value="{{0,0},{0,0},{0,200},{0,100}}"/><Property Name="Font" Value="simhei-12"/>
    <Property Name="HorzFormatting" Value="HorzCentred"/><Property Name="Text">A longer text</Property></Window>
  <Window Type="TaharezLook/FrameWindow" Name="frame">
    <AutoWindow NameSuffix="__auto_titlebar__"><Property Name="Text" Value="Title"/></AutoWindow>
    <Event Name="Clicked" Function="onClick"/><UserString Name="note" Value="1"/></Window>
  <Window Type="TaharezLook/TabControl" Name="tabs">
    <Window Type="TaharezLook/Button" Name="page"><Property Name="Alpha" Value="0.5"/></Window></Window>
  <LayoutImport Filename="row.layout" Prefix="first/"/></Window></GUILayout>)";

TEST_F(Slips, InALayoutCostOneWindow)
{
    game.storage.write("/ui/layouts/row.layout",
                       "<GUILayout><Window Type='TaharezLook/Listbox' Name='row'/></GUILayout>");
    forEachSlip(parsed(kLayout), 3, [&](const std::string& layout, bool isPlain) {
        game.storage.write("/ui/layouts/slip.layout", layout);
        Window* root = ui().loadWindowLayout("slip.layout");
        const std::string log = takeLog();
        if (isPlain) {
            EXPECT_THAT(log, HasSubstr("[file 'slip.layout'"));
        }
        // A slip may cost the layout as a whole; this one then ends here and the next follows.
        if (!root)
            return;
        // If another window came out on top or root lost its name, the count would say nothing.
        // Otherwise one slip may cost one of the four, so three have to be there.
        if (root->getName() == "root") {
            int found = 0;
            for (const char* name : {"label", "frame", "tabs", "first/row"})
                found += findWindow(name) != nullptr;
            EXPECT_GE(found, 3);
        }
        use(*root);
        takeLog();
    });
}

// Each look is damaged under another name, Slip/Look, with the base type and renderer of the real
// one. TaharezLook itself stays whole, so the button "sound" has to survive, and even "odd" must
// be created, whatever became of its look.
TEST_F(Slips, InALookCostItsWindows)
{
    const auto& types = CEGUI::WindowFactoryManager::getSingleton();
    const std::string layout =
        "<GUILayout><Window Type='DefaultWindow' Name='root'><Window Type='Slip/Window' Name='odd'>"
        "<Property Name='UnifiedAreaRect' Value='{{0,0},{0,0},{0,200},{0,100}}'/></Window>"
        "<Window Type='TaharezLook/Button' Name='sound'/></Window></GUILayout>";
    game.storage.write("/ui/layouts/slip.layout", layout);
    for (XmlElement& look : parsed(game.storage.read("/ui/looknfeel/taharezlook.looknfeel")).children) {
        if (look.name.empty())
            continue;
        // The mapping is found by the look's real name, so this and the trace come before the
        // renaming.
        const auto& mapping = types.getFalagardMappingForType(look.attribute("name"));
        game.storage.write("/ui/schemes/slip.scheme",
                           toUtf8("<GUIScheme Name='Slip'><LookNFeel Filename='slip.looknfeel'/><FalagardMapping "
                                  "WindowType='Slip/Window' TargetType='" +
                                  mapping.d_baseType + "' Renderer='" + mapping.d_rendererType +
                                  "' LookNFeel='Slip/Look'/></GUIScheme>"));
        SCOPED_TRACE(look.attribute("name"));
        look.attributes.add("name", "Slip/Look");
        forEachSlip({"Falagard", {}, {look}}, 149, [&](const std::string& looks, bool isPlain) {
            game.storage.write("/ui/looknfeel/slip.looknfeel", looks);
            ui().loadScheme("slip.scheme");
            const std::string log = takeLog();
            if (isPlain) {
                EXPECT_THAT(log, HasSubstr("[file 'slip.looknfeel'"));
            }
            Window* root = ui().loadWindowLayout("slip.layout");
            // Leaves just this lambda; forEachSlip() then sees the failure and stops.
            ASSERT_NE(root, nullptr);
            EXPECT_NE(findWindow("sound"), nullptr);
            EXPECT_NE(findWindow("odd"), nullptr);
            use(*root);
            if (Window* tooltip = findWindow("odd")) // which doesn't go with its parent
                destroy(*tooltip);
            // The next slip loads the same names again, so the scheme and the look have to go
            // first.
            CEGUI::SchemeManager::getSingleton().destroy("Slip");
            CEGUI::WidgetLookManager::getSingleton().eraseWidgetLook("Slip/Look");
            takeLog();
        });
    }
}

/// Those that no window of its kind was asked for yet.
std::vector<std::string> newProperties(const std::string& kind, const Window& window, std::set<std::string>& known)
{
    std::vector<std::string> names;
    const CEGUI::PropertySet& properties = window;
    // The second part of insert()'s answer tells whether kind and name are new together. A
    // property is thus listed for the first type of its kind and passed over for later ones.
    for (auto property = properties.getPropertyIterator(); !property.isAtEnd(); ++property)
        if (const std::string name = toUtf8(property.getCurrentKey()); known.insert(kind + name).second)
            names.push_back(name);
    return names;
}

TEST_F(Slips, InAPropertysValueCostNothingElse)
{
    struct Case {
        std::string type, part, property;
    };
    std::vector<Case> cases;
    const auto& types = CEGUI::WindowFactoryManager::getSingleton();
    std::set<std::string> known;
    for (auto type = types.getFalagardMappingIterator(); !type.isAtEnd(); ++type) {
        // Types with the same base type share a kind, so their common properties are tried once.
        // Parts count under kind and part name, and the layout below reaches them as an AutoWindow
        // by that name.
        const std::string name = toUtf8(type.getCurrentKey()), kind = toUtf8(type.getCurrentValue().d_baseType);
        Window& sample = createWindow(name);
        for (const std::string& property : newProperties(kind, sample, known))
            cases.push_back({name, "", property});
        for (size_t index = 0; index < sample.getChildCount(); ++index) {
            const std::string part = toUtf8(sample.getChildAtIdx(index)->getName());
            for (const std::string& property : newProperties(kind + part, *sample.getChildAtIdx(index), known))
                cases.push_back({name, part, property});
        }
        destroy(sample);
    }

    size_t tried = 0;
    for (const auto& [type, part, property] : cases) {
        for (const char* value : {"", "-1", "0", "99999999999", "nan", "{{0,0", "True", "TaharezLook/Button"}) {
            // 61 has no factor in common with the 8 values, so they take turns: attempts 0, 61 and
            // 122 fall on the values at 0, 5 and 2. A stride of 64 would try nothing but the empty
            // one.
            if (tried++ % (kTryAll ? 1 : 61) != 0)
                continue;
            SCOPED_TRACE(type + " " + part + " " + property + "=" + value);
            const std::string slip = "<Property Name='" + property + "' Value='" + value + "'/>";
            game.storage.write(
                "/ui/layouts/slip.layout",
                "<GUILayout><Window Type='" + type + "'>" +
                    (part.empty() ? slip : "<AutoWindow NamePath='" + part + "'>" + slip + "</AutoWindow>") +
                    "</Window></GUILayout>");
            Window* window = ui().loadWindowLayout("slip.layout");
            ASSERT_NE(window, nullptr);
            use(*window);
        }
    }
    takeLog();
}

TEST_F(Slips, AWidgetWithoutItsPartsHarmsNoOther)
{
    const auto& types = CEGUI::WindowFactoryManager::getSingleton();
    for (auto type = types.getFalagardMappingIterator(); !type.isAtEnd(); ++type) {
        SCOPED_TRACE(type.getCurrentKey());
        Window& parent = add("Panel", {0, 0, 400, 300});
        Window& widget = add(toUtf8(type.getCurrentKey()), {10, 10, 200, 100}, &parent);
        Window& other = add("TaharezLook/FrameWindow", {200, 100, 300, 200}, &parent);
        // Half of the parent's 400 by 300 is 200 by 150, so the widget reaches from 10 to 210
        // across. The tap at 250, 150 lands beyond it, on the other window.
        widget.setSize({{0.5f, 0}, {0.5f, 0}});
        survive([&] { widget.setLookNFeel("TaharezLook/StaticText"); });
        // The order counts: other is used before it is closed, and the parent is closed last,
        // since the deeds before still use it.
        const std::pair<const char*, std::function<void()>> deeds[] = {
            {"another opens over it", [&] { of(widget).setModal(true), of(other).setModal(true); }},
            {"another takes touches", [&] { tap(250, 150); }},
            {"another closes over it", [&] { destroy(other); }},
            {"its parent changes",
             [&] {
                 // The widget's relative size follows, to 166.5 by 111.
                 parent.setSize({{0, 333}, {0, 222}});
             }},
            {"the font changes", [this] { ui().context().setDefaultFont("simhei-12"); }},
            {"its parent hides", [&] { parent.hide(); }},
            {"its parent shows", [&] { parent.show(); }},
            {"time passes", [&] { game.advance(100); }},
            {"its parent closes", [&] { destroy(parent); }},
        };
        for (const auto& [what, act] : deeds)
            EXPECT_NO_THROW(act()) << what;
    }
    takeLog();
}

TEST_F(Slips, EveryBareTypeWorksOrIsRefused)
{
    std::vector<String> names;
    // The names are gathered first, so that no iterator of the manager is open while windows are
    // made and destroyed.
    for (auto type = CEGUI::WindowFactoryManager::getSingleton().getIterator(); !type.isAtEnd(); ++type)
        names.push_back(type.getCurrentKey());
    for (const String& name : names) {
        SCOPED_TRACE(name);
        // canCreateWindow() has to agree with createWindow(): a type that the one turns down must
        // make the other throw.
        if (canCreateWindow(name))
            use(createWindow(name));
        else
            EXPECT_THROW(createWindow(name), CEGUI::UnknownObjectException);
    }
    takeLog();
}

} // namespace
} // namespace test
