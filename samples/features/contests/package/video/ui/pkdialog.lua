-- The arena's screen. The client asks for this file by its name.
PKDialog = require "ui.dialog".define("pkdialog.layout", "PKDialog")

local OPPONENTS, LINES, WON = 4, 4, 1

function PKDialog:onCreate()
    local arena = GetPKManager()
    self:onClick("close", PKDialog.DestroyDialog)
    self:onClick("ranking", function() arena:RequestRankList() end)
    self:onClick("store", function() arena:openStore() end)
    for number = 1, OPPONENTS do
        self:onClick("opponent" .. number .. "/challenge", function()
            local opponent = arena:getOpponent(number)
            arena:RequestPk(opponent.m_iRank, opponent.m_iRoleId)
        end)
    end
    self.window:subscribeEvent("WindowUpdate", function() self:showReward() end)
end

function PKDialog:showReward()
    local arena = GetPKManager()
    local left = arena:getTimeCountdown()
    if left ~= self.shownTime then
        self.shownTime = left
        self:setText("reward", ("Next reward: %s, in %s"):format(arena:getRewardInfo(), left))
    end
end

local function refresh()
    local self, arena = PKDialog.instance, GetPKManager()
    if not self then return end
    self:setText("standing", ("Rank %d      %d won      Challenges left: %d      %d valour"):format(
        arena:getRank(), arena:getWins(), arena:getRemainTimes(), arena:getWuxun()))
    for number = 1, OPPONENTS do
        local card, opponent = "opponent" .. number, arena:getOpponent(number)
        self:child(card):setVisible(opponent ~= nil)
        if opponent then
            self:setText(card .. "/rank", "Rank " .. opponent.m_iRank)
            self:setText(card .. "/name", opponent.m_sRoleName)
            self:setText(card .. "/level", "Level " .. opponent.m_iLevel)
            self:child(card .. "/challenge"):setEnabled(arena:getRemainTimes() > 0)
        end
    end
    self:child("summit"):setVisible(arena:getOpponentNum() == 0)
    for line = 1, LINES do
        local outcome = arena:getMsg(arena:getMsgListLen() + 1 - line)
        local words = outcome and outcome.m_iMessageType == WON and "You beat %s, and hold rank %d." or "%s beat you. You stay at rank %d."
        self:setText("line" .. line, outcome and words:format(outcome.m_sRoleName, outcome.m_iRank) or "")
    end
end

function PKDialog.RefreshPKInfo()
    PKDialog.getInstanceAndShow()
    refresh()
end

PKDialog.OnMsgChange, PKDialog.OnWuxunChange = refresh, refresh
function PKDialog.RefreshTenRewardButton() end
