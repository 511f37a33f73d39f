-- The titles that the role has earned. Which one it wears is between these scripts and the sample server: WEAR_TITLE
-- and TITLE_EARNED hold the title (32 bits), TITLE_WORN the role (64) and its title.
local Dialog, Messages = require "ui.dialog", require "messages"

local WEAR_TITLE, TITLE_WORN, TITLE_EARNED, NONE, MOST = 0xC2EE1, 0xC2EE2, 0xC2EE3, -1, 4

ChengWeiDlg = Dialog.define("chengwei.layout", "ChengWei")

local function wear(title)
    Messages.send(WEAR_TITLE, Messages.fields():marshal_int32(title))
end

Messages.on(TITLE_WORN, function(worn)
    local roles = GetMainRoleDataManager()
    if roles then roles:UpdateCurTitle(worn:unmarshal_int64(), worn:unmarshal_int32(), "") end
end)

Messages.on(TITLE_EARNED, function(earned)
    local roles = GetMainRoleDataManager()
    if roles then roles:AddTitle(earned:unmarshal_int32(), "", 0) end
end)

function ChengWeiDlg.SendUnloadChengwei()
    wear(NONE)
end

function ChengWeiDlg:onCreate()
    local role, titles, worn = GetMainRoleDataManager(), {}, 1
    local earned = role:GetAllTitleID()
    for index = 1, earned:size() do
        titles[index] = kestal.gsp.title.GetCTitleConfigTableInstance():getRecorder(earned[index - 1])
        if titles[index].id == role:GetCurTitleID() then worn = index end
    end
    self:offer("title", MOST, titles, worn, function(card, title)
        self:setText(card .. "/name", title.titlename)
        self:setText(card .. "/about", title.description)
    end, function(title) self.chosen = title.id end)
    self:onClick("wear", function()
        wear(self.chosen)
        ChengWeiDlg.DestroyDialog()
    end)
    self:onClick("close", ChengWeiDlg.DestroyDialog)
end
