-- The quests at the right edge, and those on offer below them. A tap on one walks to where it goes on.
local Hud, Offer = require "hud.hud", require "quests.offer"
local List = require "ui.dialog".define("tasktracing.layout", "TaskTracingDialog")

local ENTRIES, READY = 3, 3
local WAY_TO_NPC = '<T t="Speak to "></T><G t="%s" npcid="%d" c="FF7CE08A"></G>'
local tables = kestal.gsp

local function aimOf(id)
    local received = GetTaskManager():GetReceiveQuest(id)
    if received then
        local row = tables.specialquest.GetCSpecialQuestConfigTableInstance():getRecorder(id)
        return row.tracdiscribe:format(received.sumnum)
    end
    local mission = tables.task.GetCMainMissionInfoTableInstance():getRecorder(id)
    if GetTaskManager():GetQuestState(id) ~= READY then return mission.TaskInfoTraceListA end
    local npc = tables.npc.GetCNPCConfigTableInstance():getRecorder(mission.ActiveInfoNpcID)
    return WAY_TO_NPC:format(npc.name, npc.id)
end

local function entries()
    local tasks, found = GetTaskManager(), {}
    local traced, offered, onOffer = std.vector_int_(), std.vector_int_(), {}
    tasks:GetTraceQuestListForLua(traced, std.vector_kestal__gsp__task__TrackedQuest_())
    tasks:GetAcceptableQuestListForLua(offered)
    for index = 0, traced:size() - 1 do
        table.insert(found, { name = tasks:GetQuestName(traced[index]), aim = aimOf(traced[index]) })
    end
    for index = 0, offered:size() - 1 do
        local offer = tables.task.GetCAcceptableTaskTableInstance():getRecorder(offered[index])
        table.insert(found, { name = offer.name, aim = offer.aim })
        onOffer[offered[index]] = true
    end
    return found, onOffer
end

function List:aim(place)
    return CEGUI.toRichEditbox(self:child("entry" .. place .. "/aim"))
end

function List:onCreate()
    self.window:setAlwaysOnBottom(true)
    for place = 1, ENTRIES do
        self:onClick("entry" .. place, function() self:aim(place):OnFirstGotoLinkClick() end)
    end
end

function List:refresh()
    local all, onOffer = entries()
    Offer.closeUnless(onOffer)
    for place = 1, ENTRIES do
        local entry, aim = all[place], self:aim(place)
        self:child("entry" .. place):setVisible(entry ~= nil)
        if entry then
            self:setText("entry" .. place .. "/name", entry.name)
            aim:Clear()
            if entry.aim ~= "" then aim:AppendParseText(entry.aim) end
            aim:Refresh()
        end
    end
end

local watched

local function refresh()
    local tasks = GetTaskManager()
    if not (tasks and Hud.instance) then return end
    if watched ~= tasks then
        watched = tasks
        tasks.EventUpdateLastQuest:InsertScriptFunctor(function() refresh() end)
    end
    List.getInstance():refresh()
end

local function showing(shown)
    return function()
        if List.instance then List.instance.window:setVisible(shown) end
    end
end

CTaskTracingDialog, CTaskDialog = CTaskTracingDialog or {}, CTaskDialog or {}
CTaskTracingDialog.InitTaskList, CTaskTracingDialog.getSingletonDialog = refresh, refresh
CTaskTracingDialog.trySetVisibleTrue, CTaskTracingDialog.trySetVisibleFalse = showing(true), showing(false)
CTaskDialog.UpdateAcceptableTaskList = refresh

-- The reminder of quests on offer was tapped.
function CTaskDialog.OpenAcceptQuest()
    local offered = std.vector_int_()
    GetTaskManager():GetAcceptableQuestListForLua(offered)
    if offered:size() > 0 then Offer.open(offered[0]) end
end

Hud.onStart(refresh)
Hud.hideInBattles(List)
