-- The list of gifts, and the button that counts down to the online gift.
local Dialog = require "ui.dialog"

local SERVICE, LEVEL_GIFTS, COMPENSATION, GIFT_COUNT = 9305, 2, 3, 5

WelfareDialog = Dialog.define("welfaredialog.layout", "WelfareDialog")

function WelfareDialog:onCreate()
    self:onClick("close", WelfareDialog.DestroyDialog)
    for gift = 1, GIFT_COUNT do
        local level = kestal.gsp.game.GetClevellibaoTableInstance():getRecorder(gift).level
        self:setText("gift" .. gift .. "/name", "For reaching level " .. level)
        self:onClick("gift" .. gift .. "/take", function() GetWelfareManager():requireGift(LEVEL_GIFTS, gift) end)
    end
    self:setText("gift6/name", "For the ferry's delay")
    self:onClick("gift6/take", function() GetWelfareManager():requireGift(COMPENSATION, 0) end)
    WelfareDialog.Refresh()
end

function WelfareDialog.Refresh()
    local self = WelfareDialog.instance
    if not self then return end
    local function show(gift, waits, reached)
        self:setText("gift" .. gift .. "/take", waits and "Take" or "Taken")
        self:child("gift" .. gift .. "/take"):setEnabled(waits and reached)
    end
    local gifts = GetWelfareManager():getLeveUpData()
    for gift = 1, GIFT_COUNT do show(gift, gifts.isHaveUnGetWelfare[gift - 1], gifts.isLevelOK[gift - 1]) end
    show(GIFT_COUNT + 1, GetWelfareManager():getCompensateData().isEnable, true)
end

WelfareBtn, LevelUpWalfareDlg = { Refresh = function() end }, { Refresh = function() end }
require "npc.services".add(SERVICE, WelfareDialog.getInstanceAndShow)

OnlineGiftBtn = Dialog.define("onlinegiftbtn.layout", "OnlineGiftBtn")

function OnlineGiftBtn:onCreate()
    self.window:setAlwaysOnBottom(true)
    self:onClick("open", function()
        COnLineWelfareDlg:GetSingletonDialogAndShowIt():InitByID(GetWelfareManager():getGiftId())
    end)
end

-- Gift 0: there is no further one.
function OnlineGiftBtn.Process(gift, milliseconds)
    local welfare = GetWelfareManager()
    welfare:setGiftId(gift)
    welfare:setOnLineWelfareFinish(gift == 0)
    welfare:setBeginTime(milliseconds / 1000)
    if gift == 0 then OnlineGiftBtn.DestroyDialog() else OnlineGiftBtn.getInstanceAndShow() end
end

function OnlineGiftBtn.SetTime(text)
    if OnlineGiftBtn.instance then OnlineGiftBtn.instance:setText("open", text) end
end

function OnlineGiftBtn.SetIsReady() end

require "hud.hud".hideInBattles(OnlineGiftBtn)
