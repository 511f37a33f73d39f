-- A player who asks for a duel. The message has no class for scripts, so they read its bytes.
local SSendPKRequest, LIFE = 0xC1B61, 20000

ZVOR.CProtocolLuaFunManager:GetInstance():RegisterProtocolScriptHandler(SSendPKRequest, function(received)
    local request, battle = GNET.OctetsStream(), GetBattleManager()
    received:marshal(request)
    local id, name = request:unmarshal_int64(), request:unmarshal_wstring()
    GetMessageManager():AddMessageBox("Duel", EscapeMarkup(name) .. " asks you for a duel.",
        CBattleManager.HandleAcceptPK, battle, CBattleManager.HandleRefusePK, battle, eMessagePK, LIFE, id, 0, 0, "Fight", "Not now")
end)
