-- The buttons at the bottom right of the main screen. Any feature's init.lua adds its own:
--
--     local Hud = require "hud.hud"
--     Hud.addButton { name = "bag", text = "Bag", glyph = "包", order = 10, onClick = function() ... end }
--
-- Its window is "Hud/<name>/button". The lowest order stands in the corner; a full row goes on above. One for a large
-- panel names its native dialog as `panel`: only one of these is open at a time.
local attempt = require "attempt"
local Hud = require "ui.dialog".define("hud.layout", "Hud")

local WIDTH, HEIGHT, PER_ROW, LAST = 72, 64, 7, 1000
local buttons, starters, started = {}, {}, {}

local function arrange()
    local place = 0
    for _, button in ipairs(buttons) do
        local window = Hud.windowOf(button.name)
        window:setVisible(not button.hidden)
        if not button.hidden then
            window:setPosition(CEGUI.UVector2(CEGUI.UDim(1, -WIDTH * (place % PER_ROW + 1)),
                                              CEGUI.UDim(1, -HEIGHT * (math.floor(place / PER_ROW) + 1))))
            place = place + 1
        end
    end
end

-- With `hidden = true` it waits for `showButton`, in each game anew.
function Hud.addButton(button)
    button.order, button.startsHidden = button.order or LAST + #buttons, button.hidden
    table.insert(buttons, button)
    table.sort(buttons, function(a, b) return a.order < b.order end)
end

function Hud.showButton(name, shown)
    for _, button in ipairs(buttons) do
        if button.name == name then button.hidden = not shown end
    end
    if Hud.instance then arrange() end
end

function Hud.closePanelsBut(name)
    for _, button in ipairs(buttons) do
        local panel = button.panel and button.name ~= name and button.panel:GetSingleton()
        if panel then panel:OnClose() end
    end
end

-- Nil outside the world.
function Hud.windowOf(name)
    return Hud.instance and Hud.instance:child(name .. "/button")
end

-- `start` is called whenever the main screen has opened; again, if it fails, when memory suffices for the rest of that.
function Hud.onStart(start)
    table.insert(starters, start)
end

ShowHide = ShowHide or {}

-- The client calls `ShowHide[moment]`, of which several features may want to hear.
function Hud.on(moment, action)
    local earlier = ShowHide[moment]
    ShowHide[moment] = function(...)
        if earlier then earlier(...) end
        attempt(action)
    end
end

-- For a dialog of the main screen: it gives way to battles, and one that opens during a battle waits for its end.
function Hud.hideInBattles(dialog)
    local inBattle = false
    function dialog.getInstanceAndShow()
        local self = dialog.getInstance()
        if self then self.window:setVisible(not inBattle) end
        return self
    end
    local function follow(begins)
        return function()
            inBattle = begins
            if dialog.instance then dialog.getInstanceAndShow() end
        end
    end
    Hud.on("EnterBattle", follow(true))
    Hud.on("EndBattle", follow(false))
    Hud.onStart(follow(false)) -- the last game may have been left during a battle
end

function Hud:onCreate()
    started = {}
    for _, button in ipairs(buttons) do
        local name = button.name .. "/button"
        local window = CEGUI.WindowManager:getSingleton():loadWindowLayout(
            "hudbutton.layout", "Hud/" .. button.name .. "/")
        if not window then return Hud.DestroyDialog() end -- memory is short: see Hud.start
        self.window:addChildWindow(window)
        self:setText(name .. "/glyph", button.glyph or "")
        self:setText(name .. "/text", button.text)
        self:onClick(name, function()
            if button.panel then Hud.closePanelsBut(button.name) end
            button.onClick()
        end)
    end
    self.window:subscribeEvent("DestructionStarted", function()
        for _, button in ipairs(buttons) do button.hidden = button.startsHidden end
    end)
    self.window:setAlwaysOnBottom(true)
    arrange()
end

function Hud.start()
    if not Hud.getInstanceAndShow() then return end -- the client calls again when there is memory for it
    for _, start in ipairs(starters) do started[start] = started[start] or attempt(start) end
end

return Hud
