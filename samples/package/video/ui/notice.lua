-- A line at the top of the screen that goes away by itself.
local Notice = require "ui.dialog".define("notice.layout", "Notice")

local SECONDS = 4

function Notice:onCreate()
    self.window:setDieingState(true)
    self.window:subscribeEvent("DieTimeTick", function()
        if self.window:getDieTime() <= 0 then Notice.DestroyDialog() end
    end)
end

function Notice.show(text)
    local notice = Notice.getInstanceAndShow()
    notice:setText("text", text)
    notice.window:setDieTime(SECONDS)
end

-- For a text that must outlast the return to the login screen, which clears the screen in this very frame.
function Notice.showNextFrame(text)
    if not Notice.isWatching then
        Notice.isWatching = true
        GetGameUIManager():GetRootWindow():subscribeEvent("Updated", function()
            local due = Notice.due
            Notice.due = nil
            if due then Notice.show(due) end
        end)
    end
    Notice.due = text
end

return Notice
