local Hud = require "hud.hud"
local Place = require "scene.place"

local function leave()
    GetNetConnection():send(kestal.gsp.CReturnToLogin())
end

Hud.addButton {
    name = "leave", text = "Leave", glyph = "出", order = 9999,
    onClick = function()
        GetMessageManager():AddConfirmBox(eConfirmExitGame, "Leave the world and log out?", leave, nil,
            CMessageManager.HandleDefaultCancelEvent, CMessageManager, 0, 0, nil, "Leave", "Stay")
    end,
}

Hud.on("ChangeMap", Place.refresh)
Hud.hideInBattles(Place)

-- A bigger game would let the player choose among those who stand behind one another.
function ShowNpcList(_, _, npcs)
    GetMainCharacter():TalkCursorOperate(npcs:at(0))
end

-- The scene calls these; they do nothing unless a feature has a use for them.
local function nothing() end
for owner, names in pairs {
    _G = { "LuaAddSenceNpc", "LuaForCppSceneAddHorse", "RoleComponentsChangeCPP" },
    ShowHide = { "EnterLeavePVPArea", "IsSpecialFuben", "EnterFuben", "ExitFuben", "EnterEnChouScene", "EnterPVPScene",
                 "ExitEnChouPVPScene" },
    BattleAutoDlg = { "DestroyDialog", "CRefreshButtonImage" },
    CTaskTracingDialog = { "trySetVisibleFalse", "trySetVisibleTrue" },
    FubenGuideDialog = { "DestroyDialog" },
    WujuelingExitMapDlg = { "getInstanceAndShow", "DestroyDialog" },
    LuaUIManager = { "Exit" },
    VARQ_UTILS = { "UpdateNameColour" },
} do
    _G[owner] = _G[owner] or {}
    for _, name in ipairs(names) do
        _G[owner][name] = _G[owner][name] or nothing
    end
end
