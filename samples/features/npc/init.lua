local Services = require "npc.services"

local ANSWERS = {
    [9002] = "Qian keeps the store, west of the square. Su, to the east, heals people and pets alike.",
    [9003] = "Wolves, mostly, and worse things farther up. Take potions with you.",
    [9005] = "The wolves grow bolder by the night. The elder is looking for somebody brave.",
}
for service, words in pairs(ANSWERS) do
    Services.add(service, function() return words end)
end
