-- A school and a name for a new role. The client closes this and enters the world when the server has made the role.
local Notice = require "ui.notice"
local Roles = require "ui.roles"

local CreateRoleDialog = require "ui.dialog".define("createrole.layout", "CreateRole")

local SCHOOLS = { 11, 12, 13 }
local SHAPE = 1
local CREATE_ROLE, CREATE_ROLE_ERROR = 0xC0003, 0xC0008
local NAME_TAKEN = 4
local BAD_NAME_TIP, NAME_TAKEN_TIP = 140403, 140404

local function onRefusal(message)
    local fields = GNET.OctetsStream()
    message:marshal(fields)
    Notice.show(VARQ_UTILS.GetTipsMsg(fields:unmarshal_int32() == NAME_TAKEN and NAME_TAKEN_TIP or BAD_NAME_TIP))
end

function CreateRoleDialog:onCreate()
    self:offer("school", #SCHOOLS, SCHOOLS, 1,
               function(card, id) self:setText(card, Roles.school(id).name) end,
               function(id) self:present(Roles.school(id)) end)
    self:onClick("create", self.create)
    self:onClick("back", self.goBack)
    ZVOR.CProtocolLuaFunManager:GetInstance():RegisterProtocolScriptHandler(CREATE_ROLE_ERROR, onRefusal)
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
