-- The round at the top of a battle; while commands are given also the seconds that are left, and the way to the bag.
local Screen = require "ui.dialog".define("battlescreen.layout", "BattleScreen")

local HINTS = { [eMainBattlerChar] = "Your move: tap a foe, or choose below.", [eMainBattlerPet] = "Now your pet's move." }

local function openBag()
    local bag = CBattleBagDialog:GetSingletonDialog()
    bag:UpdateItemCellState(not GetBattleManager():IsMainPetOperate())
    bag:SetVisible(true)
end

local function endTurn(self)
    self.who, self.shownSeconds = nil, nil
    self:child("turn"):hide()
end

local function tick(self)
    local battle = GetBattleManager()
    if battle:GetBattleState() > eBattleStateOperatePet or battle:IsAutoOperate() then return endTurn(self) end
    if not battle:IsInBattleOperate() then return end
    local who, seconds = battle:GetOperateMainBatterType(), math.max(math.ceil((self.deadline - GetServerTime()) / 1000), 0)
    if who ~= self.who then self:setText("hint", HINTS[who]) end
    if seconds ~= self.shownSeconds then self:setText("seconds", tostring(seconds)) end
    self.who, self.shownSeconds = who, seconds
end

function Screen:onCreate()
    self.deadline = 0
    self.window:setAlwaysOnBottom(true)
    self:setText("round", "Battle!")
    self:onClick("items", openBag)
    self:child("turn"):subscribeEvent("WindowUpdate", function() tick(self) end)
end

function Screen.setTime(seconds)
    local self = Screen.instance
    if not self then return end
    self.deadline = GetServerTime() + 1000 * seconds
    self:setText("seconds", tostring(seconds))
end

function Screen.resumeTurn()
    if Screen.instance and GetBattleManager():IsInBattleOperate() then Screen.instance:child("turn"):show() end
end

function Screen.beginRound(round)
    if not Screen.instance then return end
    Screen.instance:setText("round", "Round " .. round)
    local battle = GetBattleManager()
    Screen.instance:child("turn"):setVisible(not battle:IsAutoOperate() and not battle:isOnBattleWatch())
end

function Screen.showButtons(shown)
    if Screen.instance then Screen.instance:child("items"):setVisible(shown) end
end

return Screen
