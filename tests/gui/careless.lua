-- Handlers and drawing functions that do careless things to the windows around them, in any event and in any container.
-- `types`, `events`, `tells`, `fill(window)`, `drawAfter(window, f)`, `playFrame()` and `touch(x, y)` come from the test.

local windows = CEGUI.WindowManager:getSingleton()
local sheet = CEGUI.System:getSingleton():getGUISheet()
local random = math.random

local containers = {
    "DefaultWindow", "HorizontalLayoutContainer", "VerticalLayoutContainer", "GridLayoutContainer",
    "TaharezLook/ScrollablePane", "TaharezLook/TabControl", "TaharezLook/FrameWindow", "Menus/ItemListbox",
    "Menus/Menubar", "Menus/PopupMenu",
}

local function oneOf(list) return list[random(#list)] end
local function maybe() return random(2) == 1 end
local function length() return CEGUI.UDim(random(0, 1), random(-20, 200)) end

local scene -- its windows, of which any may be gone

local function newWindow()
    local window = windows:createWindow(oneOf(random(3) > 1 and containers or types))
    scene[#scene + 1] = window
    return window
end

local deeds = {
    function(window, other) other:addChild(window) end,
    function(window, other) other:addChild(window) end,
    function(window, other) CEGUI.toTabControl(other):addTab(window) end,
    function(window) window:addChild(newWindow()) end,
    function(window) window:getParent():removeChild(window) end,
    function(window) windows:destroyWindow(window) end,
    function(window) if window:getParent() ~= sheet then windows:destroyWindow(window:getParent()) end end,
    function(window) window:cleanupNonAutoChildren() end,
    function(window) window:moveToFront() end,
    function(window) window:moveToBack() end,
    function(window, other) window:moveInFront(other) end,
    function(window) window:setAlwaysOnTop(maybe()) end,
    function(window) window:setTopMost(maybe()) end,
    function(window) window:setName("name" .. random(9)) end,
    function(window) window:setUsingAutoRenderingSurface(maybe()) end,
    function(window) window:setUsingAutoRenderingSurface(maybe()) end,
    function(window) window:setVisible(maybe()) end,
    function(window) window:setEnabled(maybe()) end,
    function(window) window:setModalState(maybe()) end,
    function(window) window:setText("text" .. random(9)) end,
    function(window) window:setSize(CEGUI.USize(length(), length())) end,
    function(window) window:setPosition(CEGUI.UVector2(length(), length())) end,
    function(window) window:setMargin(CEGUI.UBox(CEGUI.UDim(0, random(9)))) end,
    function(window) window:activate() end,
    function(window) window:cleanupAllEvent() end,
    function(window) fill(window) end,
}

--- In a single game, for whoever looks for the mistake.
local function tell(...)
    if tells then io.stderr:write(table.concat({ ... }, " "), "\n") end
end

local function nameOf(window)
    local lives, name = pcall(window.getName, window)
    return lives and window:getType() .. " " .. name or "gone"
end

local function beCareless()
    local deed, window, other = oneOf(deeds), oneOf(scene), oneOf(scene)
    tell("line", debug.getinfo(deed, "S").linedefined, nameOf(window), nameOf(other))
    pcall(deed, window, other)
end

--- Does something once, or whenever it is called.
local function newHandler(place)
    local times = maybe() and 1 or random(8)
    return function()
        if times == 0 then return end
        times = times - 1
        tell("in", place)
        for _ = 1, random(2) do beCareless() end
    end
end

function playCarelessly(seed)
    math.randomseed(seed)
    scene = {}
    for _ = 1, random(4, 9) do
        local window = newWindow()
        window:setSize(CEGUI.USize(length(), length()))
        window:setUsingAutoRenderingSurface(random(3) == 1)
        if maybe() or not pcall(window.addChild, oneOf(scene), window) then pcall(sheet.addChild, sheet, window) end
    end
    for _ = 1, random(12) do
        local window, event = oneOf(scene), oneOf(events)
        pcall(window.subscribeEvent, window, event, newHandler(event .. " of " .. nameOf(window)))
    end
    for _ = 1, random(0, 2) do pcall(drawAfter, oneOf(scene), newHandler("a drawing")) end
    local queue = CEGUI.GlobalEventSet:getSingleton():subscribeEvent(
        "RenderingSurface/RenderQueue" .. (maybe() and "Started" or "Ended"), newHandler("a queue"))
    if random(4) > 1 then queue:disconnect() end

    for _ = 1, random(4, 12) do
        beCareless()
        if maybe() then playFrame() end
        if random(4) == 1 then touch(random(320), random(240)) end
    end
    playFrame()
    queue:disconnect()
    for _, window in ipairs(scene) do pcall(windows.destroyWindow, windows, window) end
    playFrame()
end
