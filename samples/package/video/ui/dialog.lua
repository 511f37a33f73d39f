-- The base of the scripts' dialogs. Each exists at most once, and ends with its window, whoever destroys that.
--
--     local Shop = Dialog.define("shop.layout", "Shop")
--     function Shop:onCreate() self:onClick("buy", function() ... end) end
--     Shop.getInstanceAndShow()
local Dialog = {}

local function windows()
    return CEGUI.WindowManager:getSingleton()
end

-- `root` is the name that the names of the layout's windows begin with.
function Dialog.define(layout, root)
    local class = setmetatable({ root = root }, { __index = Dialog })

    function class.getInstance()
        local window = not class.instance and windows():loadWindowLayout(layout)
        if window then
            class.instance = setmetatable({ window = window }, { __index = class })
            window:subscribeEvent("DestructionStarted", function() class.instance = nil end)
            GetGameUIManager():AddWndToRootWindow(window)
            window:setModalState(window:isModalAfterShow())
            class.instance:onCreate()
        end
        return class.instance
    end

    function class.getInstanceAndShow()
        local dialog = class.getInstance()
        if dialog then dialog.window:show() end
        return dialog
    end

    function class.DestroyDialog()
        if class.instance then windows():destroyWindow(class.instance.window) end
    end

    return class
end

function Dialog:onCreate() end

function Dialog:child(name)
    return assert(windows():getWindow(self.root .. "/" .. name), "the layout lacks " .. self.root .. "/" .. name)
end

-- Shows the text as it is, whatever tags a player has put into it.
function Dialog:setText(name, text)
    self:child(name):setText(EscapeMarkup(text))
end

function Dialog:onClick(name, handler)
    self:child(name):subscribeEvent("Clicked", function() handler(self) end)
end

-- Gives each entry one of the cards `name`1 to `name``count`, of which the player chooses one, and hides the others.
-- fill(card's name, entry) writes a card; choose(entry) is told of every choice, first of the one at `first`.
function Dialog:offer(name, count, entries, first, fill, choose)
    for index = 1, count do
        local card, entry = self:child(name .. index), entries[index]
        card:setVisible(entry ~= nil)
        if entry then
            fill(name .. index, entry)
            card:subscribeEvent("SelectStateChanged", function()
                if card:getProperty("Selected"):lower() == "true" then choose(entry) end
            end)
        end
    end
    self:child(name .. math.min(first, count)):setProperty("Selected", "True")
end

return Dialog
