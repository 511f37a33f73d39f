-- The private talk with one contact.
FriendChatDialog = require "ui.dialog".define("friendchatdialog.layout", "FriendChat")

local HEAD_COLOUR, TEXT_COLOUR = CEGUI.Colour(0.89, 0.75, 0.48, 1), CEGUI.Colour(1, 1, 1, 1)

local function append(box, text, colour)
    box:AppendText(text, CEGUI.ColourRect(colour))
end

function FriendChatDialog:onCreate()
    self:onClick("close", FriendChatDialog.close)
    self:onClick("send", self.send)
    self:child("input"):subscribeEvent("TextAccepted", function() self:send() end)
end

function FriendChatDialog:input()
    return CEGUI.toRichEditbox(self:child("input"))
end

function FriendChatDialog.close()
    if FriendChatDialog.instance then FriendChatDialog.instance:keepDraft() end
    FriendChatDialog.DestroyDialog()
end

-- What was begun waits for the one whom it was meant for.
function FriendChatDialog:keepDraft()
    GetFriendsManager():RefreshLastChatRecord(self.partner, self:input():GenerateParseText())
end

function FriendChatDialog:turnTo(partner)
    if partner == self.partner then return end
    if self.partner then self:keepDraft() end
    self.partner = partner
    self:input():Clear()
    local _, draft = GetFriendsManager():GetLastChatRecor(partner, "")
    self:input():AppendParseText(draft)
    self:input():Refresh()
    self:input():SetCaratEnd()
end

function FriendChatDialog:send()
    local friends, input = GetFriendsManager(), self:input()
    local id, markup = friends:GetWantToChatRoleID(), input:GenerateParseText()
    if input:GetCharCount() == 0 then return end
    friends:SendMessageToRole(id, markup, input:GetPureText())
    friends:AddChatReocord(0, id, "", "", markup)
    input:Clear()
    self:refresh()
end

function FriendChatDialog:refresh()
    local friends, box = GetFriendsManager(), CEGUI.toRichEditbox(self:child("lines"))
    local partner = friends:GetContactRole(friends:GetWantToChatRoleID())
    self:setText("name", partner.name)
    for _, name in ipairs { "line", "send" } do self:child(name):setVisible(partner.roleID > 0) end -- the Courier only brings
    box:Clear()
    for index = 0, partner:GetChatRecordNum() - 1 do
        local record = partner:GetChatRecordByIndex(index)
        append(box, record.name .. "  " .. record.time, HEAD_COLOUR)
        box:AppendBreak()
        local text = record.chatContent
        if not (text:find("<") and box:AppendParseText(text, true)) then append(box, text, TEXT_COLOUR) end
        box:AppendBreak()
    end
    box:Refresh()
end

function FriendChatDialog.GlobalSetChatRole()
    local self = FriendChatDialog.getInstanceAndShow()
    self:turnTo(GetFriendsManager():GetWantToChatRoleID())
    self:refresh()
    FriendsDialog.DestroyDialog()
end

-- The server has told more of a contact.
function FriendChatDialog.RefreshRoleDisplay()
    if FriendChatDialog.instance then FriendChatDialog.instance:refresh() end
    if ContactRoleDialog.instance then ContactRoleDialog.instance:showLevel() end
end

-- What comes while the talk is open is read at once.
function FriendChatDialog.takeNewMessages()
    local friends = GetFriendsManager()
    if FriendChatDialog.instance and friends:PopRoleMsg(friends:GetWantToChatRoleID()) > 0 then
        FriendChatDialog.instance:refresh()
    end
end
