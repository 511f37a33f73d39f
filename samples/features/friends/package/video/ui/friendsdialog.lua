-- The list of friends. The client asks for this file by its name.
FriendsDialog = require "ui.dialog".define("friendsdialog.layout", "FriendsDialog")

local ROWS = 6

function FriendsDialog:onCreate()
    self:onClick("close", FriendsDialog.DestroyDialog)
    for row = 1, ROWS do
        self:onClick("friend" .. row, function()
            local friends = GetFriendsManager()
            friends:SetContactRole(friends:GetFriendRoleIDByIdx(row - 1), "")
        end)
    end
    self:refresh()
end

function FriendsDialog:refresh()
    local friends = GetFriendsManager()
    for row = 1, ROWS do
        local name, id = "friend" .. row, friends:GetFriendRoleIDByIdx(row - 1)
        local unread = friends:GetRoleNotReadMsgNum(id)
        self:child(name):setVisible(id ~= 0)
        self:setText(name .. "/name", friends:GetContactRole(id).name)
        self:setText(name .. "/about", unread > 0 and unread .. " unread" or friends:isFriendOnline(id) and "online" or "offline")
    end
end

function FriendsDialog.GlobalRefreshFriendsList()
    if GetFriendsManager():isMyFriend(ContactRoleDialog.asked or 0) then
        ContactRoleDialog.asked = nil
        GetGameUIManager():AddMessageTip("You have a new friend.")
    end
    if FriendsDialog.instance then FriendsDialog.instance:refresh() end
end

function FriendsDialog.GlobalOnNewMsg()
    FriendChatDialog.takeNewMessages()
    GetFriendsManager():RefreshFriendList()
end

return FriendsDialog
