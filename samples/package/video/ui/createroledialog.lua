-- A school and a name for a new role. The client closes this and enters the world when the server has made the role.
local Messages, Roles = require "messages", require "ui.roles"

local CreateRoleDialog = require "ui.dialog".define("createrole.layout", "CreateRole")

local SCHOOLS = { 11, 12, 13 }
local SHAPE = 1
local CREATE_ROLE = 0xC0003

function CreateRoleDialog:onCreate()
    self:offer("school", #SCHOOLS, SCHOOLS, 1,
               function(card, id) self:setText(card, Roles.school(id).name) end,
               function(id) self:present(Roles.school(id)) end)
    self:onClick("create", self.create)
    -- A refused name can be tried again once it has changed.
    self:child("name"):subscribeEvent("TextChanged", function() self:child("create"):setEnabled(true) end)
    self:onClick("back", self.goBack)
end

function CreateRoleDialog:present(school)
    self.school = school.id
    self:setText("emblem", school.schoolicon)
    self:setText("schoolName", school.name)
    self:setText("schoolAbout", school.describe)
end

function CreateRoleDialog:create()
    local role = Messages.fields()
    role:marshal_wstring(self:child("name"):getText()):marshal_int32(self.school):marshal_int32(SHAPE)
    Messages.send(CREATE_ROLE, role)
    self:child("create"):setEnabled(false)
end

function CreateRoleDialog:goBack()
    CreateRoleDialog.DestroyDialog()
    if #Roles.all() > 0 then
        require "ui.selectroledialog".getInstanceAndShow()
    else
        GetGameApplication():ExitGame(eExitToLoginTypeLogout)
    end
end

return CreateRoleDialog
