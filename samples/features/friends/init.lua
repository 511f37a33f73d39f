local Hud = require "hud.hud"
require "friends.contact"
require "friends.talk"

BanListManager = { GlobalIsInBanList = function() return 0 end }

MainControl = MainControl or {}

function MainControl.SetFriendBtnFlash(hasUnread)
    if Hud.instance then Hud.instance:setText("friends/button/text", hasUnread and "News!" or "Friends") end
end

function MainControl.RefreshFriendBtnFlashState()
    MainControl.SetFriendBtnFlash(GetFriendsManager():GetNotReadMsgNum() > 0)
end

-- They would cover the foes.
Hud.on("EnterBattle", function()
    FriendsDialog.DestroyDialog()
    ContactRoleDialog.DestroyDialog()
    FriendChatDialog.close()
end)

-- Unread messages come before the list.
Hud.addButton { name = "friends", text = "Friends", glyph = "友", order = 61, onClick = function()
    if not GetFriendsManager():PopChatMsg() then FriendsDialog.getInstanceAndShow() end
end }
