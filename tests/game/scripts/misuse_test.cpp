/*
 * Runs short Lua snippets inside a running client and compares what they return, or the error they
 * raise, with a text. Most tests hand lists of script and outcome to expectErrors or
 * expectResults, which pass each script through `run` to the evaluator. The Lua state is shared
 * within a test: globals set by a preparing script, or by an earlier case, are used by later ones,
 * so the order of cases matters. Where something has to happen in the client between two checks,
 * the test steps or plays it for a while. The subjects are lifetimes, ownership, argument checks
 * and number conversion.
 */
#include "app/script/calls.h"
#include "app/script/protocol_handlers.h"
#include "protocol/common.h"
#include "tests/game/fixture/in_world.h"

namespace {

using test::evaluate;
using testing::HasSubstr;

struct Case {
    const char* script;
    // For expectErrors a part of the error's text, for expectResults the whole result, with
    // several values joined by ", ".
    const char* outcome;
};

class Scripts : public test::InWorld {
protected:
    void SetUp() override
    {
        enterWorld();
        // `collect` goes round twice because Lua only runs the finalizer of a userdata in the
        // first cycle and frees the object itself in a later one. These names are globals, so a
        // snippet that assigns to one of them changes it for the rest of the test.
        RunScriptString(R"(
            gsp, windows = kestal.gsp, CEGUI.WindowManager:getSingleton()
            function newWindow() return windows:createWindow("DefaultWindow") end
            function collect() collectgarbage() collectgarbage() end)");
    }

    // Wrapped in a function called on the spot, so that a snippet may have statements and locals
    // and still be evaluated as one expression. A snippet without a return yields no value.
    static std::string run(const std::string& script) { return evaluate("(function() " + script + " end)()"); }

    // Asks for the prefix as well as the text, so a script that merely returns a string with the
    // same words doesn't pass.
    static void expectErrors(std::initializer_list<Case> cases)
    {
        for (const auto& [script, error] : cases)
            EXPECT_THAT(run(script), testing::AllOf(testing::StartsWith("error: "), HasSubstr(error))) << script;
    }

