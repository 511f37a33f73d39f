local DIGGING = 9303

require "npc.services".add(DIGGING, function() CAntiqueDlg:GetSingletonDialogAndShowIt() end)
