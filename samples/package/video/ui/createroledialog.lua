-- A school and a name for a new role. The client closes this and enters the world when the server has made the role.
local Roles = require "ui.roles"

local CreateRoleDialog = require "ui.dialog".define("createrole.layout", "CreateRole")

local SCHOOLS = { 11, 12, 13 }
local SHAPE = 1
local CREATE_ROLE = 0xC0003

function CreateRoleDialog:onCreate()
    self:offer("school", #SCHOOLS, SCHOOLS, 1,
               function(card, id) self:setText(card, Roles.school(id).name) end,
               function(id) self:present(Roles.school(id)) end)
    self:onClick("create", self.create)
    self:onClick("back", self.goBack)
end

function CreateRoleDialog:present(school)
    self.school = school.id
    self:setText("emblem", school.schoolicon)
    self:setText("schoolName", school.name)
    self:setText("schoolAbout", school.describe)
end

-- The request has no class, so it is written here: its type, and its fields as one byte string.
function CreateRoleDialog:create()
    local fields, frame = GNET.OctetsStream(), GNET.OctetsStream()
    fields:marshal_wstring(self:child("name"):getText()):marshal_int32(self.school):marshal_int32(SHAPE)
    frame:compact_uint32(CREATE_ROLE):marshal_octets(fields)
    GetNetConnection():luasend(frame)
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
