-- What the client asks about the player's settings.

AdvanSettingDlg = {}

function AdvanSettingDlg.GetMaxDisplayPlayerNum()
    return 30
end

-- One account platform starts the game with the sound switched off.
SoundEnable = {}

function SoundEnable.Handle()
    local settings = GetGameConfigManager()
    settings:SetConfigValue("sound", 0)
    settings:SetConfigValue("soundeffect", 0)
    settings:ApplyConfig()
end

-- Called when the game comes back from the background.
function ResetServerTimer()
    Log.info("back in the foreground at server time %d", GetGameApplication():GetServerTimeSafe())
end
