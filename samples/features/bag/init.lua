local Hud = require "hud.hud"
require "bag.treasures"

local MAIN_BAG = 1
local function nothing() end

local function toggleBag()
    local tabs = CMainPackLabelDlg:GetSingleton()
    if tabs then tabs:OnClose() else CMainPackLabelDlg:GetSingletonDialog():Show(0) end
end

Hud.addButton { name = "bag", text = "Bag", glyph = "包", order = 10, panel = CMainPackLabelDlg,
                onClick = toggleBag }
Hud.addButton { name = "overflow", text = "Spare", glyph = "余", hidden = true,
                onClick = function() CTemporaryPack:ToggleOpenHide() end }

local function hasOverflow()
    local items = GetRoleItemManager()
    return items ~= nil and not items:IsTemporyPackEmpty()
end

Hud.onStart(function() Hud.showButton("overflow", hasOverflow()) end)

MainControl = MainControl or {}

function MainControl.setTemporaryPackBtnVisible(shown)
    Hud.showButton("overflow", shown or hasOverflow())
end

function MainControl.SetPackBtnFlash()
    GetGameUIManager():AddUIEffect(Hud.windowOf("bag"), "animation/bag/burst", false)
end

local function splitSelected()
    local items = GetRoleItemManager()
    for position = 0, items:GetBagCapacity() - 1 do
        local item = items:FindItemByBagIDAndPos(MAIN_BAG, position)
        if item and item:IsSelected() then return CMainPackDlg:GetSingleton():HandleSpliteItem(item) end
    end
    GetGameUIManager():AddMessageTip("Tap a stack first.")
end

-- The bag gives way to the sale, and puts back what was to be split.
local function tellOfSplit()
    local carried = CEGUI.toItemCell(CEGUI.WindowManager:getSingleton():getWindow("FloatItemTable"))
    if carried:GetImage() then GetGameUIManager():AddMessageTip("The stack stays whole.") end
end

function LuaNotifyMainPackDlgCreated()
    local windows = CEGUI.WindowManager:getSingleton()
    windows:getWindow("MainPackDlg/split"):subscribeEvent("Clicked", splitSelected)
    windows:getWindow("MainPackDlg/tidy1"):subscribeEvent("MouseClick", tellOfSplit)
end

UseItemHandler = { useItem = nothing, remindUseItem = nothing }

function UseItemHandler.quickUnlockBag()
    GetGameUIManager():AddMessageTip("A silk pouch opens more.")
end

AwakeCellTipsDlg = {}

function AwakeCellTipsDlg.ShowAwakeCellTips()
    GetGameUIManager():AddMessageTip("They awaken at level 95.")
end

-- The sample game has nothing to add at these moments.
LuaNotifyMainPackDlgDestory, ShowFootPrintShop, IsInscriptionUnlocked = nothing, nothing, nothing
TiandiYanwuchangPackageDlgGetEmptyIndexIfYanWuShow = nothing
