-- The round at the top of a battle; while commands are given also the seconds that are left, and the way to the bag.
local Screen = require "ui.dialog".define("battlescreen.layout", "BattleScreen")

local CLOCK = "BattleScreen/clock"

local function openBag()
    local bag = CBattleBagDialog:GetSingletonDialog()
    bag:UpdateItemCellState(not GetBattleManager():IsMainPetOperate())
    bag:SetVisible(true)
end

-- An empty animation of one second, so that no script runs in the frames between.
local function makeClock(window, onSecond)
    local animations = CEGUI.AnimationManager:getSingleton()
    local second = animations:createAnimation(CLOCK)
    second:setDuration(1)
    local clock = animations:instantiateAnimation(second)
    clock:setTargetWindow(window)
    window:subscribeEvent("AnimationLooped", onSecond)
    window:subscribeEvent("DestructionStarted", function() animations:destroyAnimation(CLOCK) end)
    return clock
end

function Screen:onCreate()
    self.window:setAlwaysOnBottom(true)
    self:setText("round", "Battle!")
    self:onClick("items", openBag)
    self.clock = makeClock(self.window, function() self:count(self.seconds - 1) end)
end

function Screen:count(seconds)
    self.seconds = seconds
    self:setText("seconds", tostring(seconds))
    if seconds <= 0 then self.clock:stop() end
end

-- Once the commands are given, each frame brings a time below 0.
function Screen.setTime(seconds)
    local self = Screen.instance
    if not self or (seconds < 0 and not self.seconds) then return end
    if seconds >= 0 then
        self.clock:start()
        return self:count(seconds)
    end
    self.seconds = nil
    self.clock:stop()
    Screen.showTurn(false)
end

function Screen.hint(words)
    if Screen.instance then Screen.instance:setText("hint", words) end
end

function Screen.showTurn(shown)
    if not Screen.instance then return end
    Screen.instance:child("turn"):setVisible(shown)
    Screen.hint "Your move: tap a foe, or choose below."
end

function Screen.beginRound(round)
    if not Screen.instance then return end
    Screen.instance:setText("round", "Round " .. round)
    Screen.showTurn(not GetBattleManager():IsAutoOperate() and not GetBattleManager():isOnBattleWatch())
end

function Screen.showButtons(shown)
    if Screen.instance then Screen.instance:child("items"):setVisible(shown) end
end

return Screen