    static void expectResults(std::initializer_list<Case> cases)
    {
        for (const auto& [script, result] : cases)
            EXPECT_EQ(run(script), result) << script;
    }
};

// Covers objects destroyed directly, along with a parent, by their container or at the end of an
// event, and parts whose owner was deleted. The last check shows the opposite: position and area
// are taken at 7 before the window moves to 8, so copies add up to 14 where live views would give
// 16.
TEST_F(Scripts, WhatIsGoneIsAnError)
{
    expectErrors({
        {"local w = newWindow() windows:destroyWindow(w) w:setText('x')", "CEGUI::Window is gone"},
        {"local w = newWindow() windows:destroyWindow(w) w:CenterInParent()", "is gone"},
        {"local w = newWindow() local area = w:getUnclippedOuterRect() windows:destroyWindow(w) area:getFresh()",
         "is gone"},
        {"local w = newWindow() windows:destroyWindow(w) newWindow():addChild(w)", "is gone"},
        {"local w, child = newWindow(), newWindow() w:addChild(child) windows:destroyWindow(w) child:show()",
         "is gone"},
        {"local box = CEGUI.toRichEditbox(windows:createWindow('TaharezLook/RichEditbox')) local text = "
         "box:AppendText('x') box:Clear() text:GetType()",
         "is gone"},
        {"local dialog = CLoginQuickDialog:GetSingletonDialogAndShowIt() dialog:OnClose() dialog:IsVisible()",
         "is gone"},
        {"local w = newWindow() w:subscribeEvent('Hidden', function(args) kept = args end) w:hide() return "
         "kept.handled",
         "is gone"},
        {"local list = gsp.SRoleList:new() local roles = list.roles list:delete() roles:size()", "is gone"},
        {"local bytes = GNET.Octets() bytes:delete() bytes:delete()", "is gone"},
        {"local items = gsp.Bag().items items:push_back(gsp.Item()) local first = items[0] items:clear() return "
         "first.id",
         "is gone"},
        {"gsp.SRoleList().roles:delete()", "only what it has made"},
    });
    run("local engine = Lorivane.GetEngine() effect = engine:CreateEffect('animation/bag/burst') "
        "engine:ReleaseEffect(effect)");
    // Lets the client run on before the effect is tried, so the test doesn't claim that a released
    // effect is gone at once.
    playFor(100);
    expectErrors({{"effect:Play()", "IEffect is gone"}});
    // Places, sizes and colours are copies.
    expectResults(
        {{"local w = newWindow() w:setXPosition(CEGUI.UDim(0, 7)) local at, area = w:getPosition(), w:getArea() "
          "w:setXPosition(CEGUI.UDim(0, 8)) return at.x.offset + area:getPosition().x.offset",
          "14"}});
}

TEST_F(Scripts, WhatWasKeptOverALogoutIsAnError)
{
    // Kept in globals, since locals would end with this snippet and the checks come in later ones.
    // The window is put under the root so that it belongs to what the logout takes down.
    run("connection, login, window = GetNetConnection(), GetLoginManager(), newWindow() "
        "GetGameUIManager():AddWndToRootWindow(window) GetGameApplication():ExitGame(eExitToLoginTypeLogout)");
    playFor(100);
    expectErrors(
        {{"connection:GetUserID()", "is gone"}, {"login:GetHost()", "is gone"}, {"window:getName()", "is gone"}});
}

// Guards against telling objects apart by address alone. A new object in the storage of a dead one
// mustn't inherit its script object, nor the fields a script has put there.
TEST_F(Scripts, AnObjectWhereAnotherOneDiedIsANewOne)
{
    struct Mortal : base::Life {};
    // Each emplace destroys the former object and builds the next in the same storage, which gives
    // two lives at one address.
    std::optional<Mortal> place;
    // Lua evaluates the whole right side before it assigns, so `before` receives the object of the
    // previous call. `field` is read before 7 is stored, and so shows what an earlier call left
    // there.
    RunScriptString("function note(object) before, now, field = now, object, object.field object.field = 7 end");
    for (int life = 0; life < 2; ++life)
        CallScriptFunction("note", ScriptObject{&place.emplace(), "CDialog"});
    // After two lives `before` is the dead object and `now` the new one: not equal, the cast
    // fails, and no field was found. The parentheses cut pcall's answer down to whether it
    // succeeded.
    const char* const found = "rawequal(before, now), (pcall(tolua.cast, before, 'CDialog')), field";
    EXPECT_EQ(evaluate(found), "false, false, nil");
    // The same living object once more: now both names hold one script object and the 7 stored by
    // the previous call is found.
    CallScriptFunction("note", ScriptObject{&*place, "CDialog"});
    EXPECT_EQ(evaluate(found), "true, true, 7");
}

TEST_F(Scripts, OfAReceivedMessageOnlyCopiesLast)
{
    // Keeps two things beyond the call: `roles`, a part of the message, and `role`, taken out of
    // that list by index.
    run(R"(ZVOR.CProtocolLuaFunManager:GetInstance():RegisterProtocolScriptHandler(gsp.SRoleList.PROTOCOL_TYPE,
           function(message) roles = tolua.cast(message, "kestal::gsp::SRoleList").roles role = roles[0] end))");
    kestal::gsp::SRoleList list;
    list.roles.emplace_back().rolename = L"Reed";
    ZVOR::CProtocolLuaFunManager::GetInstance()->ProtocolScriptProcess(list);
    // The list object itself is still alive here, yet `roles` must be gone, because its time ends
    // with the handling of the message. Emptying the list makes sure that the name read from
    // `role` can only come from a copy.
    list.roles.clear();
    expectErrors({{"roles:size()", "is gone"}});
    EXPECT_EQ(evaluate("role.rolename"), "Reed");
}

