-- The account's roles, when it has more than one.
local Roles = require "ui.roles"

local SelectRoleDialog = require "ui.dialog".define("selectrole.layout", "SelectRole")

function SelectRoleDialog:onCreate()
    local roles, lastPlayed = Roles.all(), 1
    for index, role in ipairs(roles) do
        if role.id == GetLoginManager():GetPreLoginRoleID() then lastPlayed = index end
    end
    self:offer("role", Roles.MOST, roles, lastPlayed, function(card, role)
        self:setText(card .. "/name", role.name)
        self:setText(card .. "/about", Roles.describe(role))
    end, function(role) self:present(role) end)

    self:child("create"):setEnabled(#roles < Roles.MOST)
    self:onClick("create", function()
        SelectRoleDialog.DestroyDialog()
        require "ui.createroledialog".getInstance()
    end)
    self:onClick("delete", self.deleteChosen)
    self:onClick("enter", self.enterWorld)
    self:onClick("back", function() GetGameApplication():ExitGame(eExitToLoginTypeLogout) end)
end

function SelectRoleDialog:present(role)
    self.chosen = role
    self:setText("emblem", role.school.schoolicon)
    self:setText("name", role.name)
    self:setText("school", role.school.describe)
end

-- The client asks for a code in a modal window, behind which this one would vanish and leave the screen black.
function SelectRoleDialog:deleteChosen()
    local question = CFreePetWiteCodeDlg:GetSingletonDialogAndShowIt()
    question:SetDeleteRoleKey(self.chosen.id)
    question:GetWindow():setModalState(false)
    question:GetWindow():subscribeEvent("DestructionStarted", function()
        if SelectRoleDialog.instance then self.window:setEnabled(true) end
    end)
    self.window:setEnabled(false)
end

function SelectRoleDialog:enterWorld()
    local game = GetGameApplication()
    game:BeginDrawServantIntro()
    game:SetShowLoginBar(true)
    GetNetConnection():send(kestal.gsp.CEnterWorld(self.chosen.id, game:GetMaxDisplayPlayerNum()))
    SelectRoleDialog.DestroyDialog()
end

-- An answer leads on by itself, and may find the player on another screen than the one that has asked. After a deletion
-- the rest of the list follows.
local ROLE_CREATED, ROLE_DELETED = 0xC0004, 0xC0029
local handlers = ZVOR.CProtocolLuaFunManager:GetInstance()

handlers:RegisterProtocolScriptHandler(ROLE_CREATED, function()
    SelectRoleDialog.DestroyDialog()
    return true
end)

handlers:RegisterProtocolScriptHandler(ROLE_DELETED, function()
    CFreePetWiteCodeDlg:OnExit()
    SelectRoleDialog.DestroyDialog()
    require "ui.createroledialog".DestroyDialog()
end)

return SelectRoleDialog
