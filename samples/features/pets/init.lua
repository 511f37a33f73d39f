local Hud = require "hud.hud"
local Services = require "npc.services"

local CATALOGUE, GUIDE, STUDY = 9740, 9741, 9742

Services.add(CATALOGUE, function() CPetIllustration:GetSingletonDialogAndShowIt():OpenDialog(0) end)
Services.add(GUIDE, function() CPetGuideDlg:ToggleOpenHide() end)
Services.add(STUDY, function(npcKey) CPetSkillDlg:GetSingletonDialogAndShowIt():SetNpcID(npcKey) end)

PetLabel = PetLabel or {}

-- Scripts count the tabs from 1.
function PetLabel.Show(tab)
    CPetLabelDlg:GetSingletonDialog():Show((tab or 1) - 1)
end

function PetLabel.ShowStarDlg()
    PetLabel.Show(2)
end

local function togglePets()
    if CPetLabelDlg:GetSingleton() then CPetLabelDlg:OnExit() else PetLabel.Show() end
end

-- The pet's portrait opens them too, but only while a pet fights.
Hud.addButton { name = "pets", text = "Pets", glyph = "宠", order = 30, panel = CPetLabelDlg,
                onClick = togglePets }

PetPropertyDlg = PetPropertyDlg or {}

function PetPropertyDlg.UpdataPetCapacity()
    local panel = CPetPropertyDlg:GetSingleton()
    if panel then panel:UpdataPetCapacity() end
end
