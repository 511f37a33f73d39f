-- What the client leaves to the scripts about the role's items.
local item = kestal.gsp.item
local SItemTips = 0xC03FE

local function nothing() end

ZVOR.CProtocolLuaFunManager:GetInstance():RegisterProtocolScriptHandler(SItemTips, function(received)
    local sent, items = tolua.cast(received, "kestal::gsp::item::SItemTips"), GetRoleItemManager()
    local described = items and items:FindItemByBagAndThisID(sent.itemkey, sent.bagid)
    if described then
        described:GetObject():MakeTips(GNET.OctetsStream(sent.tips))
        described:GetObject():SetNeedRequireData(false)
        CTipsMaker:RefreshVisibleTipsData()
        local tooltip = CToolTipsDlg:GetSingleton()
        if tooltip then tooltip:RefreshTips() end
    end
end)

function GetEquipScore(bag, key)
    local equipment, score = GetRoleItemManager():FindItemByBagAndThisID(key, bag), 0
    if not equipment then return 0 end
    local effects = item.GetCEquipEffectTableInstance():getRecorder(equipment:GetBaseID()).baseEffect
    for index = 0, effects:size() - 1 do score = score + 5 * effects[index] end
    return score
end

BagItemsChangeManager = { FindItembyThisID = nothing, RefreshBagItems = nothing }
NotifyManager = NotifyManager or { EventLevelChange = nothing }
XiakeMng = XiakeMng or { OnLevelUp = nothing }
