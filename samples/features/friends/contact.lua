-- What one can do with another player. `ContactRoleDialog.asked` is who has been asked to be a friend.
ContactRoleDialog = require "ui.dialog".define("contactroledialog.layout", "ContactRole")

local ACTIONS = {
    write = function(friends, id) friends:SetChatRoleID(id) end,
    befriend = function(friends, id)
        if friends:isMyFriend(id) then return friends:RequestBreakFriendRelation(id) end
        ContactRoleDialog.asked = id
        friends:RequestAddFriend(id)
    end,
    invite = function(_, id) GetTeamManager():RequestInviteToMyTeam(id) end,
    close = function() end,
}

function ContactRoleDialog:onCreate()
    for button, act in pairs(ACTIONS) do
        self:onClick(button, function()
            ContactRoleDialog.DestroyDialog()
            act(GetFriendsManager(), GetFriendsManager():GetWantToContactRoleID())
        end)
    end
end

function ContactRoleDialog:showLevel()
    local id = GetFriendsManager():GetWantToContactRoleID()
    local level = GetFriendsManager():GetContactRole(id).rolelevel
    self:setText("level", id > 0 and level > 0 and "Level " .. level or "")
end

function ContactRoleDialog.GlobalSetCharacter()
    local self, friends = ContactRoleDialog.getInstanceAndShow(), GetFriendsManager()
    local id = friends:GetWantToContactRoleID()
    self:setText("name", friends:GetWantToContactRoleName())
    self:showLevel()
    self:setText("write", id > 0 and "Write" or "Read")
    self:setText("befriend", friends:isMyFriend(id) and "End the friendship" or "Make friends")
    local isAnother = id > 0 and id ~= GetMainRoleDataManager():GetMainCharacterID()
    self:child("befriend"):setEnabled(isAnother)
    self:child("invite"):setEnabled(isAnother)
    if isAnother then friends:SendRequestUpdateRoleInfo(id) end -- what is known may be old
end
