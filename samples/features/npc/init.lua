local Services = require "npc.services"

local ANSWERS = {
    [9002] = "<T t='Qian keeps the store, west of the'></T><B></B><T t='square. Su, to the east, heals'></T><B></B><T t='people and pets alike.'></T>",
    [9003] = "<T t='Wolves, mostly, and worse things'></T><B></B><T t='farther up. Take potions with you.'></T>",
    [9005] = "<T t='The wolves grow bolder by the'></T><B></B><T t='night. The elder is looking for'></T><B></B><T t='somebody brave.'></T>",
    [9012] = "<T t='The wolves are beaten! Tonight'></T><B></B><T t='the village sleeps in peace.'></T>",
}
for service, words in pairs(ANSWERS) do
    Services.add(service, function() return words end)
end

Services.add(9009, function() CNpcSellItemDlg:GetSingletonDialogAndShowIt():ExchangeHuoYueDuShangChengScore() end)
