-- What the screens about roles share.
local Roles = {}

Roles.MOST = 4

-- The account's roles, as a Lua list.
function Roles.all()
    local roles, list = {}, GetLoginManager():GetRoleList()
    for index = 1, list:size() do
        local role = list[index - 1]
        roles[index] = { id = role.roleid, name = role.rolename, level = role.level, school = Roles.school(role.school) }
    end
    return roles
end

function Roles.school(id)
    return kestal.gsp.role.GetSchoolInfoTableInstance():getRecorder(id)
end

function Roles.describe(role)
    return string.format("Level %d · %s", role.level, role.school.name)
end

return Roles
