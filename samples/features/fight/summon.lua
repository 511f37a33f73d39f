-- The pets that can take the fighting one's place. Each fights once in a battle.
local Summon = require "ui.dialog".define("battlepetsummondlg.layout", "BattlePetSummonDlg")

local PLACES, HEAD, PER_PET = 3, 84, 62

local function waitingPets()
    local role, waiting = GetMainRoleDataManager(), {}
    local fighting = role:GetMainCharacterData().fightpet
    for index = 0, role:GetPetNum() - 1 do
        local pet = role:GetPetByIndex(index)
        if pet.key ~= fighting and pet.battlestate == 0 and #waiting < PLACES then table.insert(waiting, pet) end
    end
    return waiting
end

function Summon:onCreate()
    local pets = waitingPets()
    self.window:setHeight(CEGUI.UDim(0, HEAD + PER_PET * #pets))
    for place = 1, PLACES do
        local pet = pets[place]
        self:child("pet" .. place):setVisible(pet ~= nil)
        if pet then
            local key = pet.key
            self:setText("pet" .. place, ("%s, level %d"):format(pet.name, pet:GetLevel()))
            self:onClick("pet" .. place, function()
                GetBattleManager():SetSummonID(key)
                GetBattleManager():SendBattleCommand(0, eSummonOperate)
            end)
        end
    end
    self:onClick("Close", Summon.DestroyDialog)
end

local show = Summon.getInstanceAndShow

function Summon.getInstanceAndShow()
    if #waitingPets() > 0 then return show() end
    GetGameUIManager():AddMessageTip("No other pet is fit to fight.")
end

return Summon
