-- The team's members at the left edge, and the window in which the leader manages them.
local Dialog = require "ui.dialog"
local Hud = require "hud.hud"

local PLACES = 5
local STATES = { [eTeamMemberAbsent] = ", away", [eTeamMemberFallline] = ", offline" }

local TeamList = Dialog.define("teamlist.layout", "TeamList")
local TeamDialog = Dialog.define("teamdialog.layout", "TeamDialog")

-- Shows a row for each member, and has `fill` write it.
local function showMembers(dialog, fill)
    for place = 1, PLACES do
        local row, member = "member" .. place, GetTeamManager():GetMember(place)
        dialog:child(row):setVisible(member ~= nil)
        if member then
            dialog:setText(row .. "/name", member.strName)
            fill(row, member, place)
        end
    end
end

function TeamList:onCreate()
    self.window:setAlwaysOnBottom(true)
    for place = 1, PLACES do self:onClick("member" .. place, TeamDialog.getInstanceAndShow) end
end

function TeamList:refresh()
    showMembers(self, function(row, member)
        self:setText(row .. "/level", tostring(member.level))
        self:child(row .. "/hp"):setProperty("CurrentProgress", tostring(member.HP / math.max(member.MaxHP, 1)))
    end)
end

-- Whoever goes lets the others move up, under a finger that taps twice.
local function askToExpel(place)
    local boxes, member = GetMessageManager(), GetTeamManager():GetMember(place)
    local id = member.id
    boxes:AddConfirmBox(eConfirmNormal, ("Send %s away?"):format(EscapeMarkup(member.strName)), function()
        boxes:CloseConfirmBox(eConfirmNormal)
        for now = 1, PLACES do
            local other = GetTeamManager():GetMember(now)
            if other and other.id == id then return GetTeamManager():RequestExpelMember(now - 1) end
        end
    end, nil, CMessageManager.HandleDefaultCancelEvent, CMessageManager)
end

function TeamDialog:onCreate()
    self:onClick("close", TeamDialog.DestroyDialog)
    self:onClick("quit", function() GetTeamManager():RequestQuitTeam() end)
    self:onClick("away", function() GetTeamManager():RequestAbsentReturnTeam(GetTeamManager():GetMemberSelf():IsNormal()) end)
    for place = 1, PLACES do
        self:onClick("member" .. place .. "/lead", function() GetTeamManager():RequestSetLeader(place - 1) end)
        self:onClick("member" .. place .. "/expel", function() askToExpel(place) end)
    end
    self:refresh()
end

function TeamDialog:refresh()
    local team = GetTeamManager()
    self:child("alone"):setVisible(not team:IsOnTeam())
    self:child("quit"):setEnabled(team:IsOnTeam())
    local leads = team:IsMyselfLeader()
    local follows = team:IsOnTeam() and not leads
    self:child("away"):setVisible(follows)
    if follows then self:setText("away", team:GetMemberSelf():IsNormal() and "Step away" or "Return") end
    showMembers(self, function(row, member, place)
        self:setText(row .. "/about", ("Level %d%s"):format(member.level, place == 1 and ", leader" or STATES[member.eMemberState] or ""))
        for _, button in ipairs { "/lead", "/expel" } do self:child(row .. button):setVisible(leads and place > 1) end
    end)
end

local function refresh()
    TeamList.getInstanceAndShow():refresh()
    if TeamDialog.instance then TeamDialog.instance:refresh() end
end

CTaskTracingDialog = CTaskTracingDialog or {}
CTaskTracingDialog.tryShowTeamPane, CTaskTracingDialog.tryRefreshTeamInfo = refresh, refresh

Hud.hideInBattles(TeamList)
Hud.on("EnterBattle", TeamDialog.DestroyDialog)

Hud.addButton { name = "team", text = "Team", glyph = "队", order = 60, onClick = TeamDialog.getInstanceAndShow }
