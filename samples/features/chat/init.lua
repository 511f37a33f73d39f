-- Lines of other players have no message class. The sample server writes them so: channel (32 bits), role (64), title
-- and camp (32 each), name and mark-up (wide texts), recruit kind (32).
local CHAT_LINE = 0xC1772

local function nothing() end
local function closeChat() CChatOutputDialog:OnExit() end

require "messages".on(CHAT_LINE, function(line)
    local chat = GetChatManager()
    if not chat then return end
    chat:AddMsgToPool(line:unmarshal_int32(), line:unmarshal_int64(), line:unmarshal_int32(), line:unmarshal_int32(),
                      line:unmarshal_wstring(), line:unmarshal_wstring(), line:unmarshal_int32())
end)

require "hud.hud".onStart(function()
    -- The strip opens on top of all. On a small screen large dialogs reach its corner, so it joins the main screen.
    local strip = CChatOutBoxOperatelDlg:GetSingleton():GetWindow()
    strip:setAlwaysOnTop(false)
    strip:setAlwaysOnBottom(true)
    if GetChatManager() then GetChatManager():AddMsgToNine("", "Tap here to chat.") end
    CEGUI.WindowManager:getSingleton():getWindow("ChatOutput/close"):subscribeEvent("Clicked", closeChat)
end)

-- It would cover the foes.
require "hud.hud".on("EnterBattle", closeChat)

-- The chat window has been hidden. It keeps its tab, and takes the insert panel with it.
function ShowHide.GetChatOutWndClosedSetChan()
    CInsetdialogDlg:OnExit()
    return -1
end

-- A horn is heard on the system board too, which masks no words itself.
function LuaAddTrumpetMsg(_, _, _, _, markup)
    GetGameUIManager():AddSystemBoard(GetChatManager():ShiedText(markup), false)
end

-- The tips of linked equipment are left to the scripts.
function ShowJewleryTips(_, item, x, y)
    CToolTipsDlg:GetSingletonDialog():RefreshItemTipsByBaseID(item, x, y)
end

VoiceSetting = { GetHideState = nothing }
Voice = { ChatOutput = { OnCreate = nothing, ChangChannel = nothing } }

-- A voice line is fetched by the host as soon as it shows, and played on a tap.
local VoiceCenter, files, fileCount = require "voicecenter", {}, 0

function VoiceCenter.AddUrlToDownload(address)
    if files[address] then return end
    fileCount = fileCount + 1
    files[address] = "voice" .. fileCount
    ZVOR.VoiceManager:DownloadAudio(address, files[address])
end

function VoiceCenter.PlayAudio(address)
    if files[address] then ZVOR.VoiceManager:PlayAudio(files[address]) end
end
