local Hud = require "hud.hud"

MainControl = MainControl or {}

Hud.on("OnGameStart", Hud.start)
Hud.hideInBattles(Hud)
