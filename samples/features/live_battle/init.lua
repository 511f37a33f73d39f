-- A battle also calls these; they do nothing unless a feature has a use for them. The others are features/fight.
local function nothing() end

LogoInfoDialog = LogoInfoDialog or {}
LogoInfoDialog.GetSingletonDialogAndShowIt = LogoInfoDialog.GetSingletonDialogAndShowIt or nothing
ShowHide = ShowHide or {}
ShowHide.EnChouBattleEnd = ShowHide.EnChouBattleEnd or nothing
