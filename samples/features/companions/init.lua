-- The companions that the role has met. The server's messages come here, and this fills the client's own store.
local Services = require "npc.services"
local xiake = kestal.gsp.xiake

local TAVERN, CATALOGUE, STUDY, HUNTER = 9121, 9122, 9123, 106
local MOST_IN_BATTLE = 4
local GOES_INTO_BATTLE = "9999" -- among a companion's values, when the player enters the world
local function nothing() end
local function window(name) return CEGUI.WindowManager:getSingleton():getWindow(name) end

XiakeMng = XiakeMng or { OnLevelUp = nothing }
XiakeMng.RefreshSkillInfo, XiakeMng.UpgradeSkillPreview = nothing, nothing

-- `number` is one of the tavern's three tables.
function XiakeMng.ProcessSOpenXiakeJiuguan(number, secondsUntilFree)
    local tavern = CXiaKeJiuGuanDlg:GetSingleton()
    if tavern then tavern:setIsUseMoney(true, number - 1) end
    GetXiaKeJiuGuanManager():setCountDown(secondsUntilFree, number - 1)
    GetXiaKeJiuGuanManager():setCountDownEnable(true, number - 1)
end

-- The ids of those who go into battle, as a Lua list, but for that one.
local function battleOrderWithout(id)
    local ids, order = {}, GetXiaKeDataManager():GetBattleOrder()
    for index = 0, order:size() - 1 do
        if order[index] ~= id then table.insert(ids, order[index]) end
    end
    return ids
end

local function setBattleOrder(ids)
    local order = std.vector_int_()
    for place = 1, math.min(#ids, MOST_IN_BATTLE) do order:push_back(ids[place]) end
    GetXiaKeDataManager():RefreshBattleOrder(order)
end

-- In the sample game a companion's key is its row. Values that come while it practises are the practice's result.
local isPractising = false
function XiakeMng.RefreshXiake(message)
    local store, info = GetXiaKeDataManager(), stXiakeInfo()
    info.xiakeid = message.xiakekey
    for attribute, value in pairs(message.datas) do info.datas[tonumber(attribute)] = value end
    if isPractising then
        isPractising = false
        return store:RefreshXiuxingResult(info)
    end
    store:AddXiaKe(info.xiakeid)
    store:RefreshXiakeInfo(info)
    if message.datas[GOES_INTO_BATTLE] then
        local ids = battleOrderWithout(info.xiakeid)
        table.insert(ids, info.xiakeid)
        setBattleOrder(ids)
    end

    local tavern = CXiaKeJiuGuanDlg:GetSingleton()
    if not tavern then return end
    local row = kestal.gsp.npc.GetCXiakexinxiTableInstance():getRecorder(info.xiakeid)
    tavern:setXiaKeId(info.xiakeid)
    tavern:setStar(row.color + 3)
    window("quackdirecternew/skillinfo/skillname"):setText(row.kinddes)
    window("quackdirecternew/skillinfo/skilltext"):setText("Joins you from now on.")
end

-- Subscribes to the window of that name, unless this one has been subscribed to.
local wired = {}
require "hud.hud".onStart(function() wired = {} end) -- windows that go with the world tell nobody

local function onceFor(name, event, handler)
    local target = window(name)
    if not target or wired[name] then return end
    wired[name] = true
    target:subscribeEvent("DestructionStarted", function() wired[name] = nil end)
    target:subscribeEvent(event, function() handler(target) end)
end

local function sendToFront(button)
    local dialog, id = CDaxiaBattleOrderDlg:GetSingleton(), button:getID()
    local ids = battleOrderWithout(id)
    table.insert(ids, 1, id)
    dialog:Fly(0, window("QuackMemberSort/Back/Member/Light"), window("QuackMemberSort/Back/Team1/Head"), id, 300)
    dialog:FlyCallBack(1, id)
    setBattleOrder(ids)
    GetGameUIManager():AddMessageTip("Tap above who shall rest.")
end

local function letRest(head)
    local ids = battleOrderWithout(0)
    table.remove(ids, head:getID())
    setBattleOrder(ids)
    CDaxiaBattleOrderDlg:GetSingleton():SendNewXiakeList()
end

local function wireBattleOrder()
    onceFor("QuackMemberSort/Back/btn", "MouseClick", sendToFront)
    for place = 1, MOST_IN_BATTLE do onceFor("QuackMemberSort/Back/Team" .. place .. "/Head", "MouseClick", letRest) end
end

local function practise()
    local study = CDaxiaStudyDlg:GetSingleton()
    isPractising = true
    GetNetConnection():send(xiake.CSendXiakePracticeType(study:GetXiake(), study:GetPracticeType()))
end

Services.add(TAVERN, function()
    CDaXiaLuMainframe:GetSingletonDialogAndShowIt()
    window("Lable/button"):setText("Tavern")
    window("Lable/button1"):hide()
    window("Lable/button2"):setPosition(window("Lable/button1"):getPosition())
    window("Lable/button2"):setText("Order")
    onceFor("Lable/button2", "Clicked", wireBattleOrder)
    CXiaKeJiuGuanDlg:GetSingletonDialogAndShowIt()
end)

Services.add(CATALOGUE, function()
    CDaXiaLuDlg:GetSingletonDialogAndShowIt():ShowTaskIntro('<T t="Hunter Gao of the hills"></T><B></B><T t="has met this hero."></T>')
    window("QuackDirecter/Go"):setID(HUNTER)
    onceFor("QuackDirecter/Go", "Clicked", function() CDaXiaLuDlg:OnExit() end) -- it would cover the walk
end)

Services.add(STUDY, function()
    if GetXiaKeDataManager():GetXiakeList():size() == 0 then return "<T t='You have met nobody yet.'></T><B></B><T t='Try the tavern.'></T>" end
    -- Ready behind the list, which shows it.
    CDaxiaStudyDlg:GetSingletonDialog():SetVisible(false)
    onceFor("QuackDirecterInfomation/Right/ButtonBack/OK", "Clicked", practise)
    CMyRiverLakeDlg:GetSingletonDialogAndShowIt()
end)