TEST_F(Scripts, APartKeepsItsOwner)
{
    // In the first three cases the script holds on to a part only, or to what it was assigned to,
    // while the collector runs. The last one turns this round: the table with weak values doesn't
    // keep the list alive, so once its part is no longer used the owner must be collected too,
    // leaving nil.
    expectResults({
        {"local roles = gsp.SRoleList().roles collect() roles:push_back(gsp.RoleInfo()) return roles:size()", "1"},
        {"local x = CEGUI.UVector2(CEGUI.UDim(0, 7), CEGUI.UDim(0, 8)).x collect() return x.offset", "7"},
        {"local draw = Lorivane.DrawPictureParam() draw.pRect = Lorivane.FRECT(1, 2, 3, 4) collect() "
         "return draw.pRect.bottom",
         "4"},
        {"local held = setmetatable({gsp.SRoleList()}, {__mode = 'v'}) held[1].roles:size() collect() collect() "
         "return held[1]",
         "nil"},
    });
}

TEST_F(Scripts, WrongArgumentsAreErrors)
{
    // These two errors also reach the client's log, where they would otherwise count against the
    // test.
    allowError("out of range");
    allowError("an ItemTable cannot have");
    // Each case must end in a Lua error instead of carrying a wrong value into native code. The
    // row count of -1 arrives as an unsigned 32-bit number, which is why the message speaks of
    // 4294967295 rows.
    expectErrors({
        {"newWindow():setText(nil)", "string expected"},
        {"newWindow():setProperty('Text', nil)", "string expected"},
        {"newWindow():setPosition(nil)", "expected"},
        {"newWindow():getChildAtIdx(0)", "out of range"},
        {"local cells = CEGUI.toItemTable(windows:createWindow('TaharezLook/ItemTable')) cells:SetColCount(3) "
         "cells:SetRowCount(-1)",
         "cannot have 4294967295 rows"},
        {"GetGameUIManager():PlayUISound(nil)", "'string' expected"},
        {"CEGUI.toEditbox(newWindow())", "is no gui::Editbox"},
        {"tolua.cast(gsp.SRoleList(), 'kestal::gsp::CEnterWorld')", "is no kestal::gsp::CEnterWorld"},
        {"tolua.cast(newWindow(), 'NoSuchClass')", "no such class"},
        {"tolua.cast(windows, 'CGameScene')", "is no CGameScene"},
        {"tolua.cast(CEGUI.System:getSingleton():getDefaultGUIContext(), 'CEGUI::RenderingWindow')",
         "is no CEGUI::RenderingWindow"},
        {"CEGUI.NamedElement('x')", "scripts cannot do this"},
        {"GetGameApplication():ExitGame(99)", "enumeration"},
        {"tolua.setpeer(newWindow(), 5)", "table expected"},
        {"CLoginQuickDialog.GetSingletonDialogAndShowIt(newWindow())", "'CLoginQuickDialog' expected"},
        {"CLoginQuickDialog.GetSingletonDialogAndShowIt()", "'CLoginQuickDialog' expected"},
        {"tolua.inherit(nil, newWindow())", "table expected"},
        {"GetMessageManager():AddConfirmBox(eConfirmNormal, 'x', 5, nil, nil, nil)", "'function' expected"},
        {"GetMessageManager():AddConfirmBox(eConfirmNormal, 'x', 'asker.yess', nil, nil, nil)",
         "'asker.yess' is no function"},
        {"GetMessageManager():AddMessageBox('x', 'x', nil, nil, {}, nil)", "'function' expected"},
        {"CEGUI.System:getSingleton():executeScriptFile('typo.lua')", "there is no script 'typo.lua'"},
    });
    // Nil is no mistake everywhere: setFont takes it, and casting nil gives nil back.
    expectResults({{"newWindow():setFont(nil) return CEGUI.toEditbox(nil)", "nil"}});
}

