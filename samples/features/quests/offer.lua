-- What a quest on offer is about, and what it earns. A reward's tooltip shows while a finger rests on its picture.
local Offer = require "ui.dialog".define("taskdialog.layout", "TaskDialog")
local tables = kestal.gsp
-- Around a reward's picture a cell is drawn, which is larger.
local GAP = '<T t="   "></T>'

function Offer:onCreate()
    self.box = CEGUI.toRichEditbox(self:child("ctaskinfo"))
    self:onClick("closed", Offer.DestroyDialog)
    self:onClick("go", function()
        self.box:OnFirstGotoLinkClick()
        Offer.DestroyDialog()
    end)
end

function Offer.closeUnless(onOffer)
    if Offer.instance and not onOffer[Offer.instance.quest] then Offer.DestroyDialog() end
end

function Offer.open(quest)
    local row, self = tables.task.GetCAcceptableTaskTableInstance():getRecorder(quest), Offer.getInstanceAndShow()
    local box, rewards = self.box, row.itemsreward
    self.quest = quest
    self:setText("title", row.name)
    box:Clear()
    for _, text in ipairs { row.discribe, row.aim, GAP } do
        box:AppendParseText(text)
        box:AppendBreak()
    end
    for index = 0, rewards:size() - 1 do
        local item = tables.item.GetCItemAttrTableInstance():getRecorder(rewards[index])
        box:AppendParseText(GAP)
        box:AppendImage(GetIconManager():GetItemIconByID(item.icon), item.id, 1)
    end
    box:Refresh()
end

return Offer
