-- A short battle that plays without the server; the herald shows it.
local Demonstration = {}

local HERO, FOX, WOLF, BOAR = 1, 6, 15, 16
local CAST, OUTCOME = 1, 4

local function filled(record, values)
    for field, value in pairs(values) do record[field] = value end
    return record
end

local function fighter(index, kind, id, shape, name)
    return filled(stBattlerData(), { iBattleID = index, eBattlerType = kind, BattlerDataID = id, iShapeID = shape,
        strName = name, MaxHp = 300, Hp = 300, UpLimitHp = kind == eBattlerCreeps and 8 or 300 })
end

local function blow(target, damage, bits)
    return { TargetID = target, HPChange = -damage, eTargetResult = eBattleResultHPChange + (bits or 0) }
end

local function turn(attacker, operation, ...)
    local demo = stBattleDemoScript()
    filled(demo.stMagicCasting, { AttackerID = attacker, eBattleOperate = operation })
    for _, result in ipairs { ... } do demo.listResult:push_back(filled(stBattleDemoResult(), result)) end
    return demo
end

-- Attacks play by themselves; for all else the script chooses the magic.
local function beginMagic()
    local demo = Demonstration.show:GetCurrentDemo()
    Demonstration.magic = CBattleNormalMagic()
    Demonstration.magic:SetMagicInfo(demo.stMagicCasting.eBattleOperate == eSkillOperate and CAST or OUTCOME)
    GetBattleMagicControl():SetTargetEffect("ani/battler/burst")
    GetBattleMagicControl():BeginMagic(Demonstration.magic, demo)
end

-- What only a real battle hides by itself: the portraits, and the cards that offer better equipment.
local function showPanels(shown)
    local root = GetGameUIManager():GetRootWindow()
    for index = 0, root:getChildCount() - 1 do
        local window = root:getChildAtIdx(index)
        if window:getName():find("UserPeticon$") or window:getName():find("equipchangecard$") then window:setVisible(shown) end
    end
end

function Demonstration.play()
    local show = CBattleDemoShow()
    Demonstration.show = show
    show.mapId = 1002
    show.EventMagicWanted:InsertScriptFunctor(beginMagic)
    show.EventEnded:InsertScriptFunctor(function()
        GetGameStateManager():setGameState(eGameStateRunning)
        showPanels(true)
        ShowHide.EndBattle()
    end)

    show:AddTempBattlerData(fighter(HERO, eBattlerCharacter, 0, 1, "Wanderer"))
    show:AddTempBattlerData(fighter(FOX, eBattlerPet, 201, 0, ""))
    show:AddTempBattlerData(fighter(WOLF, eBattlerCreeps, 301, 0, ""))
    show:AddTempBattlerData(fighter(BOAR, eBattlerCreeps, 302, 0, ""))

    local opening = filled(stRoundStartData(), { environmentid = 1 })
    opening:AddAIAction(WOLF, 9001)
    show:PushRoundStartData(1, opening)
    show:PushDemoAIScript(1, filled(stBattleAIAction(), { ExecuteTime = -1, BattlerID = HERO, AIActionID = 9002 }))
    show:PushDemoScript(1, turn(HERO, eAttackOperate, blow(WOLF, 186, eBattleResultCritic)))
    show:PushDemoScript(1, turn(WOLF, eAttackOperate, { TargetID = FOX, eTargetResult = eBattleResultDodge }))
    show:PushDemoScript(1, turn(BOAR, eAttackOperate, blow(HERO, 47, eBattleResultDefence)))

    show:PushRoundStartData(2, stRoundStartData())
    show:PushDemoScript(2, turn(HERO, eSkillOperate, blow(WOLF, 114, eBattleResultFlyOut), blow(BOAR, 300, eBattleResultDeath)))
    show:AddEndAIAction(HERO, 9003)

    GetGameUIManager():CloseDialogBeforeBattle()
    showPanels(false)
    ShowHide.EnterBattle()
    GetGameApplication():EnterBattleDemo()
    show:InitBattler()
end

return Demonstration