TEST_F(Scripts, ObjectsInTheWrongPlaceAreErrors)
{
    allowError("");
    // `list` is shared by several cases below, which use it for its scrollbar, as a holder of
    // items and as a target for renderers.
    run("types, list = CEGUI.WindowFactoryManager:getSingleton(), CEGUI.toListbox(windows:createWindow("
        "'TaharezLook/Listbox'))");
    // The rings are refused at different moments: an alias that closes one fails when it is added,
    // while a scheme with one loads and fails when a window of that type is created. Depth is
    // limited however it is reached, by adding finished windows, by creating children in place, or
    // by building a tree from its innermost branch outwards. The 0/0 is NaN, which matches no
    // enumerator.
    expectErrors({
        {"CEGUI.FontManager:getSingleton():createPixmapFont('x', 'y', '', 0/0)", "none of its enumeration"},
        {"CEGUI.Image:computeScalingFactors(9, CEGUI.Sizef(1, 1), CEGUI.Sizef(1, 1), 1, 1)", "none of its enumeration"},
        {"CEGUI.toGridLayoutContainer(windows:createWindow('GridLayoutContainer')):setNextAutoPositioningIdx(9)",
         "the grid has no such cell"},
        {"local a, b = newWindow(), newWindow() a:addChild(b) b:addChildWindow(a)", "cannot be put into itself"},
        {"local tabs = CEGUI.toTabControl(windows:createWindow('TaharezLook/TabControl')) tabs:addTab(tabs)",
         "cannot be put into itself"},
        {"newWindow():destroyChild(newWindow())", "no child of this window"},
        {"GetGameUIManager():AddWndToRootWindow(GetGameUIManager():GetRootWindow())", "cannot be put into itself"},
        {"windows:destroyWindow(list:getVertScrollbar())", "a part of its parent"},
        {"CEGUI.toVerticalLayoutContainer(windows:createWindow('VerticalLayoutContainer')):addChildToPosition("
         "list:getVertScrollbar(), 0)",
         "a part of its parent"},
        {"local item = CEGUI.createListboxTextItem('x') list:addItem(item) list:addItem(item)", "in a list already"},
        {"local branch = CEGUI.createTreeItem('x') branch:addItem(branch)", "cannot be put into itself"},
        {"list:setWindowRenderer('x')", "no such window renderer"},
        {"list:setWindowRenderer('Falagard/Combobox')", "no such window renderer"},
        {"list:setWindowRenderer('Falagard/Tree')", "for other windows"},
        {"types:addWindowTypeAlias('A', 'B') types:addWindowTypeAlias('B', 'A')", "stand for itself"},
        {"CEGUI.SchemeManager:getSingleton():createFromString([[<GUIScheme version='5' name='Ring'>"
         "<WindowAlias alias='C' target='D'/><WindowAlias alias='D' target='C'/></GUIScheme>]]) "
         "windows:createWindow('C')",
         "'C' is unknown"},
        {"CEGUI.System:getSingleton():getDefaultGUIContext():injectMouseButtonDown(99)", "enumeration"},
        {"local w = newWindow() for _ = 1, 300 do local inner = newWindow() w:addChild(inner) w = inner end",
         "too many windows"},
        {"local w = newWindow() for _ = 1, 300 do w = w:createChild('DefaultWindow') end", "Too many windows"},
        {"local b = CEGUI.createTreeItem('') for _ = 1, 300 do local a = CEGUI.createTreeItem('') a:addItem(b) b = a "
         "end",
         "too many branches"},
        {"CEGUI.String('x')[1] = 1", "no such character"},
    });
    // A tab button made on its own belongs to no tab control: it gets a name, but has no target
    // window.
    expectResults({{"return windows:createWindow('TaharezLook/TabButton'):getName() ~= '' and "
                    "CEGUI.toTabButton(windows:createWindow('TaharezLook/TabButton')):getTargetWindow()",
                    "nil"}});
}

