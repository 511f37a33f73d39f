/*
 * Checks a strip of tabs against the dialogs it switches between. Two numbered pages share one
 * layout and are told apart by the prefix of their windows, while the third tab has no page of its
 * own and goes to a script. The strip asks for a page by index, shows it and hides the others, and
 * strip and pages have to vanish together.
 */
#include "app/script/calls.h"
#include "tests/ui/ui_fixture.h"
#include "ui/framework/tabs.h"

namespace {

using test::evaluate;

template <int Number>
struct Page : CSingletonDialog<Page<Number>, CDialogWithLabel> {
    Page() : CSingletonDialog<Page, CDialogWithLabel>("Example.layout") {}
    gui::String GetNamePrefix() override { return std::to_string(Number); }
    bool CloseLabel() override;

    // Without `create` this may return null, which lets the strip ask for a page without bringing
    // it to life.
    static CDialog* get(bool create) { return create ? Page::GetSingletonDialog().get() : Page::GetSingleton(); }
};

struct Strip : CSingletonDialog<Strip, CLabelDlg> {
    void OnCreate() override
    {
        CLabelDlg::OnCreate();
        for (const char* caption : {"First", "Second", "Treasures"})
            AddLabel(caption);
    }

    CDialog* GetDialogInstance(int index, bool create) override
    {
        return index == 0 ? Page<0>::get(create) : index == 1 ? Page<1>::get(create) : nullptr;
    }

    int getPrefix() override { return 9; }
};

template <int Number>
bool Page<Number>::CloseLabel()
{
    // The body stands below Strip because it needs the complete type, which Page comes before.
    Strip::OnExit();
    return true;
}

struct Tabs : test::Player {
    Tabs()
    {
        playOnEmptyScreen();
        strip().Show(0);
    }

    static Strip& strip() { return *Strip::GetSingletonDialog(); }
    static bool isAnyLeft() { return Strip::GetSingleton() || Page<0>::GetSingleton() || Page<1>::GetSingleton(); }
};

TEST_F(Tabs, ATapShowsItsPageAndHidesTheOthers)
{
    // A page is created by the first tap on its tab, not with the strip.
    EXPECT_FALSE(Page<1>::GetSingleton() || shows("9Lable/button3"));
    tapOn("9Lable/button1");
    EXPECT_TRUE(shows("1Example") && shows("9Lable"));
    EXPECT_FALSE(Page<0>::GetSingleton()->IsVisible());
    tapOn("9Lable/button");
    EXPECT_TRUE(shows("0Example") && shows("9Lable"));
    EXPECT_FALSE(shows("1Example"));

    // The third tab calls this script function, replaced here by one that only leaves a mark.
    RunScriptString("function CangBaoGeDlg.getInstanceAndShow() treasures = true end");
    tapOn("9Lable/button2");
    EXPECT_EQ(evaluate("treasures"), "true");
    EXPECT_TRUE(shows("9Lable"));
    EXPECT_FALSE(shows("0Example"));
}

TEST_F(Tabs, TheStripHoldsFiveAndShowsOnlyWithAPage)
{
    // Three labels allow the indexes 0 to 2, so -1 and 3 are just outside.
    EXPECT_FALSE(strip().Show(-1) || strip().Show(3));
    EXPECT_TRUE(strip().AddLabel("4") && strip().AddLabel("5"));
    EXPECT_FALSE(strip().AddLabel("6"));

    // The strip goes as soon as its page is not fully opaque.
    window("0Example").setAlpha(0.9f);
    EXPECT_FALSE(shows("9Lable"));
    Page<0>::GetSingletonDialogAndShowIt();
    EXPECT_TRUE(shows("9Lable"));
    window("0Example").hide();
    EXPECT_FALSE(shows("9Lable"));
}

TEST_F(Tabs, TheStripAndItsPagesCloseTogether)
{
    const std::function<void()> endings[] = {[this] { tapOn("1Example__auto_closebutton__"); },
                                             CLabelDlg::CloseAllLabel, [] { manager().CloseDialogBeforeBattle(); }};
    // Each round has to build the strip anew, as the one before destroyed it. Page 0 is hidden but
    // alive when the end comes, so it must be closed too.
    for (const auto& end : endings) {
        strip().Show(0);
        tapOn("9Lable/button1");
        end();
        EXPECT_FALSE(isAnyLeft()) << &end - endings;
    }
}

} // namespace
