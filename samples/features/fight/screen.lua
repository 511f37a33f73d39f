-- The round at the top of a battle; while commands are given also the seconds that are left, and the way to the bag.
local Screen = require "ui.dialog".define("battlescreen.layout", "BattleScreen")

local CLOCK, FADING = "BattleScreen/clock", "BattleScreen/fading"

-- The client hides all windows while an item waits for its target. But their bars tell who needs it.
local function awaitTarget()
    if GetGameOperateState():IsBattleOperateState() then GetGameUIManager():SetGameUIVisible(true) end
    Screen.refreshHint()
end

local function openBag()
    local isNew = not CBattleBagDialog:GetSingleton()
    local bag = CBattleBagDialog:GetSingletonDialog()
    if isNew then bag:GetWindow():subscribeEvent("Hidden", awaitTarget) end
    bag:UpdateItemCellState(not GetBattleManager():IsMainPetOperate())
    bag:SetVisible(true)
end

-- Lives as long as the window that it moves.
local function animate(window, name, seconds)
    local animations = CEGUI.AnimationManager:getSingleton()
    local animation = animations:createAnimation(name)
    animation:setDuration(seconds)
    local instance = animations:instantiateAnimation(animation)
    instance:setTargetWindow(window)
    window:subscribeEvent("DestructionStarted", function() animations:destroyAnimation(name) end)
    return instance, animation
end

-- An empty animation of one second, so that no script runs in the frames between.
local function makeClock(window, onSecond)
    window:subscribeEvent("AnimationLooped", onSecond)
    return (animate(window, CLOCK, 1))
end

local function makeFading(window)
    local fading, animation = animate(window, FADING, 1.5)
    animation:setReplayMode(CEGUI.Animation.RM_Once)
    local alpha = animation:createAffector("Alpha", "float")
    alpha:createKeyFrame(0, "1")
    alpha:createKeyFrame(1, "1")
    alpha:createKeyFrame(1.5, "0")
    return fading
end

function Screen:onCreate()
    self.window:setAlwaysOnBottom(true)
    self:setText("round", "Battle!")
    self.turn = ""
    self:onClick("items", openBag)
    self.fading = makeFading(self:child("damage"))
    self.clock = makeClock(self.window, function() self:count(self.seconds - 1) end)
end

function Screen:count(seconds)
    self.seconds = seconds
    self:setText("seconds", tostring(seconds))
    Screen.refreshHint() -- a tap on the ground takes an item back, and nothing else tells of it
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
    BattleAutoFightDlg.showCommands()
end

-- `change` is what a skill has done to all that it has hit.
function Screen.showDamage(change)
    if not Screen.instance then return end
    Screen.instance:setText("damage", ("%d damage!"):format(-change))
    Screen.instance.fading:start()
end

function Screen.refreshHint()
    if not Screen.instance then return end
    local cursor = GetGameOperateState():GetGameCursorType()
    local needsTarget = cursor == eCursorBattleItem or cursor == eCursorBattleSkill
    Screen.instance:setText("hint", needsTarget and "Tap whom it is for." or Screen.instance.turn)
end

function Screen.hint(words)
    if not Screen.instance then return end
    Screen.instance.turn = words
    Screen.refreshHint()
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

-- They are hidden while a skill waits for its target, which the bag would cover.
function Screen.showButtons(shown)
    if not Screen.instance then return end
    local bag = CBattleBagDialog:GetSingleton()
    if bag and not shown then bag:SetVisible(false) end
    Screen.instance:child("items"):setVisible(shown)
    Screen.refreshHint()
end

return Screen