TEST_F(Scripts, FontsPicturesAndLooksOfTheirOwnComeAndGo)
{
    allowError("is in use, and stays as it is");
    allowError("nowhere.png");
    // The font is destroyed while the button still uses it, which is the situation the cases after
    // it examine.
    run(R"(fonts, images = CEGUI.FontManager:getSingleton(), CEGUI.ImageManager:getSingleton()
           looks, button = CEGUI.WidgetLookManager:getSingleton(), windows:createWindow("TaharezLook/Button")
           CEGUI.System:getSingleton():getGUISheet():addChild(button)
           function makeFont(size) return fonts:createFreeTypeFont("Own", size, true, "simhei.ttf") end
           function makeLook(name)
               looks:parseLookNFeelSpecificationFromString('<Falagard version="7"><WidgetLook name="' .. name ..
                   '"><PropertyDefinition name="Own" initialValue="1" type="int"/></WidgetLook></Falagard>')
           end
           makeFont(12) button:setText("x") button:setFont("Own") fonts:destroy("Own"))");
    playFor(100);
    // The destroyed font is no longer defined, but the button keeps the one of size 12: a new
    // "Own" of size 30 is taller than what the button reports. A look that is in use isn't
    // replaced, so the button gains no property "Own". The image is still defined after its
    // destruction.
    expectResults({
        {"return fonts:isDefined('Own')", "false"},
        {"return makeFont(30):getFontHeight() > button:getFont():getFontHeight()", "true"},
        {"for _ = 1, 2 do images:addFromImageFile('own', 'nowhere.png') images:destroy('own') end "
         "return images:isDefined('own')",
         "true"},
        {"makeLook('Own') return looks:isWidgetLookAvailable('Own')", "true"},
        {"makeLook(button:getLookNFeel()) return button:isPropertyPresent('Own')", "false"},
    });
    // Replacing a font under its name is refused, unlike destroying it and making another.
    expectErrors(
        {{"fonts:createFreeTypeFont('Own', 9, true, 'simhei.ttf', '', 0, CEGUI.Sizef(1, 1), CEGUI.XREA_REPLACE)",
          "may still use"}});
    // Draws on after all this, so that a font or look freed too early would be used here.
    playFor(100);
}

TEST_F(Scripts, EventsAndGridsOfTheirOwnWork)
{
    allowError("a grid cannot have");
    // Arguments made by a script come to the handler as those of the window that fires them, and
    // `handled` counts there even for a handler that returns nothing. The grid's limit holds on
    // both ways in, the method and the property; a size of 3 by 2 gives 6 children.
    expectResults({
        {"local w, heard = newWindow() w:subscribeEvent('Own', function(args) "
         "heard = tolua.cast(args, 'CEGUI::WindowEventArgs').window == w return true end) "
         "local args = CEGUI.EventArgs() w:fireEvent('Own', args) return heard, args.handled",
         "true, 1"},
        {"local w, own = newWindow(), CEGUI.WindowEventArgs(newWindow()) w:subscribeEvent('Own', function() end) "
         "w:fireEvent('Own', own) return own.handled",
         "1"},
        {"local drop = CEGUI.DragDropEventArgs(newWindow()) return drop.dragDropItem, "
         "CEGUI.MouseEventArgs(drop.window).button",
         "nil, 6"},
        {"local grid = tolua.cast(windows:createWindow('GridLayoutContainer'), 'CEGUI::GridLayoutContainer') "
         "grid:setGridDimensions(3, 2) return grid:getGridWidth(), (pcall(grid.setGridDimensions, grid, 1e9, 1))",
         "3, false"},
        {"local grid = windows:createWindow('GridLayoutContainer') grid:setProperty('GridSize', 'w:3 h:2') "
         "return grid:getChildCount(), (pcall(grid.setProperty, grid, 'GridSize', 'w:30000 h:30000'))",
         "6, false"},
    });
}

TEST_F(Scripts, AnEventsArgumentsMayBePassedOn)
{
    // `handled` is read within the outer handler, right after the inner event, so the 1 comes from
    // the inner handler alone. In the second case the arguments belong to the client's own Hidden
    // event: they can be passed on while it runs, but the kept reference fails afterwards.
    expectResults(
        {{"local w, other = newWindow(), newWindow() other:subscribeEvent('Heard', function(args) kept = args end) "
          "w:subscribeEvent('Own', function(args) other:fireEvent('Heard', args) handled = args.handled end) "
          "w:fireEvent('Own', CEGUI.WindowEventArgs(w)) w:hide() return handled",
          "1"},
         {"local w, other = newWindow(), newWindow() other:subscribeEvent('Heard', function(args) kept = args end) "
          "w:subscribeEvent('Hidden', function(args) other:fireEvent('Heard', args) handled = args.handled end) "
          "w:hide() return handled, (pcall(function() return kept.handled end))",
          "1, false"}});
}

