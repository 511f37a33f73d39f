#include "gui/resources/logger.h"
#include "gui/resources/provider.h"
#include "gui/resources/xml_document.h"
#include "gui/system/window_types.h"
#include "tests/gui/gui_fixture.h"
#include "tests/support/captured_log.h"
#include "tests/support/damage.h"

namespace test {
namespace {

using namespace gui;
using testing::HasSubstr;

constexpr char kShop[] = R"(<GUILayout>
  <Window Type="Plain/Panel" Name="shop">
    <Property Name="UnifiedAreaRect" Value="{{0,10},{0,20},{0,110},{0,70}}"/>
    <Property Name="Text">店 &amp; co</Property>
    <Window Type="Plain/Button" Name="shop/buy"><Property Name="RiseOnClick" Value="False"/></Window>
    <LayoutImport Filename="Row.layout" Prefix="first/"/>
  </Window>
</GUILayout>)";

class Files : public GuiTest {
protected:
    Files()
    {
        game.storage.write("/ui/layouts/row.layout",
                           R"(<GUILayout><Window Type="DefaultGUISheet" Name="row"/></GUILayout>)");
    }

    Window* load(std::string_view layout, const String& prefix = {})
    {
        game.storage.write("/ui/layouts/test.layout", layout);
        return ui().loadWindowLayout("Test.layout", prefix);
    }

