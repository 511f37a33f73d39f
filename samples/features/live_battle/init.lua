-- A battle calls these; they do nothing unless a feature has a use for them.
local function nothing() end
for owner, names in pairs {
    Battle = { "EnterBattle", "EndBattle" },
    BattleAutoFightDlg = { "getInstanceAndShow", "CSetAutoFight" },
    BattlePetSummonDlg = { "DestroyDialog" },
    LogoInfoDialog = { "GetSingletonDialogAndShowIt" },
    LuaBattleUIManager = { "ChangeBattleRound", "SetOperateTime", "SetTotalDamage" },
    NuQiSkillOperateDlg = { "DestroyDialog" },
    PetOperateDlg = { "GetSingletonDialogAndShowIt", "DestroyDialog" },
    ShowHide = { "EnChouBattleEnd" },
} do
    _G[owner] = _G[owner] or {}
    for _, name in ipairs(names) do
        _G[owner][name] = _G[owner][name] or nothing
    end
end