TEST_F(Scripts, WhatTheyLeaveWithAnObjectComesBack)
{
    run("hero, boxes = GetMainCharacter(), GetMessageManager() boxes:AddMessageBox('', '', nil, nil, function() "
        "closing = boxes:GetAutoCloseMessageUserData() end, nil, eMessageNormal, 100, 0, 0, hero) collect()");
    // The collector runs between leaving a table with an object and asking for it, so only the
    // object's own hold on it can bring the 7 back.
    expectResults({
        {"return boxes:GetUserData() == hero, tolua.cast(boxes:GetUserData(), 'CMainCharacter'):GetName()",
         "true, Autumn Reed"},
        {"local box = CEGUI.toRichEditbox(windows:createWindow('TaharezLook/RichEditbox')) local text = "
         "box:AppendText('x') text:SetUserData({7}) collect() return text:GetUserData()[1]",
         "7"},
        {"local item = CEGUI.createListboxTextItem('x', 1, {7}) collect() return item:getUserData()[1]", "7"},
        {"local item = CEGUI.createTreeItem('x') local before = item:getUserData() item:setUserData('seven') "
         "return before, item:getUserData()",
         "nil, seven"},
    });
    // Longer than the 100 the box was given, so that it closes by itself and calls the function
    // that notes `closing`. Afterwards the box's data is gone from the manager.
    playFor(200);
    expectResults({{"return closing == hero, boxes:GetUserData()", "true, nil"}});
}

