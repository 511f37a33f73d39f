-- The tip that tells why a player is back at the login screen fades within moments. Its words stay until he logs in.
local REASON = "loginquicksimple/reason"
local root

local function keepWords(tip)
    local reason = CEGUI.WindowManager:getSingleton():getWindow(REASON)
    if reason then reason:setText(EscapeMarkup(tip:getRichEditbox():GenerateAllPureText())) end
end

local function watch()
    if root then return end
    root = GetGameUIManager():GetRootWindow()
    root:subscribeEvent("ChildAdded", function()
        local window = root:getChildAtIdx(root:getChildCount() - 1)
        if window:getType() ~= "TaharezLook/MessageTip" then return end
        local tip = tolua.cast(window, "gui::MessageTip")
        tip:subscribeEvent("TextChanged", function() keepWords(tip) end)
    end)
end

-- The client calls it before it shows that tip, and for the servers on the list that it has asked for their load.
function OnAuthError()
    watch()
    SelectServersDialog.noteProbe()
end
require "hud.hud".onStart(watch)
