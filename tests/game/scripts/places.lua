-- Calls the methods of all widgets and their items with objects of the right type in the wrong place, and with indices
-- that lead nowhere. After each call the client draws, is tapped, and loses the objects. It must survive.
-- `calling(name)`, `drawAndTap()`, `windowTypes` and `bindings` (tests/game/fixture/bindings.lua) come from the test.

local windows = CEGUI.WindowManager:getSingleton()
local sheet = CEGUI.System:getSingleton():getGUISheet()
local registry = debug.getregistry()
local makers, gone = bindings.makers, bindings.gone
local places = { calls = 0, answered = 0 }

local function isA(object, class)
    return (pcall(tolua.cast, object, class))
end

-- Scenes ---------------------------------------------------------------------------------------------------------------

local classes, known = {}, {} -- those of the windows that have a look, without those that others derive from
for _, windowType in ipairs(windowTypes) do
    if not windowType:find("^CEGUI/") then
        local window = windows:createWindow(windowType)
        for _, name in ipairs(bindings.classNames) do pcall(tolua.cast, window, name) end
        local class = getmetatable(window)
        if not known[class] then classes[#classes + 1] = registry[class] end
        while class do
            known[class] = true
            class = getmetatable(class)
        end
        windows:destroyWindow(window)
    end
end

--- Puts something into a list, and answers it.
local function fill(widget)
    local row, branch, width = CEGUI.createListboxTextItem("Row"), CEGUI.createTreeItem("Branch"), CEGUI.UDim(0, 60)
    if isA(widget, "CEGUI::MultiColumnList") then
        widget:addColumn("A", 1, width)
        widget:addColumn("B", 2, width)
        widget:addRow(row, 1)
        return { row }
    elseif isA(widget, "CEGUI::Listbox") or isA(widget, "CEGUI::Combobox") then
        widget:addItem(row)
        return { row }
    elseif isA(widget, "CEGUI::Tree") then
        local leaf = CEGUI.createTreeItem("Leaf")
        branch:addItem(leaf)
        widget:addItem(branch)
        return { branch, leaf }
    elseif isA(widget, "CEGUI::ListHeader") then
        widget:addColumn("A", 1, width)
    elseif isA(widget, "CEGUI::ItemListBase") then
        local entry = makers[isA(widget, "CEGUI::MenuBase") and "CEGUI::MenuItem" or "CEGUI::ItemEntry"]()
        entry:setText("Entry")
        widget:addItem(entry)
    end
    return {}
end

local animations = CEGUI.AnimationManager:getSingleton()

--- An animation of that window that plays, and its parts, by their classes.
local function animate(window)
    local animation = animations:createAnimation("")
    local affector = animation:createAffector("Alpha", "float")
    animation:setDuration(1)
    local instance = animations:instantiateAnimation(animation)
    local parts = {
        ["CEGUI::Animation"] = animation,
        ["CEGUI::Affector"] = affector,
        ["CEGUI::KeyFrame"] = affector:createKeyFrame(0, "0.5"),
        ["CEGUI::AnimationInstance"] = instance,
    }
    affector:createKeyFrame(1, "1")
    instance:setTargetWindow(window)
    instance:start()
    return parts
end

local Scene = {}
Scene.__index = Scene

--- A widget of that class within another one, and a third beside them.
function Scene.new(class)
    local scene = setmetatable({ windows = {}, known = {} }, Scene)
    scene.around = scene:put(makers[class](), sheet)
    scene.widget = scene:put(makers[class](), scene.around)
    if not isA(scene.widget, class) then -- a full grid destroys what is added to it
        scene.around = scene:put(makers["CEGUI::Window"](), sheet)
        scene.widget = scene:put(makers[class](), scene.around)
    end
    scene.other = scene:put(makers[class](), sheet)
    scene.items, scene.otherItems = fill(scene.widget), fill(scene.other)
    return scene
end

function Scene:put(window, parent)
    self.windows[#self.windows + 1] = window
    pcall(window.setSize, window, CEGUI.USize(CEGUI.UDim(1, 0), CEGUI.UDim(1, 0)))
    if parent then pcall(parent.addChild, parent, window) end
    return window
end

function Scene:remove()
    for _, window in ipairs(self.windows) do pcall(windows.destroyWindow, windows, window) end
    while animations:getNumAnimations() > 0 do animations:destroyAnimation(animations:getAnimationAtIdx(0)) end
end

--- That part of an animation of the widget.
function Scene:animated(class)
    self.animation = self.animation or animate(self.widget)
    return self.animation[class]
end

--- The first automatic child of the widget.
function Scene:part()
    for index = 0, self.widget:getChildCount() - 1 do
        local child = self.widget:getChildAtIdx(index)
        if child:isAutoWindow() then return child end
    end
end

local plainValues = {
    number = { 1, 0, -1, 2, 2 ^ 31, 1e20 },
    string = { "x", "", "TaharezLook/Button" },
    boolean = { true, false },
}

--- What a script could pass for an argument of that kind. The first value is sound.
function Scene:values(kind)
    local values = plainValues[kind] or self.known[kind]
    if values then return values end
    values = {}
    if makers[kind] then
        values = { self:put(makers[kind]()), self:put(makers[kind](), self.widget), self:put(makers[kind](), self.other) }
        for _, window in ipairs { self.widget, self.around, self:part() or sheet, sheet, gone } do
            if window == gone or isA(window, kind) then values[#values + 1] = window end
        end
    elseif self:animated(kind) then
        local ended = animate(self.widget)
        values = { self:animated(kind), animate(self.other)[kind], ended[kind] }
        animations:destroyAnimation(ended["CEGUI::Animation"])
    elseif kind:find("Item$") then
        local own, others = self.items, self.otherItems
        for _, item in ipairs { CEGUI.createListboxTextItem("New"), CEGUI.createTreeItem("New"), own[1], own[2], others[1] } do
            if isA(item, kind) then values[#values + 1] = item end
        end
    else
        local class = registry[kind]
        for count = 0, 4 do
            local made, value = pcall(rawget(class, ".call"), class, unpack({ 1, 1, 1, 1 }, 1, count))
            if made then values[1] = value end
        end
    end
    self.known[kind] = values
    return values
end

-- Calls ----------------------------------------------------------------------------------------------------------------

local kinds = { "number", "string", "boolean", "CEGUI::Window", "CEGUI::ListboxItem", "CEGUI::TreeItem" }
local isKind = {}
for _, kind in ipairs(kinds) do isKind[kind] = true end

--- The kinds of arguments that a method takes, once for each of its overloads. `pick` takes its object from a scene.
local function signaturesOf(call, class, pick)
    local scene, found = Scene.new(class), {}
    local function attempt(signature, ...)
        local arguments = { pick(scene) }
        for position, kind in ipairs(signature) do arguments[position + 1] = scene:values(kind)[1] end
        for _, value in ipairs { ... } do arguments[#signature + 2] = value end
        local answered, message = pcall(call, unpack(arguments))
        if answered then
            scene:remove()
            scene = Scene.new(class)
        end
        return not answered and bindings.wanted(message)
    end
    local function search(signature)
        if not attempt(signature) then found[#found + 1] = { unpack(signature) } end
        local missing = attempt(signature, io.stdout)
        if not missing or #signature == 3 then return end
        local function append(kind)
            signature[#signature + 1] = kind
            search(signature)
            signature[#signature] = nil
        end
        if type(registry[missing]) == "table" and not isKind[missing] then append(missing) end
        for _, kind in ipairs(kinds) do append(kind) end
    end
    search {}
    scene:remove()
    return found
end

--- Lists {name, function} for all that an object answers to.
local function methodsOf(object)
    local methods, seen = {}, {}
    local class = getmetatable(object)
    while class and registry[class] ~= "tolua_commonclass" do
        for _, name in ipairs(bindings.functionsOf(class)) do
            if not seen[name] and not name:find("^%.") then
                seen[name] = true
                methods[#methods + 1] = { name, rawget(class, name) }
            end
        end
        class = getmetatable(class)
    end
    table.sort(methods, function(a, b) return a[1] < b[1] end)
    return methods
end

--- Draws, taps, and takes away what the object was given. Then asks it for all that it knows.
local function liveOn(arguments, getters)
    drawAndTap()
    for position = 2, #arguments do
        local window = arguments[position]
        if window ~= sheet and window ~= arguments[1] then pcall(windows.destroyWindow, windows, window) end
    end
    drawAndTap()
    for _, getter in ipairs(getters) do pcall(getter, arguments[1]) end
end

local signatures = {}

local function tryPlaces(name, call, class, pick, getters)
    calling(name)
    local isInherited = signatures[call]
    signatures[call] = isInherited or signaturesOf(call, class, pick)
    local scene = Scene.new(class)
    local function tryEach(signature, choice)
        local position = #choice + 1
        if position <= #signature then
            for index = 1, #scene:values(signature[position]) do
                choice[position] = index
                tryEach(signature, choice)
                choice[position] = nil
            end
            return
        end
        local arguments = { pick(scene) }
        for place, index in ipairs(choice) do arguments[place + 1] = scene:values(signature[place])[index] end
        places.calls = places.calls + 1
        local answered, message = pcall(call, unpack(arguments))
        if not answered and tostring(message):find("argument #") then return end -- nothing has happened
        places.answered = places.answered + 1
        liveOn(arguments, getters)
        scene:remove()
        scene = Scene.new(class)
    end
    for _, signature in ipairs(signatures[call]) do
        local takesObject = table.concat(signature, " "):find(":")
        if takesObject or not isInherited then tryEach(signature, {}) end
    end
    scene:remove()
end

local function walkObject(class, label, pick)
    local scene = Scene.new(class)
    local object = pick(scene)
    scene:remove()
    if not object then return end
    local methods, getters = methodsOf(object), {}
    for _, method in ipairs(methods) do
        if method[1]:find("^get") or method[1]:find("^is") then getters[#getters + 1] = method[2] end
    end
    for _, method in ipairs(methods) do
        if method[1] ~= "saveLayoutToFile" then
            tryPlaces(label .. ":" .. method[1], method[2], class, pick, getters)
        end
    end
end

--- Every `step`th widget class from the `first` one on, and the items of its lists.
function places.widgets(first, step)
    for index = first, #classes, step do
        local class = classes[index]
        walkObject(class, class, function(scene) return scene.widget end)
        for item = 1, 2 do
            walkObject(class, class .. " item " .. item, function(scene) return scene.items[item] end)
        end
    end
end

--- What the widgets stand on.
function places.library()
    local system = CEGUI.System:getSingleton()
    local context = system:getDefaultGUIContext()
    for _, object in ipairs {
        system, context, context:getMouseCursor(), system:getRenderer(), sheet:getGeometryBuffer(), windows,
        CEGUI.WindowFactoryManager:getSingleton(), animations,
    } do
        walkObject("CEGUI::Window", registry[getmetatable(object)], function() return object end)
    end
    for _, class in ipairs { "CEGUI::Animation", "CEGUI::Affector", "CEGUI::KeyFrame", "CEGUI::AnimationInstance" } do
        walkObject("CEGUI::Window", class, function(scene) return scene:animated(class) end)
    end
end

return places
