-- The third tab beside the bag, whose page is the scripts' own: the gems that the role carries.
local Treasures = require "ui.dialog".define("treasures.layout", "Treasures")

local CELLS = 15

local function closeTabs()
    local tabs = CMainPackLabelDlg:GetSingleton()
    if tabs then tabs:OnClose() end
end

function Treasures:onCreate()
    local gems = GetRoleItemManager():GetAllMyGem()
    for index = 0, CELLS - 1 do
        local cell, gem = CEGUI.toItemCell(self:child("cell" .. index)), gems:at(index)
        CToolTipsDlg:SetWindowShowtips(cell)
        if gem then gem:ShowIn(cell) end
    end
    self:child("none"):setVisible(gems:size() == 0)
    self.window:subscribeEvent("CloseClicked", closeTabs)
    CMainPackLabelDlg:GetSingleton():GetWindow():subscribeEvent("DestructionStarted", Treasures.DestroyDialog)
end

CangBaoGeDlg = { getInstanceAndShow = Treasures.getInstanceAndShow, hide = Treasures.DestroyDialog }