    static int livingWindows()
    {
        int windows = 0;
        for (auto window = CEGUI::WindowManager::getSingleton().getIterator(); !window.isAtEnd(); ++window)
            ++windows;
        return windows;
    }
};

TEST_F(Files, ALayoutsWindowsGetThePrefix)
{
    Window* shop = load(kShop, "2");
    ASSERT_EQ(findWindow("2shop"), shop);
    EXPECT_EQ(toUtf8(shop->getText()), "店 & co");
    EXPECT_EQ(shop->getPixelSize(), Sizef(100, 50));
    EXPECT_FALSE(findWindow("2shop/buy")->isRiseOnClickEnabled());
    EXPECT_EQ(findWindow("2first/row")->getParent(), shop);
}

TEST_F(Files, ALayoutMayBeBinaryXml)
{
    game.storage.write("/ui/layouts/shop.xml", kShop);
    const ToolResult run =
        runTool("python3 " + shellWord(sourceFolder() / "tests/pfs/formats.py") + " binary-xml shop.xml shop.layout",
                game.storage.nativePath("/ui/layouts"));
    ASSERT_EQ(run.status, 0) << run.output;
    const Window* shop = ui().loadWindowLayout("shop.layout");
    ASSERT_NE(shop, nullptr);
    EXPECT_EQ(toUtf8(shop->getText()), "店 & co");
    EXPECT_EQ(shop->getPixelSize(), Sizef(100, 50));
}

TEST_F(Files, TheProviderReadsFromAGroupsFolderInLowerCase)
{
    PFSResourceProvider& provider = ui().resourceProvider();
    provider.setResourceGroupDirectory("notes", "/UI/Notes");
    provider.setResourceGroupDirectory("notes", "");
    game.storage.write("/ui/notes/a.txt", "abc");

    CEGUI::RawDataContainer found, missing;
    provider.loadRawDataContainer("A.txt", found, "notes");
    provider.loadRawDataContainer("B.txt", missing, "notes");
    EXPECT_EQ(base::textOf(base::ByteView(found.getDataPtr(), found.getSize())), "abc");
    EXPECT_EQ(missing.getSize(), 0u);
    EXPECT_THROW(provider.loadRawDataContainer("", missing, "notes"), CEGUI::InvalidRequestException);
    EXPECT_THAT(takeLog(), HasSubstr("Filename supplied for data loading must be valid"));
}

TEST_F(Files, AFaultyLayoutIsLoggedByNameAndLeavesNoWindows)
{
    const std::pair<const char*, const char*> cases[] = {
        {"<GUILayout><Window", "error occurred while opening"},
        {"<GUILayout/>", "could not be loaded"},
        {"<GUILayout><LayoutImport Filename='test.layout'/></GUILayout>", "imports itself"},
    };
    for (const auto& [layout, cause] : cases) {
        EXPECT_EQ(load(layout), nullptr) << layout;
        EXPECT_THAT(takeLog(), testing::AllOf(HasSubstr("'Test.layout'"), HasSubstr(cause)));
        EXPECT_EQ(livingWindows(), 1) << layout;
    }
}

TEST_F(Files, AFaultInsideAWindowIsLoggedWithItAndCostsNothingElse)
{
    const std::tuple<std::string, const char*, size_t> cases[] = {
        {"<LayoutImport Filename='gone.layout'/>", "gone.layout", 0},
        {"<LayoutImport Filename='Test.layout'/>", "imports itself", 0},
        {"<Window Type='Plain/Panel' Name='twin'/><Window Type='Plain/Panel' Name='twin'/>", "'twin'", 1},
        {"<Window Type='CEGUI/Tree'/>", "lacks its look", 1},
        {"<Property Name='Sparkle' Value='True'/>",
         "Window::setProperty There is no Property named 'Sparkle' available in the set.     CEGUIWindow is shop", 0},
        {"<Property Name='WindowRenderer' Value=''/>", "cannot be set", 0},
        {"<Propperty Name='Text' Value='open'/>", "<Propperty>", 0},
    };
    for (const auto& [fault, cause, children] : cases) {
        Window* shop = load("<GUILayout><Window Type='Plain/Panel' Name='shop'>" + fault +
                            "<Window Type='Plain/Button' Name='buy'/></Window></GUILayout>");
        ASSERT_NE(shop, nullptr) << fault;
        EXPECT_EQ(shop->getChildCount(), children + 1) << fault;
        EXPECT_THAT(takeLog(), testing::AllOf(HasSubstr("[file 'Test.layout'"), HasSubstr(cause)));
        destroy(*shop);
    }
}

TEST_F(Files, WhatIsUnknownInALayoutOrMissingFromASchemeSpoilsOnlyItself)
{
    Window* root = load(R"(<GUILayout><Window Type="TaharezLook/Hologram" Name="odd">
        <Property Name="Sparkle" Value="True"/><AutoWindow NameSuffix="__auto_beam__"/>
        <Window Type="Plain/Button"><Property Name="NormalImage" Value="set:Plain image:Gone"/></Window></Window></GUILayout>)");
    ASSERT_NE(root, nullptr);
    EXPECT_EQ(root->getChildCount(), 1u);
    sheet->addChild(root);
    game.step();
    EXPECT_THAT(takeLog(),
                testing::AllOf(HasSubstr("TaharezLook/Hologram"), HasSubstr("Sparkle"), HasSubstr("image:Gone")));

    game.storage.write("/ui/schemes/holes.scheme", R"(<GUIScheme Name="Holes"><Imageset Filename="gone.imageset"/>
        <Font Filename="gone.font"/><WindowAlias Alias="Pane" Target="DefaultWindow"/></GUIScheme>)");
    EXPECT_TRUE(ui().loadScheme("holes.scheme"));
    EXPECT_TRUE(CEGUI::WindowFactoryManager::getSingleton().isFactoryPresent("Pane"));
    EXPECT_THAT(takeLog(), testing::AllOf(HasSubstr("gone.imageset"), HasSubstr("gone.font")));
}

TEST_F(Files, AWindowTypeThatStandsForItselfIsLoggedAndDropped)
{
    game.storage.write("/ui/schemes/rings.scheme", R"(<GUIScheme Name="Rings">
        <WindowAlias Alias="Egg" Target="Hen"/><WindowAlias Alias="Hen" Target="Egg"/>
        <FalagardMapping WindowType="Snake" TargetType="Snake" Renderer="Falagard/Default" LookNFeel="Plain/Box"/>
        <WindowAlias Alias="Pane" Target="DefaultWindow"/></GUIScheme>)");
    ui().loadScheme("rings.scheme");
    const std::string log = takeLog();
    for (const char* type : {"Egg", "Hen", "Snake"}) {
        EXPECT_THAT(log, HasSubstr(std::string(type) + "' stands for itself"));
        EXPECT_FALSE(canCreateWindow(type));
    }
    EXPECT_TRUE(canCreateWindow("Pane"));
}

TEST_F(Files, ALookThatHasItselfInsideIsLoggedAndDropped)
{
    game.storage.write("/ui/looknfeel/rings.looknfeel", R"(<Falagard>
        <WidgetLook name="Heir" inherits="Heir"/>
        <WidgetLook name="Father" inherits="Son"/><WidgetLook name="Son" inherits="Father"/>
        <WidgetLook name="Doll"><Child type="Doll" nameSuffix="inner"/></WidgetLook></Falagard>)");
    game.storage.write("/ui/schemes/rings.scheme", R"(<GUIScheme Name="Rings"><LookNFeel Filename="rings.looknfeel"/>
        <FalagardMapping WindowType="Heir" TargetType="DefaultWindow" Renderer="Falagard/Default" LookNFeel="Heir"/>
        <FalagardMapping WindowType="Son" TargetType="DefaultWindow" Renderer="Falagard/Default" LookNFeel="Son"/>
        <FalagardMapping WindowType="Doll" TargetType="DefaultWindow" Renderer="Falagard/Default" LookNFeel="Doll"/>
        </GUIScheme>)");
    ui().loadScheme("rings.scheme");
    EXPECT_THAT(takeLog(), testing::AllOf(HasSubstr("[file 'rings.looknfeel', look 'Heir']"), HasSubstr("look 'Son']"),
                                          HasSubstr("The window type 'Doll'")));
    for (const char* type : {"Heir", "Son", "Doll"})
        EXPECT_FALSE(canCreateWindow(type));
}

TEST_F(Files, ALayoutMayNestDeeplyButNotEndlessly)
{
    const auto loadNested = [this](int levels) {
        std::string open, close;
        for (int level = 0; level < levels; ++level) {
            open += "<Window Type='Plain/Panel'>";
            close += "</Window>";
        }
        return load("<GUILayout>" + open + close + "</GUILayout>");
    };
    Window* deep = loadNested(150);
    ASSERT_NE(deep, nullptr);
    sheet->addChild(deep);
    ui().renderGUI();
    destroy(*deep);
    EXPECT_EQ(loadNested(10'000), nullptr);
    EXPECT_THAT(takeLog(), HasSubstr("'Test.layout'"));
}

TEST_F(Files, DamagedLayoutsNeverEndAFrame)
{
    forEachDamaged(base::bytesOf(kShop),
                   [&](base::ByteView damaged) {
                       if (Window* root = load(base::textOf(damaged))) {
                           sheet->addChild(root);
                           ui().renderGUI();
                           destroy(*root);
                       }
                   },
                   {.places = 100, .randomCopies = 50});
    takeLog();
}

TEST_F(Files, MarkupReachesItsHandlerUnchanged)
{
    struct Recorder : CEGUI::XMLHandler {
        const String& getDefaultResourceGroup() const override { return seen; }
        void elementStart(const String& name, const CEGUI::XMLAttributes& attributes) override
        {
            seen += "<" + name + " " + int64_tToString(getValueAsInt64(attributes, "Id", -1)) + ">";
        }
        void elementEnd(const String&) override { seen += "</>"; }
        void text(const String& text) override { seen += text; }

        String seen;
    } recorder;
    recorder.handleString("<content><T Id='5000000000'>a &lt; b</T><!-- no --><B Id='12abc'/></content>");
    EXPECT_EQ(recorder.seen, "<content -1><T 5000000000>a < b</><B 12></></>");
    EXPECT_THROW(recorder.handleString("<T Id='abc'/>"), CEGUI::InvalidRequestException);
    EXPECT_THROW(recorder.handleString("<T>"), CEGUI::FileIOException);
    takeLog();
}

TEST_F(Files, TheLogKeepsWhatPassesItsLevel)
{
    const TemporaryFolder folder;
    const CapturedLog systemLog;
    ui().logger().setLogFilename((folder / "gui.log").string());
    testing::internal::CaptureStdout();
    ui().logger().logEvent("too fine", CEGUI::Standard);
    ui().logger().logEvent(fromUtf8("坏"), CEGUI::Errors);
    ui().logger().logEvent("aloud", Logger::kEcho + CEGUI::Warnings);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Qerro2d: aloud\n");
    const std::string stamp = "[0-9]{2}/[0-9]{2}/[0-9]{4} [0-9]{2}:[0-9]{2}:[0-9]{2} ";
    EXPECT_THAT(readFile(folder / "gui.log"),
                testing::MatchesRegex(stamp + "\\(Error\\)\t坏\n" + stamp + "\\(Warn\\)\taloud\n"));
    EXPECT_THAT(systemLog.text(), testing::MatchesRegex(stamp + "\\(Error\\)\t坏\n"));
    takeLog();
}

} // namespace
} // namespace test