TEST_F(Scripts, AnEffectMayBelongToSeveralWindowsAndAListenerToNobody)
{
    // The script gives up its own reference to the effect and never had one to the listener, so
    // after the collection only the windows and the task manager can keep them going.
    run(R"(drawn, traced = {}, 0
           local effect = LuaQZRenderEffect(7, function() drawn[#drawn + 1] = true end)
           for index = 1, 2 do
               w = newWindow()
               GetGameUIManager():AddWndToRootWindow(w)
               w:getGeometryBuffer():setRenderEffect(effect)
           end
           effect = nil
           LuaTaskTraceStateChangeNotify(function() traced = traced + 1 end)
           collect())");
    step();
    // The first step draws the effect once for each of the two windows, which makes 2. Then the
    // second window, left in the global `w`, gives it up.
    expectResults({{"w:getGeometryBuffer():setRenderEffect(nil) collect() return #drawn", "2"}});
    step();
    // One more drawing, by the first window alone, makes 3: removing the effect from one window
    // hasn't ended it for the other.
    expectResults({{"GetTaskManager():FireTaskTraceStateChange(1) return #drawn, traced", "3, 1"}});
}

TEST_F(Scripts, AnIteratorKeepsWhatWasThere)
{
    // In the first case each event is removed while the loop stands on it, and still answers with
    // its name. In the second the iterator was taken before the window was destroyed: it still
    // yields the same script object, but a call on that object fails.
    expectResults({
        {"local w, names = newWindow(), '' for _, name in ipairs {'A', 'B'} do w:subscribeEvent(name, print) end "
         "for name, event in w:getEventIterator():iterator() do w:removeEvent(name) names = names .. event:getName() "
         "end "
         "return names",
         "AB"},
        {"local last, all = newWindow(), windows:getIterator() windows:destroyWindow(last) all:toEnd() all:previous() "
         "return all:value() == last, pcall(all.value(all).getName, last)",
         "true, false, this CEGUI::Window is gone"},
    });
}

TEST_F(Scripts, ListsTakeWhatIsSoundInAnyOrder)
{
    // The branch is filled with b before a and outside of any tree, so its order can only change
    // once it joins the sorting tree. The grid gets an empty row 0 and a row 1 with the same text
    // in columns 1 and 2, which gives the searches two matches to tell apart.
    run(R"(tree, branch = CEGUI.toTree(windows:createWindow("TaharezLook/Tree")), CEGUI.createTreeItem("Branch")
           tree:setSortingEnabled(true)
           for _, name in ipairs {"b", "a"} do branch:addItem(CEGUI.createTreeItem(name)) end
           grid = CEGUI.toMultiColumnList(windows:createWindow("TaharezLook/MultiColumnList"))
           for id = 0, 2 do grid:addColumn("", id, CEGUI.UDim(0, 50)) end
           item, other = CEGUI.createListboxTextItem("x"), CEGUI.createListboxTextItem("x")
           grid:addRow() grid:addRow(item, 1) grid:setItem(other, 2, 1))");
    // The cases build on one another and mustn't be reordered. A search begins behind the item it
    // is given, so nil finds the first match and the last match finds nil. Items are owned by
    // their list, which keeps "forgotten" and "c" through a collection. One that isn't
    // auto-deleted outlives its removal, as `item` does: it leaves the reset grid and goes into
    // another list.
    expectResults({
        {"return branch:getItemCount(), branch:getTreeItemFromIndex(2)", "2, nil"},
        {"tree:addItem(branch) return branch:getTreeItemFromIndex(0):getText()", "a"},
        {"return branch:getTreeItemFromIndex(0):getOwnerWindow() == tree", "true"},
        {"return grid:findColumnItemWithText('x', 1, nil) == item, grid:findColumnItemWithText('x', 1, item)",
         "true, nil"},
        {"return grid:findRowItemWithText('x', 1, item) == other, grid:findRowItemWithText('x', 0, nil)", "true, nil"},
        {"return grid:findListItemWithText('x', item) == other, grid:findListItemWithText('x', other)", "true, nil"},
        // A row is selected as a whole, also by its empty cell.
        {"grid:setItemSelectState(CEGUI.MCLGridRef(1, 0), true) return item:isSelected()", "true"},
        {"grid:setItem(CEGUI.createListboxTextItem('forgotten'), 1, 0) branch:addItem(CEGUI.createTreeItem('c')) "
         "collect() return grid:getItemAtGridReference(CEGUI.MCLGridRef(0, 1)):getText(), "
         "branch:getTreeItemFromIndex(2):getText()",
         "forgotten, c"},
        {"do local kept = CEGUI.createTreeItem('kept') kept:setAutoDeleted(false) tree:addItem(kept) end collect() "
         "local kept = tree:findFirstItemWithText('kept') tree:removeItem(kept) return kept:getText()",
         "kept"},
        {"item:setAutoDeleted(false) grid:resetList() tree:removeItem(branch) "
         "local list = CEGUI.toListbox(windows:createWindow('TaharezLook/Listbox')) list:addItem(item) "
         "return list:getItemCount()",
         "1"},
    });
}

TEST_F(Scripts, WhatComesBackIsTheSame)
{
    // Erasing nothing hands back the string itself, so 50000 rounds must leave its length at 1 and
    // pile up nothing. Equality here means that asking twice yields one and the same script
    // object.
    expectResults(
        {{"local text = CEGUI.String('x') for _ = 1, 50000 do text = text:erase(0, 0) end return text:length()", "1"},
         {"return CEGUI.SchemeManager:getSingleton() == CEGUI.SchemeManager:getSingleton()", "true"},
         {"local dialog = CLoginQuickDialog:GetSingletonDialogAndShowIt() "
          "return dialog:GetSingletonDialogAndShowIt() == dialog",
          "true"}});
}

TEST_F(Scripts, MayTakeTheSheetAway)
{
    expectResults({{"gui = CEGUI.System:getSingleton() gui:setGUISheet(nil) "
                    "CPetSkillTipsDlg:GetSingletonDialogAndShowIt():ShowPetSkillTips(200001, 100, 100) "
                    "return gui:getGUISheet()",
                    "nil"}});
    // Plays on without a sheet, after a dialog has been opened in that state, before the root
    // window is put back.
    playFor(100);
    expectResults(
        {{"gui:setGUISheet(GetGameUIManager():GetRootWindow()) return gui:getGUISheet():isVisible()", "true"}});
}

TEST_F(Scripts, OurWidgetsAnswerHoweverTheyAreReached)
{
    run("box = windows:createWindow('TaharezLook/Editbox') "
        "list = CEGUI.toListbox(windows:createWindow('TaharezLook/Listbox'))");
    // The editbox was created as a general window, and both ways of casting it must reach the
    // widget's own methods. With 50 as the upper bound, the text 77 is cut down to 50.
    expectResults({
        {"CEGUI.toEditbox(box):SetOnlyNumberMode(true, 50) box:setText('77') return box:getText()", "50"},
        {"return tolua.cast(box, 'CEGUI::Editbox'):GetSelectText()", ""},
        {"return list:getVertScrollbar():isInertiaEnd()", "true"},
        {"local box = CEGUI.toMultiLineEditbox(windows:createWindow('TaharezLook/MultiLineEditbox')) "
         "box.maxLineCount = 3 return box.maxLineCount, box:isEmpty()",
         "3, true"},
    });
}

TEST_F(Scripts, MakeTheRecordsThatManagersTake)
{
    // The map of actions is a copy, so `count` is taken before the entry is added and the map is
    // handed back with SetActionRefMap. Dumping it again gives one entry more, hence the 1.
    expectResults({
        {"local teams, team = std.vector_stTeamInfo_(), stTeamInfo() team.leadername = 'Reed' teams:push_back(team) "
         "GetTeamManager():UpdateTeamList(teams) return GetTeamManager():GetTeamList()[0].leadername",
         "Reed"},
        {"local sprites = Lorivane.GetEngine():GetSpriteManager() local model = sprites:DumpModelNames()[0] "
         "local refs = sprites:DumpActionRefMap(model) local count = refs:size() refs['nap'] = 'rest' "
         "sprites:SetActionRefMap(model, refs) "
         "return sprites:DumpActionRefMap(model):size() - count, sprites:GetActionRef(model, 'nap')",
         "1, rest"},
        {"return BuildSkill((function() local demo = stBattleDemoScript() demo.stMagicCasting.eBattleOperate = 14 "
         "return demo end)())",
         "nil"},
    });
}

TEST_F(Scripts, WhatDoesNothingTakesAnything)
{
    // These calls accept missing or unfitting arguments, in contrast to the checked ones above,
    // and must not raise an error.
    expectResults({{"local hero = GetMainCharacter() hero:OpenWeatherEffect(1, 'rain') hero:SetLButtonDown() "
                    "return hero:IsPeacockMoving({})",
                    "false"}});
}

TEST_F(Scripts, AHandlerOutlivesTheCoroutineThatSubscribedIt)
{
    // The coroutine has ended and been collected by the time the window hides, so the handler has
    // to run in the main state. There coroutine.running() gives nil in this Lua, and the handler
    // notes 'main'.
    expectResults({{"local w = newWindow() "
                    "coroutine.wrap(function() w:subscribeEvent('Hidden', function() heard = coroutine.running() or "
                    "'main' end) end)() collect() w:hide() return heard",
                    "main"}});
}

TEST_F(Scripts, ManyErrorsLeaveThemRunning)
{
    // Each call lacks its window and fails. Anything that a failure left behind would add up over
    // 500 of them, and the last two calls would suffer.
    expectResults(
        {{"local w = newWindow() for i = 1, 500 do pcall(w.setText) end w:setText('on') return w:getText()", "on"}});
}

TEST_F(Scripts, NumbersAreConvertedAlikeOnEveryProcessor)
{
    // A colour like 0xFFFF0000 exceeds a signed 32-bit integer but must arrive whole. Signed
    // fields wrap, so 0xFFFFFFFF becomes -1; fractions are cut towards zero, so -3.9 becomes -3;
    // NaN gives 0, and so does 2^70, whose lower 32 bits are all zero. The expiry time needs more
    // than 32 bits and comes back exactly, as a double holds whole numbers up to 2^53.
    expectResults({
        {"local w = newWindow() w:SetTextColor(0xFFFF0000, 'x') return w:getText()", "[colour='FFFF0000']x"},
        {"return Lorivane.QZCOLOR(-1).data, Lorivane.CPOINT(0xFFFFFFFF, 0/0).x, Lorivane.CPOINT(0, 0/0).y",
         "4294967295, -1, 0"},
        {"return Lorivane.CPOINT(-3.9, 2^70).x, Lorivane.CPOINT(0, 2^70).y", "-3, 0"},
        {"local pet = gsp.Pet() pet.skillexpires[1] = 1700000000000 return pet.skillexpires[1]", "1700000000000"},
    });
}

} // namespace
